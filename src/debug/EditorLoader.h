#pragma once

namespace Zephrun {

// Starts runs from the scenes in which designers try out track sections.
// PENDING: EditorLoader. Placeholder: no scene has one.
class EditorLoader {
public:
    // Returns null outside those scenes.
    static const EditorLoader* Instance() { return nullptr; }

    bool m_forceBoss = false; // makes every run a boss run
};

} // namespace Zephrun
