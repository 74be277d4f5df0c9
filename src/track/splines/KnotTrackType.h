#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Stands beside a knot and says what carries the runner from there to the next one.
class KnotTrackType : public Component {
    REFLECTED
public:
    static constexpr std::string_view Space = "Zephrun.Splines";
    enum class Type { Track = 0, Gap = 1 };

    Type m_type = Type::Track;
};

} // namespace Zephrun
