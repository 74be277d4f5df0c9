/*
 * Answers a page request at once if the page is registered; otherwise it queues the callback and
 * starts a load unless one is already running for that id. A load ends when the page registers
 * itself, or when the scene fails to load or lacks the page. EndLoading then passes the page or
 * null to the queued callbacks. An unload requested during loading is remembered and carried out
 * after registration.
 */
#include "ui/loading/GuiPageRegistry.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Engine.h"
#include "ui/loading/GuiPageLoader.h"

namespace Zephrun {
namespace {

bool HoldsPage(const Scene& scene, PageId id) {
    return std::ranges::any_of(scene.Roots(), [&](const auto& root) {
        const auto* page = root->template Get<GuiPage>();
        return page && page->Id() == id;
    });
}

} // namespace

GuiPageRegistry* GuiPageRegistry::Instance() { return &Engine::State<GuiPageRegistry>(); }

GuiPage* GuiPageRegistry::GetGuiPageIfLoaded(PageId id) const {
    const auto found = Find(id);
    return found == m_menuPages.end() ? nullptr : found->second.Get();
}

void GuiPageRegistry::RegisterGuiPage(GuiPage& page) {
    const PageId id = page.Id();
    const auto known = std::ranges::find(m_menuPages, id, &Pages::value_type::first);
    // A page that loads again reuses its entry, so each id appears once and keeps its place in the
    // order.
    if (known == m_menuPages.end())
        m_menuPages.emplace_back(id, &page);
    else
        known->second = &page;
    EndLoading(id, &page);
    // Checked after the callbacks have run, because a callback that requests this page again
    // removes the id from the list and so keeps the page loaded.
    if (std::erase(m_unwantedScenes, id) > 0) UnloadGuiPage(id);
}

void GuiPageRegistry::UnregisterGuiPage(const GuiPage& page) {
    // Compares objects, not ids, because another copy of the page may have replaced this one.
    for (auto& [id, registered] : m_menuPages) {
        // The entry is emptied but not erased, which is why IsLoaded stays true.
        // GetGuiPageIfLoaded then returns null, and LoadGuiPage loads the page again.
        if (registered == &page) registered = nullptr;
    }
}

void GuiPageRegistry::LoadGuiPage(PageId id, OnComplete onComplete) {
    // A new request cancels an unload that is still waiting for the load to end.
    std::erase(m_unwantedScenes, id);
    if (GuiPage* page = GetGuiPageIfLoaded(id)) {
        if (onComplete) onComplete(page);
        return;
    }
    if (onComplete) m_pendingDelegates.emplace_back(id, std::move(onComplete));
    if (!IsLoading(id)) StartLoading(id);
}

void GuiPageRegistry::PrimePage(PageId id) {
    if (id && !IsLoaded(id) && !IsLoading(id)) StartLoading(id);
}

void GuiPageRegistry::UnloadGuiPage(PageId id) {
    if (IsLoading(id))
        m_unwantedScenes.push_back(id);
    else
        GuiPageLoader::UnloadSceneFromValue(id);
}

void GuiPageRegistry::StartLoading(PageId id) {
    // Marked before the load is requested, so that EndLoading can clear the mark even if the
    // request fails at once.
    m_loadingScenes.push_back(id);
    const auto onLoaded = [this, id](const Scene* scene) {
        if (scene && HoldsPage(*scene, id)) return; // the page registers itself in OnStart
        if (scene) PQOutput::LogError("The scene \"" + scene->Name() + "\" does not contain its page");
        EndLoading(id, nullptr);
    };
    if (!GuiPageLoader::LoadSceneFromValue(id, onLoaded)) EndLoading(id, nullptr);
}

void GuiPageRegistry::EndLoading(PageId id, Ref<GuiPage> page) {
    std::erase(m_loadingScenes, id);
    // Iterates by index, because a callback may request pages or close this one.
    for (std::size_t i = 0; i < m_pendingDelegates.size();) {
        if (m_pendingDelegates[i].first != id) {
            ++i;
            continue;
        }
        // Taken out of the list before it is called, because the callback may add requests and so
        // move the list's storage. The index stays put, as the next entry has moved into its
        // place.
        const OnComplete onComplete = std::move(m_pendingDelegates[i].second);
        m_pendingDelegates.erase(m_pendingDelegates.begin() + i);
        onComplete(page.Get());
    }
}

} // namespace Zephrun
