#include "ui/stacks/PageStackSystem.h"

#include "analytics/Telemetry.h"
#include "platform/interface/InputField.h"
#include "platform/interface/Toggle.h"
#include "platform/interface/ToggleGroup.h"
#include "platform/objects/Guarded.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/loading/GuiPageRegistry.h"

namespace Zephrun {

namespace {

void SendData(const GuiPage& page, const Value& data) {
    if (data.IsEmpty())
        page.Owner().Send("OnShow");
    else
        page.Owner().SendArguments("OnShow", std::array{data.AsArgument()});
}

// Null if the page has no tabs, or hides them now.
const Object* FindTabs(const GuiPage& page) {
    const Object* const tabs = page.Owner().FindDescendant("tabs");
    return tabs && tabs->IsActiveInHierarchy() ? tabs : nullptr;
}

} // namespace

PageId PageStackSystem::NextPageID() const {
    if (!m_pending.empty()) return m_pending.back().m_identifier;
    return CanMoveBack() ? m_pageQueue[m_pageQueue.size() - 2].m_identifier : PageId();
}

bool PageStackSystem::IsPageInStack(PageId identifier) const {
    return std::ranges::find(m_pageQueue, identifier, &GuiPageRecord::m_identifier) != m_pageQueue.end();
}

bool PageStackSystem::IsPageWaiting(PageId identifier) const {
    return std::ranges::find(m_pending, identifier, &GuiPageRecord::m_identifier) != m_pending.end();
}

bool PageStackSystem::CanLeaveCurrentPage() const { return !m_currentPage || m_currentPage->CanLeavePage(); }

// --- Requests ---

void PageStackSystem::AddPage(PageId identifier, const Value& data, OnPageLoaded callback,
                              bool replaceCurrent) {
    if (replaceCurrent && IsTransitioning() && !m_pending.empty()) return;
    if (identifier == CurrentPageID()) return;
    if (!GuiPageLoader::Exists(identifier)) return; // the current page stays open
    if (!Empty()) {
        m_pending.push_back({identifier, data, std::move(callback), replaceCurrent});
        if (!IsTransitioning()) CloseCurrent(replaceCurrent);
        return;
    }
    // Pushed before the events, because a listener may request more pages or close this one.
    m_pageQueue.push_back({identifier, data, std::move(callback)});
    m_state = State::OpeningPage;
    OnSystemOpened.Raise();
    OnNoLongerEmpty();
    OpenNext();
}

void PageStackSystem::AddPageBeforeCurrent(PageId identifier, const Value& data, OnPageLoaded callback) {
    if (Empty()) return AddPage(identifier, data, std::move(callback), false);
    if (GuiPageLoader::Exists(identifier))
        m_pageQueue.insert(m_pageQueue.end() - 1, {identifier, data, std::move(callback)});
}

void PageStackSystem::AddPageAtBase(PageId identifier, const Value& data, OnPageLoaded callback) {
    if (Empty()) return AddPage(identifier, data, std::move(callback), false);
    if (GuiPageLoader::Exists(identifier))
        m_pageQueue.insert(m_pageQueue.begin(), {identifier, data, std::move(callback)});
}

void PageStackSystem::CloseCurrent(bool removeFromStack) {
    if (m_state == State::ClosingPage) return;
    if (m_state == State::OpeningPage) {
        m_pendingClose = removeFromStack;
        return;
    }
    const Ref<GuiPage> page = m_currentPage;
    if (!page) return;
    m_removeFromStack = removeFromStack;
    KeepInput(*page, m_pageQueue.back());
    m_state = State::ClosingPage;
    page->OnPageTransitionDelayElapsed.Add(this, &PageStackSystem::PageClosedHandler);
    m_isClosingEventPending = true;
    page->Hide();
    RaiseClosingEvent();
}

// Runs once per close. A page without a transition or delay finishes closing within Hide(), so
// PageClosedHandler calls this too: listeners always get "closing" before "closed".
void PageStackSystem::RaiseClosingEvent() {
    if (!std::exchange(m_isClosingEventPending, false)) return;
    m_preloadedPage = NextPageID();
    GuiPageRegistry::Instance()->PrimePage(m_preloadedPage);
    OnPageClosing();
}

void PageStackSystem::MoveToPreviousPage() {
    if (IsOpen()) CloseCurrent(true);
}

void PageStackSystem::CloseAllPages() { CloseAllPagesExcept(PageId()); }

void PageStackSystem::CloseAllPagesAndRequests() {
    m_pending.clear();
    CloseAllPages();
}

void PageStackSystem::CloseAllPagesExcept(PageId page) {
    if (Empty()) return;
    m_pageQueue.erase(m_pageQueue.begin(), m_pageQueue.end() - 1);
    if (CurrentPageID() == page) return;
    // The page may already be closing to be covered. Now it must leave the stack as well.
    if (m_state == State::ClosingPage) m_removeFromStack = true;
    CloseCurrent(true);
}

// --- Steps ---

void PageStackSystem::OpenNext() {
    m_state = State::OpeningPage;
    GuiPageRegistry::Instance()->LoadGuiPage(CurrentPageID(), [this](GuiPage* page) { OpenPage(page); });
}

void PageStackSystem::OpenPage(GuiPage* page) {
    if (!page) {
        // The scene failed to load, and the error has been logged. Continue with the other pages.
        m_pageQueue.pop_back();
        m_pendingClose.reset();
        return ProcessPendingRequests();
    }
    // The callbacks may change the stack, so the record is copied. Their exceptions are only logged.
    const GuiPageRecord record = m_pageQueue.back();
    if (record.m_onLoadedCallback)
        RunGuarded(*page, "OnPageLoaded", [&] { record.m_onLoadedCallback(*page); });
    m_currentPage = page;
    page->m_onShowComplete.Add(this, &PageStackSystem::PageOpenedHandler);
    page->Show(record.m_data);
    RunGuarded(*page, "OnShow", [&] { SendData(*page, record.m_data); });
    RestoreInput(*page, record);
    if (m_currentPage == page) OnPageOpening();
}

void PageStackSystem::KeepInput(const GuiPage& page, GuiPageRecord& record) {
    if (const auto* field = page.Owner().GetInSubtree<InputField>()) record.m_typedText = field->value();
    const Object* const tabs = FindTabs(page);
    const auto* group = tabs ? tabs->Get<ToggleGroup>() : nullptr;
    if (const Toggle* selected = group ? group->Selected() : nullptr) record.m_tab = selected->Owner().Name();
}

// The field also gets the focus, because the page reads the text when the player ends the editing.
void PageStackSystem::RestoreInput(const GuiPage& page, const GuiPageRecord& record) {
    auto* field = page.Owner().GetInSubtree<InputField>();
    if (field && record.m_typedText && field->value() != *record.m_typedText) {
        field->Focus();
        field->SetValue(*record.m_typedText);
    }
    const Object* const tabs = FindTabs(page);
    const Object* const tab = tabs ? tabs->FindChild(record.m_tab) : nullptr;
    if (auto* toggle = tab ? tab->Get<Toggle>() : nullptr) toggle->SetIsOn(true);
}

void PageStackSystem::PageOpenedHandler() {
    m_currentPage->m_onShowComplete.Remove(this, &PageStackSystem::PageOpenedHandler);
    m_state = State::Open;
    Telemetry::UpdateTouchMetricsCurrentScreen();
    OnPageOpened();
    if (const std::optional<bool> close = std::exchange(m_pendingClose, {})) CloseCurrent(*close);
}

void PageStackSystem::PageClosedHandler(GuiPage& page) {
    page.OnPageTransitionDelayElapsed.Remove(this, &PageStackSystem::PageClosedHandler);
    RaiseClosingEvent();
    OnPageClosed();
    GuiPageRegistry::Instance()->UnloadGuiPage(page.Id());
    if (m_removeFromStack || std::ranges::any_of(m_pending, &GuiPageRecord::m_replacesCurrent))
        m_pageQueue.pop_back();
    m_currentPage = nullptr;
    ProcessPendingRequests();
}

void PageStackSystem::ProcessPendingRequests() {
    for (GuiPageRecord& record : std::exchange(m_pending, {})) {
        if (!IsPageInStack(record.m_identifier)) {
            m_pageQueue.push_back(std::move(record));
            continue;
        }
        while (CurrentPageID() != record.m_identifier) m_pageQueue.pop_back();
    }
    ReleasePreloadedPage();
    if (!Empty()) return OpenNext();
    m_state = State::Empty;
    OnEmpty();
    OnSystemClosed.Raise();
    Telemetry::UpdateTouchMetricsCurrentScreen();
}

// Unloads the preloaded page if a later request has taken its place.
void PageStackSystem::ReleasePreloadedPage() {
    const PageId preloaded = std::exchange(m_preloadedPage, {});
    if (preloaded && preloaded != CurrentPageID()) GuiPageRegistry::Instance()->UnloadGuiPage(preloaded);
}

} // namespace Zephrun
