#pragma once

#include "ui/pages/GuiPage.h"

#include <functional>

namespace Zephrun {

// Pages of one kind, of which only the top one is shown. Covered pages are closed and come back, made anew
// from their records. Only one page at a time opens or closes; what is asked for meanwhile waits.
class PageStackSystem {
public:
    enum class State : int32_t { Empty = 0, Open = 1, OpeningPage = 2, ClosingPage = 3 };

    // Runs before the page shows, each time that it does.
    using OnPageLoaded = std::function<void(GuiPage& page)>;

    PageStackSystem() = default;
    virtual ~PageStackSystem() = default;
    PageStackSystem(const PageStackSystem&) = delete;

    State CurrentState() const { return m_state; }
    bool IsOpen() const { return m_state == State::Open; }
    bool IsOpening() const { return m_state == State::OpeningPage; }
    bool IsTransitioning() const { return IsOpening() || m_state == State::ClosingPage; }
    // A closing page still counts.
    bool Empty() const { return m_pageQueue.empty(); }
    int PageCount() const { return static_cast<int>(m_pageQueue.size()); }
    bool CanMoveBack() const { return m_pageQueue.size() > 1; }

    PageId CurrentPageID() const { return Empty() ? PageId() : m_pageQueue.back().m_identifier; }
    // What opens when the current page closes.
    PageId NextPageID() const;
    bool IsPageInStack(PageId identifier) const;
    bool IsPageWaiting(PageId identifier) const;
    bool CanLeaveCurrentPage() const;

    // Back to the page before; not during a transition.
    void MoveToPreviousPage();
    // What waits still opens afterwards.
    void CloseAllPages();
    // The page stays open if it is on top.
    void CloseAllPagesExcept(PageId page);

    // The first page is asked for, and the last one has gone.
    EventList OnSystemOpened;
    EventList OnSystemClosed;

protected:
    // None between pages and while one loads.
    GuiPage* CurrentPage() const { return m_currentPage.Get(); }

    // On top. A page that lies in the stack already comes up again as it was, and those above it go. The data
    // reaches the page's Show() and the operation OnShow of its components.
    void AddPage(PageId identifier, const Value& data, OnPageLoaded callback, bool replaceCurrent);
    // Right under the top.
    void AddPageBeforeCurrent(PageId identifier, const Value& data, OnPageLoaded callback);
    // Under all others.
    void AddPageAtBase(PageId identifier, const Value& data, OnPageLoaded callback);
    // Without removing it the page comes back when those above it have gone.
    void CloseCurrent(bool removeFromStack);

    virtual void OnPageOpening() {}
    virtual void OnPageOpened() {}
    virtual void OnPageClosing() {}
    virtual void OnPageClosed() {}
    virtual void OnNoLongerEmpty() {}
    virtual void OnEmpty() {}

private:
    struct GuiPageRecord {
        PageId m_identifier;
        Value m_data;
        OnPageLoaded m_onLoadedCallback;
    };

    void OpenNext();
    void OpenPage(GuiPage* page);
    void PageOpenedHandler();
    void AnnounceClosing();
    void PageClosedHandler(GuiPage& page);
    void TakeUpPending();
    void ForgetPrimedPage();

    State m_state = State::Empty;
    bool m_removeFromStack = false;
    bool m_mustAnnounceClosing = false;
    std::vector<GuiPageRecord> m_pending; // the oldest first
    Ref<GuiPage> m_currentPage;
    std::vector<GuiPageRecord> m_pageQueue; // the shown one last
    std::optional<bool> m_pendingClose;     // asked for while the page opened: whether to remove it
    PageId m_primedPage;
};

} // namespace Zephrun
