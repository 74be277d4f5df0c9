#pragma once

#include "content/rings/Ring.h"

namespace Zephrun {

// Gives the EditorRingStreak on the same object its type of ring.
class Sequence : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Rings";

    Ring::Type Type() const { return m_type; }

private:
    Ring::Type m_type = Ring::Type::Blue;
};

} // namespace Zephrun
