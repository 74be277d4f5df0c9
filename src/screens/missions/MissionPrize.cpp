#include "screens/missions/MissionPrize.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Object.h"
#include "profile/PlayerState.h"
#include "profile/missions/MissionManager.h"
#include "screens/missions/MissionBox.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(MissionPrize, Component, OnShow, ScreenActive, Heading, Rings, m_onCelebrate, m_onShowNextButton,
         m_xpTextLevel)

void MissionPrize::OnShow() {
    std::vector<MissionBox*> boxes = Owner().GetAllInSubtree<MissionBox>();
    const auto others = std::ranges::stable_partition(boxes, &MissionBox::IsCompleted);
    if (others.begin() != boxes.begin()) m_onCelebrate.Raise();
    for (int place = 0; place < std::ssize(boxes); ++place) boxes[place]->Owner().SetIndexInParent(place);
}

void MissionPrize::ScreenActive() {
    m_missionBoxes.clear();
    for (MissionBox* box : Owner().GetAllInSubtree<MissionBox>(Object::Include::Inactive)) {
        m_missionBoxes.emplace_back(box);
        box->Started = false;
        box->Finished = false;
        box->Refresh(true);
    }
    m_state = State::WaitForBoxes;
}

void MissionPrize::OnFrame() {
    if (m_state == State::WaitForBoxes && StartBoxes()) {
        m_state = State::WaitForButtonPress;
        m_onShowNextButton.Raise();
    }
    if (m_xpTextLevel.IsValid()) m_xpTextLevel.Set(std::string("0"));
}

// Starts at most one box. Returns true when all have finished.
bool MissionPrize::StartBoxes() {
    bool haveFinished = true;
    for (const Ref<MissionBox>& box : m_missionBoxes) {
        if (!box || box->Ignore() || !box->IsActiveAndEnabled()) continue;
        if (!box->Started) {
            box->ScreenActive();
            return false;
        }
        haveFinished &= box->Finished;
    }
    return haveFinished;
}

std::string MissionPrize::Heading() const {
    return PQLanguage::GetText(MissionManager::IsCurrentMissionComplete()
                                   ? LanguageStringIdentifier::LABEL_MISSION_COMPLETE
                                   : LanguageStringIdentifier::LABEL_NEXT_TARGET);
}

int32_t MissionPrize::Rings() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->Rings : 0;
}

// The player may leave before a prize of XP was revealed, which would hold the XP counter forever.
void MissionPrize::OnDisable() {
    Component::OnDisable();
    PQEventDispatch::GenerateEvent(EventNames::OnPauseCounterReset);
}

} // namespace Zephrun
