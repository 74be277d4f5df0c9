/*
 * Sends a tutorial step to telemetry if its object is active, its texts are set and, where
 * required, one of its phases is active. FTUEManager keeps the identifiers of the steps already
 * sent.
 */
#include "presentation/tutorial/FTUEActionTelemetryEvent.h"

#include "analytics/Telemetry.h"

namespace Zephrun {

DESCRIBE(FTUEActionTelemetryEvent, Component, m_StepID, m_StepName, m_EventPriority, m_OnlyTriggerOnce,
         m_requiresFTUEToBeActive, m_PhasesToSendOn, TriggerFTUEActionTelemetryEvent)

bool FTUEActionTelemetryEvent::CanSend() const {
    return Owner().IsActiveInHierarchy() && !m_StepID.empty() && !m_StepName.empty() &&
           (!m_requiresFTUEToBeActive || FTUEManager::IsAnyPhaseActive(m_PhasesToSendOn));
}

void FTUEActionTelemetryEvent::TriggerFTUEActionTelemetryEvent() {
    // The record is looked up by identifier, so components with the same m_StepID share it.
    if (!CanSend() || FTUEManager::HasTelemetryEventBeenSent(m_StepID)) return;
    Telemetry::A1_LogFTUEEvent(m_StepID, m_StepName, m_EventPriority);
    if (m_OnlyTriggerOnce) FTUEManager::LogFTUITelemetryEvent(m_StepID);
}

void FTUEActionTelemetryEvent::CopySettings(const FTUEActionTelemetryEvent* source) {
    // An empty identifier is enough to silence the step, because CanSend refuses it.
    if (source)
        s_class.CopyFields(source, this);
    else
        m_StepID.clear();
}

} // namespace Zephrun
