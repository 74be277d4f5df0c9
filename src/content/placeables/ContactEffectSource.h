#pragma once

#include "core/Platform.h"
#include "platform/objects/Object.h"

namespace Zephrun {

// Marks where a ContactEffect starts, for example on each piece of a row of obstacles.
class ContactEffectSource : public Component {
    REFLECTED
public:
    // Plays the effects of the object and of its active descendants.
    static void PlayAll(Object& object) { object.SendToSubtree("PlayContactEffect"); }

private:
    void PlayContactEffect();

    std::string m_effect; // the effect's pool
};

} // namespace Zephrun
