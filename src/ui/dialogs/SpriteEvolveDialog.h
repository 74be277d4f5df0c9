#pragma once

#include "core/Platform.h"

namespace platform {
class Picture;
}

namespace Zephrun {

// Celebrates a companion sprite's evolution.
// PENDING: SpriteEvolveDialog. Placeholder: only its settings exist, and its page has no layout.
class SpriteEvolveDialog {
public:
    // The data of the page "sprite_evolve_results".
    struct DialogProperties {
        int32_t m_level = 0; // counted from 1
        std::string m_name;
        std::string m_ability;
        int32_t m_xpReward = 0;
        std::shared_ptr<platform::Picture> m_image;
    };
};

} // namespace Zephrun
