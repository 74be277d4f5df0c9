/*
 * Collects the sections of the open scenes, hands them to the track builder and keeps runs going
 * without the menus. LoadScene registers for the events first, then loads the scenes and passes on
 * one ordered list per track. After that the event handlers are in control: the end of the initial
 * load starts the first run, and the end of each run starts another through RunAgain, unless the
 * player quit.
 */
#include "debug/EditorLoader.h"

#include "content/sprites/SpriteLoader.h"
#include "core/events/PQEventDispatch.h"
#include "core/text/StringExtensions.h"
#include "platform/objects/Scene.h"
#include "presentation/intro/IntroCutscene.h"
#include "presentation/tutorial/FTUEManager.h"
#include "presentation/world/GlobalBendShader.h"
#include "runner/character/Team.h"
#include "shell/SceneNames.h"
#include "shell/flow/GameFlow.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TemplateSectionFile.h"

namespace Zephrun {
namespace {

using SectionsByTrack = std::array<TemplateGroups::TemplateSectionList, 3>; // indexed by Track::Type

SectionsByTrack FindSectionsInScenes() {
    const std::vector<TemplateSection*> written = Scenes::FindAll<TemplateSection>(Object::Include::Inactive);
    TemplateGroups::TemplateSectionList sections(written.begin(), written.end());
    for (const TemplateSectionFile* include : Scenes::FindAll<TemplateSectionFile>())
        include->AppendSections(sections);
    // Own and included sections are sorted together, so a file's sections can land between those
    // of the scene. Upper and lower case count as equal, and equal names keep the order in which
    // they were found.
    std::ranges::stable_sort(sections, {}, [](const auto& section) { return ToLower(section->Name()); });
    SectionsByTrack lists;
    // Splitting after the sort keeps the order of names within each track's list.
    for (const Ref<TemplateSection>& section : sections)
        lists[static_cast<std::size_t>(section->TrackType())].push_back(section);
    return lists;
}

} // namespace

DESCRIBE(EditorLoader, Component, m_forceBoss, m_falseEditor, m_gameSceneName, m_fillSection, m_amountToFill,
         Event_PlayerStateLoadComplete, Event_InitialGameLoadComplete, Event_EndRunning)

EditorLoader* EditorLoader::Find() { return Scenes::FindFirst<EditorLoader>(); }

Routine EditorLoader::LoadScene() {
    // Registering comes before any scene is loaded, so that events raised during loading reach
    // this object.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this, PQEventDispatch::Priority::Low);
    // This runs before the game and track scenes are loaded, so their own sections do not end up
    // in the lists.
    SectionsByTrack lists = FindSectionsInScenes();
    // With 3 main sections and an amount of 5, the main list has 8 entries, the last five being
    // the same section. Without a fill section nothing is added.
    for (int i = 0; m_fillSection && i < m_amountToFill; ++i)
        lists[static_cast<std::size_t>(Track::Type::Main)].push_back(m_fillSection);

    if (!m_falseEditor) {
        Scenes::Load(m_gameSceneName);
        co_await NextFrame();
    }
    Scenes::Load(SceneNames::s_tracks);
    while (!TracksManager::Instance()) co_await NextFrame();

    for (std::size_t track = 0; track < lists.size(); ++track) {
        // A track without sections here is not passed on, so the builder's own choice for it is
        // left alone.
        if (!lists[track].empty())
            TracksManager::Instance()->SetOrderedGameplayForTrack(static_cast<Track::Type>(track),
                                                                  lists[track], true, true);
    }
    if (auto* bend = Get<GlobalBendShader>(); bend && !m_falseEditor) bend->SetEnabled(false);
}

// The gameplay tutorial locks the moves until its own sections teach them.
void EditorLoader::Event_PlayerStateLoadComplete(const PlayerState&) {
    if (FTUEManager::GameplayTutorialInProgress())
        FTUEManager::CompletePhase(FTUEManager::Phase::Tutorial_Gameplay, true);
}

void EditorLoader::Event_InitialGameLoadComplete() {
    // Both settings must be in place before GameStartSelected begins the run.
    IntroCutscene::Instance()->m_shortVersion = true;
    Team::Instance()->m_offersRevives = false;
    GameFlow::Instance()->GameStartSelected(RunType::FreeRun, nullptr);
}

// After GameFlow, which begins to wait for the results.
void EditorLoader::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    if (GameFlow::Instance()->HasQuitFromRun()) return;
    GameFlow::Instance()->SkipResults();
    StartRoutine(RunAgain());
}

Routine EditorLoader::RunAgain() {
    co_await NextFrame(); // the remaining handlers of the event still need the last run
    Routine unloading = SpriteLoader::PerformSpriteUnloading();
    // The next run starts only after the unloading has finished.
    co_await unloading;
    GameFlow::Instance()->GameStartSelected(RunType::FreeRun, nullptr);
}

} // namespace Zephrun
