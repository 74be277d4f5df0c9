#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Defines whether there is ground between the Knot on the same object and the next knot.
class KnotTrackType : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Splines";
    enum class Type { Track = 0, Gap = 1 };

    Type m_type = Type::Track;
};

} // namespace Zephrun
