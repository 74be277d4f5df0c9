#pragma once

#include "ui/pages/GuiPage.h"

#include <functional>

namespace Zephrun {

// Keeps track of the loaded pages of all kinds, and of the callbacks that wait for a page to load.
class GuiPageRegistry {
public:
    // Receives null if the page's scene could not be loaded. The error has then been logged.
    using OnComplete = std::function<void(GuiPage* page)>;

    static GuiPageRegistry* Instance();

    // Every page calls these itself.
    void RegisterGuiPage(GuiPage& page);
    void UnregisterGuiPage(const GuiPage& page);

    // Calls back as soon as the page is loaded, at once if it already is. Several requests share one load.
    void LoadGuiPage(PageId id, OnComplete onComplete);
    // Preloads a page that will be needed soon. It stays hidden.
    void PrimePage(PageId id);
    void UnloadGuiPage(PageId id);

    // Stays true after the page has been unloaded again.
    bool IsLoaded(PageId id) const { return Find(id) != m_menuPages.end(); }
    bool IsLoading(PageId id) const { return std::ranges::count(m_loadingScenes, id) > 0; }
    GuiPage* GetGuiPageIfLoaded(PageId id) const;

    // Returns null if the page is of another class.
    template <class T>
    T* GetGuiPageIfLoaded(PageId id) const {
        return As<T>(GetGuiPageIfLoaded(id));
    }
    template <class T>
    T* GetGuiPageIfLoaded() const {
        const std::vector<T*> pages = GetGuiPages<T>();
        return pages.empty() ? nullptr : pages.front();
    }
    template <class T>
    std::vector<T*> GetGuiPages() const {
        std::vector<T*> pages;
        for (const auto& [id, page] : m_menuPages) {
            if (T* found = As<T>(page.Get())) pages.push_back(found);
        }
        return pages;
    }

private:
    using Pages = std::vector<std::pair<PageId, Ref<GuiPage>>>; // in the order of their first registration

    template <class T>
    static T* As(GuiPage* page) {
        return page && page->Class().IsA(T::s_class) ? static_cast<T*>(page) : nullptr;
    }
    Pages::const_iterator Find(PageId id) const {
        return std::ranges::find(m_menuPages, id, &Pages::value_type::first);
    }
    void StartLoading(PageId id);
    void EndLoading(PageId id, Ref<GuiPage> page);

    std::vector<PageId> m_loadingScenes;
    std::vector<PageId> m_unwantedScenes; // still loading; unloaded as soon as they have loaded
    Pages m_menuPages;
    std::vector<std::pair<PageId, OnComplete>> m_pendingDelegates;
};

} // namespace Zephrun
