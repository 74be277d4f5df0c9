#pragma once

#include "ui/pages/GuiPage.h"

#include <functional>

namespace Zephrun {

// A back stack of pages of one kind, of which only the top one is shown. A covered page is closed, and
// recreated from its record when it is on top again. Only one page opens or closes at a time; requests made
// meanwhile wait.
class PageStackSystem {
public:
    enum class State : int32_t { Empty = 0, Open = 1, OpeningPage = 2, ClosingPage = 3 };

    // Runs each time the page is about to be shown.
    using OnPageLoaded = std::function<void(GuiPage& page)>;

    PageStackSystem() = default;
    virtual ~PageStackSystem() = default;
    PageStackSystem(const PageStackSystem&) = delete;

    State CurrentState() const { return m_state; }
    bool IsOpen() const { return m_state == State::Open; }
    bool IsOpening() const { return m_state == State::OpeningPage; }
    bool IsTransitioning() const { return IsOpening() || m_state == State::ClosingPage; }
    // A closing page still counts as being on the stack.
    bool Empty() const { return m_pageQueue.empty(); }
    int PageCount() const { return static_cast<int>(m_pageQueue.size()); }
    bool CanMoveBack() const { return m_pageQueue.size() > 1; }

    PageId CurrentPageID() const { return Empty() ? PageId() : m_pageQueue.back().m_identifier; }
    // The page that opens when the current page closes.
    PageId NextPageID() const;
    bool IsPageInStack(PageId identifier) const;
    bool IsPageWaiting(PageId identifier) const;
    bool CanLeaveCurrentPage() const;

    // Closes the top page. Ignored during a transition.
    void MoveToPreviousPage();
    // Pending requests still open afterwards.
    void CloseAllPages();
    void CloseAllPagesAndRequests(); // drops those too
    // Closes all pages, but keeps `page` if it is on top.
    void CloseAllPagesExcept(PageId page);

    // Raised when the first page is requested, and when the last page has closed.
    EventList OnSystemOpened;
    EventList OnSystemClosed;

protected:
    // Null between two pages and while a page loads.
    GuiPage* CurrentPage() const { return m_currentPage.Get(); }

    // Pushes a page. If the page is already lower in the stack, the pages above it are removed and it reopens
    // with its original data. The data is passed to the page's Show() and to its components' OnShow.
    void AddPage(PageId identifier, const Value& data, OnPageLoaded callback, bool replaceCurrent);
    // Inserts a page directly below the top one.
    void AddPageBeforeCurrent(PageId identifier, const Value& data, OnPageLoaded callback);
    // Inserts a page at the bottom.
    void AddPageAtBase(PageId identifier, const Value& data, OnPageLoaded callback);
    // A page that is not removed reopens once the pages above it have closed.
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
        bool m_replacesCurrent = false; // only while the request waits
        // What the player had entered and selected when another page covered this one.
        std::optional<std::string> m_typedText;
        std::string m_tab;
    };

    static void KeepInput(const GuiPage& page, GuiPageRecord& record);
    static void RestoreInput(const GuiPage& page, const GuiPageRecord& record);
    void OpenNext();
    void OpenPage(GuiPage* page);
    void PageOpenedHandler();
    void RaiseClosingEvent();
    void PageClosedHandler(GuiPage& page);
    void ProcessPendingRequests();
    void ReleasePreloadedPage();

    State m_state = State::Empty;
    bool m_removeFromStack = false;
    bool m_isClosingEventPending = false;
    std::vector<GuiPageRecord> m_pending; // oldest first
    Ref<GuiPage> m_currentPage;
    std::vector<GuiPageRecord> m_pageQueue; // the top page is last
    // A close requested while the page was opening, with its removeFromStack flag.
    std::optional<bool> m_pendingClose;
    PageId m_preloadedPage;
};

} // namespace Zephrun
