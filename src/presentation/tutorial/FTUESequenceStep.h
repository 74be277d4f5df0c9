#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// One step of an FTUESequence. The page decides when it is done: onClick="step.Complete()".
class FTUESequenceStep : public Component {
    REFLECTED
public:
    bool IsComplete() const { return m_isComplete; }
    void StartStep();
    // Does nothing unless this is the current step.
    void Complete();
    void Reset() { m_isComplete = false; }

private:
    EventList m_onStart;
    EventList m_onComplete;
    bool m_isComplete = false;
    bool m_active = false;
};

} // namespace Zephrun
