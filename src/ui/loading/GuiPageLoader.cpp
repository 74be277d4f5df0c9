/*
 * Turns page ids into scene names through a table built once from the page enumerations, then
 * loads or unloads scenes by that name. Permanent pages are listed in engine state, and unloading
 * checks that list first. LoadPermanently goes through GuiPageRegistry, which comes back to
 * LoadSceneFromValue for the scene itself.
 */
#include "ui/loading/GuiPageLoader.h"

#include "core/log/PQOutput.h"
#include "platform/data/SceneReader.h"
#include "platform/interface/CanvasPainter.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "ui/loading/GuiList.h"
#include "ui/loading/GuiPageRegistry.h"

#include <unordered_map>

namespace Zephrun {
namespace {

struct PermanentScenes : std::vector<PageId> {};

template <class Identifier>
void AddScenes(std::unordered_map<int32_t, std::string>& scenes, PageType type) {
    for (const Enumeration::Member& page : EnumerationOf<Identifier>().Members()) {
        // The value 0 gets no entry, so looking up an id of 0 finds nothing.
        if (page.Value != 0)
            scenes.emplace(static_cast<int32_t>(page.Value), GuiList::IdentifierToSceneName(page.Name, type));
    }
}

const std::unordered_map<int32_t, std::string>& SceneNameLookup() {
    static const auto lookup = [] {
        std::unordered_map<int32_t, std::string> scenes;
        AddScenes<MenuPageIdentifier>(scenes, PageType::Menu);
        AddScenes<DialogPageIdentifier>(scenes, PageType::Dialog);
        AddScenes<OverlayPageIdentifier>(scenes, PageType::Overlay);
        return scenes;
    }();
    return lookup;
}

} // namespace

std::string_view GuiPageLoader::GetSceneFromID(PageId page) {
    const auto found = SceneNameLookup().find(page.Value);
    // The returned view points into the static table, so it stays valid after the call.
    return found == SceneNameLookup().end() ? std::string_view() : found->second;
}

bool GuiPageLoader::Exists(PageId page) {
    const std::string_view scene = GetSceneFromID(page);
    if (SceneReader::Exists(scene)) return true;
    PQOutput::LogWarning(Format("The page \"{0}\" has no layout file yet", scene));
    return false;
}

bool GuiPageLoader::LoadSceneFromValue(PageId page, Scenes::LoadCallback onLoaded) {
    // If the layout is missing, this returns false and onLoaded is never called, so the caller has
    // to handle the failure itself, as GuiPageRegistry::StartLoading does.
    return Exists(page) && Scenes::Load(GetSceneFromID(page), std::move(onLoaded));
}

void GuiPageLoader::UnloadSceneFromValue(PageId page) {
    if (!IsPermanentScene(page)) Scenes::Unload(GetSceneFromID(page));
}

void GuiPageLoader::LoadPermanently(PageId page) {
    if (IsPermanentScene(page)) return;
    const auto prepare = [](GuiPage* loaded) {
        if (!loaded) return;
        loaded->Owner().PrepareSubtree();
        CanvasPainter::PrepareSubtree(loaded->Owner());
    };
    GuiPageRegistry::Instance()->LoadGuiPage(page, prepare);
    // Recorded without waiting for the load to finish, so an unload requested in the meantime
    // already finds the page permanent and leaves its scene alone.
    Engine::State<PermanentScenes>().push_back(page);
}

bool GuiPageLoader::IsPermanentScene(PageId page) {
    return std::ranges::count(Engine::State<PermanentScenes>(), page) > 0;
}

} // namespace Zephrun
