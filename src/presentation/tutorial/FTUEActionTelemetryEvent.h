#pragma once

#include "presentation/tutorial/FTUEManager.h"

namespace Zephrun {

// A step of the tutorial that is reported as a telemetry event, by default once per profile. A step without
// an identifier or a name is never sent.
class FTUEActionTelemetryEvent : public Component {
    REFLECTED
public:
    bool CanSend() const;
    void TriggerFTUEActionTelemetryEvent();
    // The objects of the track come from a pool and take over the step of their template. Without one, they
    // send nothing.
    void CopySettings(const FTUEActionTelemetryEvent* source);

private:
    std::string m_StepID; // such as "4.150.000"
    std::string m_StepName;
    int32_t m_EventPriority = 0;
    bool m_OnlyTriggerOnce = true;
    bool m_requiresFTUEToBeActive = true;
    FTUEManager::Phase m_PhasesToSendOn{}; // any of these
};

} // namespace Zephrun
