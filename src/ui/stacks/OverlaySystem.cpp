#include "ui/stacks/OverlaySystem.h"

#include "platform/objects/Engine.h"
#include "presentation/tutorial/FTUEManager.h"
#include "store/events/Event.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {
namespace {

bool IsBossTutorialDue(const Event* currentEvent) {
    return currentEvent && !currentEvent->Def().SpecialBoss().empty() && FTUEManager::ShowBossTutorial();
}

// The later lessons also use prompts of the first one. To load them in the middle of a run would drop frames.
bool IsNeededByLaterLesson(OverlayPageIdentifier identifier, const Event* currentEvent) {
    using enum OverlayPageIdentifier;
    switch (identifier) {
    case ftue_grapplex:
        return FTUEManager::ShowGrapplexTutorial();
    case gesture_left:
        return IsBossTutorialDue(currentEvent);
    case gesture_right:
        return FTUEManager::ShowJunctionTutorial();
    case gesture_up:
        return FTUEManager::ShowBrakkaTutorial();
    case gesture_down:
        return FTUEManager::ShowBrakkaTutorial() || FTUEManager::ShowUmbrikTutorial() ||
               FTUEManager::ShowCrocanTutorial() || IsBossTutorialDue(currentEvent);
    default:
        return false;
    }
}

} // namespace

OverlaySystem* OverlaySystem::Instance() { return &Engine::State<OverlaySystem>(); }

void OverlaySystem::ShowPage(OverlayPageIdentifier identifier, OnLoaded callback, const Value& parameters) {
    std::erase(m_hiddenBeforeLoaded, identifier);
    const auto onLoaded = [this, callback = std::move(callback), parameters](GuiPage* loaded) {
        if (!loaded) return;
        if (std::ranges::count(m_hiddenBeforeLoaded, loaded->Id()))
            return GuiPageRegistry::Instance()->UnloadGuiPage(loaded->Id());
        auto& page = static_cast<OverlayPage&>(*loaded);
        if (callback) callback(page);
        ShowPage(page, parameters);
    };
    GuiPageRegistry::Instance()->LoadGuiPage(identifier, onLoaded);
}

void OverlaySystem::ShowPage(OverlayPage& page, const Value& parameters) {
    if (IsOpen(page)) return;
    if (page.IsClosing()) {
        m_pendingShows.push_back({&page, parameters});
        return;
    }
    m_openPages.push_back(&page);
    if (std::erase(m_pendingClosures, &page) > 0) return; // it is still opening
    // A permanent page is shown many times, so avoid adding the listener twice.
    page.m_onShowComplete.Remove(this, &OverlaySystem::PageOpenedHandler);
    page.m_onShowComplete.Add(this, &OverlaySystem::PageOpenedHandler);
    page.Show(parameters);
}

void OverlaySystem::HidePage(OverlayPageIdentifier identifier) {
    GuiPageRegistry& registry = *GuiPageRegistry::Instance();
    if (auto* page = registry.GetGuiPageIfLoaded<OverlayPage>(identifier))
        HidePage(*page);
    else if (registry.IsLoading(identifier))
        m_hiddenBeforeLoaded.push_back(identifier);
}

void OverlaySystem::HidePage(OverlayPage& page) {
    std::erase_if(m_pendingShows, [&](const PendingShow& show) { return show.Page == &page; });
    if (std::erase(m_openPages, &page) == 0) return;
    if (page.IsTranstioning())
        m_pendingClosures.push_back(&page);
    else
        StartHiding(page);
}

void OverlaySystem::StartHiding(OverlayPage& page) {
    page.OnPageTransitionDelayElapsed.Add(this, &OverlaySystem::PageClosedHandler);
    page.Hide();
}

void OverlaySystem::PageOpenedHandler() {
    for (std::size_t i = 0; i < m_pendingClosures.size();) {
        OverlayPage* page = m_pendingClosures[i].Get();
        if (page && page->IsTranstioning()) {
            ++i;
            continue;
        }
        m_pendingClosures.erase(m_pendingClosures.begin() + i);
        if (page) StartHiding(*page);
    }
}

void OverlaySystem::PageClosedHandler(GuiPage& closed) {
    closed.OnPageTransitionDelayElapsed.Remove(this, &OverlaySystem::PageClosedHandler);
    for (std::size_t i = 0; i < m_pendingShows.size();) {
        OverlayPage* page = m_pendingShows[i].Page.Get();
        if (page && page->IsClosing()) {
            ++i;
            continue;
        }
        const Value parameters = m_pendingShows[i].Parameters;
        m_pendingShows.erase(m_pendingShows.begin() + i);
        if (page) ShowPage(*page, parameters);
    }
    if (!IsOpen(static_cast<OverlayPage&>(closed))) GuiPageRegistry::Instance()->UnloadGuiPage(closed.Id());
}

bool OverlaySystem::IsOpen(OverlayPageIdentifier identifier) const {
    const auto* page = GuiPageRegistry::Instance()->GetGuiPageIfLoaded<OverlayPage>(identifier);
    return page && IsOpen(*page);
}

bool OverlaySystem::IsOpen(const OverlayPage& page) const {
    return std::ranges::any_of(m_openPages, [&](const Ref<OverlayPage>& open) { return open == &page; });
}

bool OverlaySystem::AnyOpen() const {
    return std::ranges::any_of(m_openPages,
                               [](const Ref<OverlayPage>& open) { return open.Get() != nullptr; });
}

// --- Runs ---

void OverlaySystem::LoadInGameOverlays(const Event* currentEvent) const {
    for (const Enumeration::Member& member : EnumerationOf<OverlayPageIdentifier>().Members()) {
        const auto identifier = static_cast<OverlayPageIdentifier>(member.Value);
        if (ShouldLoadInGame(identifier, currentEvent) || IsNeededByLaterLesson(identifier, currentEvent))
            GuiPageLoader::LoadPermanently(identifier);
    }
}

bool OverlaySystem::ShouldLoadInGame(OverlayPageIdentifier identifier, const Event* currentEvent) {
    using enum OverlayPageIdentifier;
    switch (identifier) {
    case combo:
    case ingame_combo_protected:
    case ingame_countdown:
    case ingame_dashchargedprompt:
    case ingame_floating_score:
    case ingame_freerevive:
    case ingame_friend_score:
    case ingame_mission:
    case ingame_ringsbanked:
    case ingame_switch:
    case ingameHUD:
    case sprite_ingame_feedback:
        return true;
    case event_pop_up:
    case ingame_event:
        return currentEvent;
    case ftue_dash_bar:
    case ftue_grapplex:
    case ftue_text_box:
    case gesture_down:
    case gesture_left:
    case gesture_right:
    case gesture_success:
    case gesture_taps:
    case gesture_up:
        return FTUEManager::GameplayTutorialInProgress();
    case umbrik_ftue_01:
    case umbrik_ftue_02:
    case umbrik_ftue_03:
        return FTUEManager::ShowUmbrikTutorial();
    case brakka_slam:
        return FTUEManager::ShowBrakkaTutorial();
    case vorbek_ftue_01:
    case vorbek_ftue_02:
    case vorbek_ftue_03:
    case vorbek_ftue_04:
        return IsBossTutorialDue(currentEvent);
    default:
        return false;
    }
}

} // namespace Zephrun
