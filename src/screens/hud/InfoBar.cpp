#include "screens/hud/InfoBar.h"

#include "core/events/PQEventDispatch.h"
#include "platform/animation/Animator.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "profile/missions/Mission.h"
#include "runner/character/Team.h"
#include "shell/EventNames.h"

namespace Zephrun {

DESCRIBE_RECORD(InfoBar::TransitionAnimation, m_object, m_infoBarOnAnim, m_infoBarOffAnim, m_showAtStartOfRun)
DESCRIBE(InfoBar, MonoSingleton<InfoBar>, ShowMissionInfoBar, HideMissionInfoBar, ShowAtStartOfRun,
         Event_ShowMissionCompleted, Event_ShowEventCompleted, Event_StartBankRings, m_infoBarDisplayTime,
         m_missionNameText, m_animList)

namespace {

void PlayAnimatorState(const Object& object, const std::string& state) {
    if (auto* animator = object.Get<Animator>()) animator->Play(state);
}

} // namespace

void InfoBar::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::ShowMissionCompleted, this);
    PQEventDispatch::RegisterInterest(EventNames::ShowEventCompleted, this);
    PQEventDispatch::RegisterInterest(EventNames::StartBankRings, this);
}

void InfoBar::OnFrame() {
    if (m_timer <= 0) return;
    m_timer -= Time::Delta();
    if (m_timer <= 0) HideMissionInfoBar();
}

void InfoBar::ShowMissionInfoBar(const std::string& name) {
    if (m_isSwapAhead) {
        m_waitingName = name;
        return;
    }
    m_timer = m_infoBarDisplayTime;
    for (const TransitionAnimation& part : m_animList) {
        if (!part.m_object) continue;
        part.m_object->SetActive(true);
        PlayAnimatorState(*part.m_object, part.m_infoBarOnAnim);
    }
    if (m_missionNameText) m_missionNameText->text = name;
}

void InfoBar::HideMissionInfoBar() {
    m_timer = 0;
    for (const TransitionAnimation& part : m_animList) {
        if (part.m_object) PlayAnimatorState(*part.m_object, part.m_infoBarOffAnim);
    }
}

void InfoBar::ShowAtStartOfRun() {
    for (const TransitionAnimation& part : m_animList) {
        if (part.m_object) part.m_object->SetActive(part.m_showAtStartOfRun);
    }
    HideMissionInfoBar();
    m_isSwapAhead = false;
    const std::string name = std::exchange(m_waitingName, {});
    // The last run may have ended during a swap.
    const bool isInSwap = Team::NotNull() && Team::Instance()->TeamSwapState() != Team::SwapState::None;
    if (isInSwap && !name.empty()) ShowMissionInfoBar(name);
}

void InfoBar::Event_ShowMissionCompleted(Mission& mission) { ShowMissionInfoBar(mission.Description()); }

void InfoBar::Event_ShowEventCompleted(const std::string&, const std::string& displayText) {
    ShowMissionInfoBar(displayText);
}

} // namespace Zephrun
