#include "ui/backkey/AndroidBackButtonTrigger.h"

#include "core/save/PQPropertyStore.h"
#include "platform/interface/Button.h"
#include "platform/objects/Engine.h"
#include "presentation/sound/CommonAudio.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "track/segments/TrackSegment.h"
#include "ui/backkey/AndroidBackButtonManager.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/OverlayPage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(AndroidBackButtonTrigger, Component)

void AndroidBackButtonTrigger::OnCreate() {
    if (auto* manager = AndroidBackButtonManager::Instance()) manager->Register(*this);
}

void AndroidBackButtonTrigger::OnDestroy() {
    if (auto* manager = AndroidBackButtonManager::Instance()) manager->Unregister(*this);
}

bool AndroidBackButtonTrigger::Process() {
    if (Get<GuiPage>() && !CanvasModifier::TakesInput(Owner())) return false;
    const auto* overlay = Get<OverlayPage>();
    if (overlay && overlay->Target() == OverlayPage::OverlayTarget::Background) return false;
    if (Owner().Name() == "Debug Display") return false;

    if (!DialogSystem::Instance()->Empty()) {
        if (!Get<DialogPage>()) return false;
        PressCloseOrCancel(Owner());
        return true;
    }
    if (const std::optional<bool> handled = LeavePage()) return *handled;
    return LeaveGameOrPause();
}

std::optional<bool> AndroidBackButtonTrigger::LeavePage() {
    MenuSystem& menus = *MenuSystem::Instance();
    const MenuPage* page = menus.CurrentPage();
    PauseSystem* pause = PauseSystem::Instance();
    if (page && page->Id() == MenuPageIdentifier::pause && pause && pause->IsPaused()) {
        pause->RequestUnpause();
        CommonAudio::Play(CommonAudio::AudioType::ButtonPositive);
        return true;
    }
    if (menus.CanMoveBack() && menus.CanLeaveCurrentPage()) {
        if (page && PressCloseOrCancel(page->Owner())) return false;
        menus.MoveToPreviousPage();
        CommonAudio::Play(CommonAudio::AudioType::ButtonNegative);
        return true;
    }
    if (!Get<OverlayPage>())
        return page && PressCloseOrCancel(page->Owner()) ? std::optional(true) : std::nullopt;

    auto* back = Owner().GetInSubtree<OpenPreviousMenuPage>();
    const bool hasBackTarget = back && (menus.CanMoveBack() || PageId(back->GetDefaultPage()));
    if (!hasBackTarget || PressCloseOrCancel(Owner())) return std::nullopt;
    back->OpenPage();
    CommonAudio::Play(CommonAudio::AudioType::ButtonNegative);
    return true;
}

bool AndroidBackButtonTrigger::LeaveGameOrPause() {
    const MenuPage* page = MenuSystem::Instance()->CurrentPage();
    if (page && page->Id() == MenuPageIdentifier::splash) {
        AskWhetherToLeaveGame();
        return true;
    }
    PauseSystem* pause = PauseSystem::Instance();
    if (!GameFlow::RunInProgress() || !pause || pause->IsPaused() || Team::IsNull()) return false;
    // The player must not quit inside a tunnel, where the next stretch of track is being chosen.
    const Character* runner = Team::RunningCharacter();
    const TrackSegment* segment = runner ? runner->CurrentSegment() : nullptr;
    pause->RequestPause(!segment || segment->SegmentType() != TrackSegment::Type::Tunnel);
    CommonAudio::Play(CommonAudio::AudioType::ButtonPositive);
    return true;
}

void AndroidBackButtonTrigger::AskWhetherToLeaveGame() {
    if (MarovoSDKUtil::Instance().HaveExit()) {
        StartRoutine(ShowPublisherExit());
        return;
    }
    DialogGeneralInformation::DisplayProperties question;
    question.m_titleID = LanguageStringIdentifier::LEAVE_APPLICATION_TITLE;
    question.m_informationLabelID = PQPropertyStore::HasFailed()
                                        ? LanguageStringIdentifier::SAVE_FAILED_INFO
                                        : LanguageStringIdentifier::LEAVE_APPLICATION_CONFIRMATION;
    question.m_positiveButtonLabelID = LanguageStringIdentifier::LEAVE_APPLICATION_ACCEPT;
    question.m_negativeButtonLabelID = LanguageStringIdentifier::LEAVE_APPLICATION_REFUSE;
    question.m_confirmationCallback = [] { Engine::Get().Quit(); };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(question, false);
}

Routine AndroidBackButtonTrigger::ShowPublisherExit() {
    co_await NextFrame();
    MarovoSDKUtil::Instance().DispayExit();
}

bool AndroidBackButtonTrigger::PressCloseOrCancel(const Object& object) {
    for (Button* button : object.GetAllInSubtree<Button>()) {
        const std::string name = ToLower(button->Name());
        const bool closes = name.find("close") != name.npos || name.find("cancel") != name.npos;
        if (!closes || !button->CanBePressed()) continue;
        button->onClick.Raise();
        return true;
    }
    return false;
}

} // namespace Zephrun
