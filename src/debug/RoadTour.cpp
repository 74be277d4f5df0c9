/*
 * Sends a courier along the real road without the menus. OnStart checks the track data and loads
 * the track scene, and Run then loads the zones, sets up a team and raises the events that start a
 * run. From there ChangeLanes and, if wanted, ChangeZones go on as endless routines of their own,
 * while OnLate moves the camera after the runner.
 */
#include "debug/RoadTour.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "debug/TrackDataCheck.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Random.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"
#include "shell/SceneNames.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(RoadTour, Component, m_zone, m_secondsInZone, m_section, m_runner, m_camera, m_cameraOffset,
         m_cameraFollow)

void RoadTour::OnStart() {
    const std::vector<std::string> faults = TrackDataCheck::FindFaults();
    for (const std::string& fault : faults) PQOutput::LogError(fault);
    // Every fault has been logged by now, so one start shows them all. Returning here also keeps
    // the scene from loading and Run from starting.
    if (!faults.empty()) return Engine::Get().Quit();
    Scenes::Load(SceneNames::s_tracks);
    StartRoutine(Run());
}

Routine RoadTour::Run() {
    while (!TrackResourcesManager::IsLoaded()) co_await NextFrame();
    const Ref<TrackResourcesManager> resources = TrackResourcesManager::Instance();
    // Whatever zone is loaded goes first, so that the list below decides what the tour shows.
    Routine unloading = resources->UnLoadZone();
    co_await unloading;
    const std::vector<std::string> zones =
        m_zone.empty() ? TrackResourcesManager::s_normalZones : std::vector(1, m_zone);
    Routine loading = resources->LoadZone(0, zones);
    co_await loading;
    // The event is raised once the zones are loaded, and only then does the tour wait for the
    // builder to be ready.
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadComplete);
    while (!TracksManager::Instance()->IsReadyForRun()) co_await NextFrame();

    m_runner->SetActive(true);
    Team& team = Object::Make("team").Add<Team>();
    // The courier takes the middle one of three places; the outer two stay empty.
    team.InitialiseCharacters(
        {nullptr, m_runner.Get(), nullptr},
        {CharacterDefines::Type::None, CharacterDefines::Type::Velko, CharacterDefines::Type::None});
    TrackGenerator& generator = *TracksManager::Instance()->GetTrackGenerator(Track::Type::Main);
    // The section is chosen before the run is reset and started. If none is found, the generator
    // keeps its usual choice.
    if (TemplateSection* section = FindSection(m_section))
        generator.SetGenerationToSpecific(*section, 0, true);
    PQEventDispatch::GenerateEvent(EventNames::ResetRunning);
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    StartRoutine(ChangeLanes(team.CurrentCharacter()));
    if (m_secondsInZone > 0) StartRoutine(ChangeZones(team.CurrentCharacter()));
}

TemplateSection* RoadTour::FindSection(const std::string& name) {
    // A child of the builder's object wins over a section of the same name in the main list.
    if (const Object* own = TracksManager::Instance()->Owner().FindChild(name))
        return own->Get<TemplateSection>();
    for (const Ref<TemplateSection>& section : TemplateGroups::Load(TemplateGroups::Group::Main)) {
        if (section->Name() == name) return section.Get();
    }
    return nullptr;
}

Routine RoadTour::ChangeLanes(Ref<Character> character) {
    while (true) {
        co_await Seconds(Random::Range(1.5f, 4.0f));
        // The upper bound is exclusive for integers, so the draw is 0 or 1.
        const auto side = Random::Range(0, 2) ? TrackRunner::Direction::Left : TrackRunner::Direction::Right;
        character->TrackRunner()->SwitchLanes(side, false);
    }
}

// Imitates a junction's tunnel and the team swap inside it.
// PENDING: TracksManager, CharacterSwapController. This imitates the junction and the team swap.
Routine RoadTour::ChangeZones(Ref<Character> character) {
    const Ref<TracksManager> builder = TracksManager::Instance();
    const Ref<TrackGenerator> generator = builder->GetTrackGenerator(Track::Type::Main);
    while (true) {
        co_await Seconds(m_secondsInZone);
        generator->SetGenerationToSpecific(*FindSection("Tunnel"), 0, false);
        while (character->CurrentSegment()->SegmentType() != TrackSegment::Type::Tunnel) co_await NextFrame();
        // Laying the tunnel is not enough: the event waits until the courier's current segment is
        // a tunnel.
        PQEventDispatch::GenerateEvent(EventNames::EnterTunnel);
        co_await Seconds(1.5f);

        // Game time stands still while the next zone loads, so the courier cannot run out of the
        // tunnel before its exit exists. The scale must return to 1 afterwards.
        Time::SetScale(0);
        PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
        while (builder->IsLoading()) co_await NextFrame();
        // The exit is generated only after loading has ended, and before time moves again.
        generator->GenerateTunnelExit();
        builder->GetTrack(Track::Type::Main)->RemoveTunnelSegmentsUntil(4, *character->CurrentSegment());
        Time::SetScale(1);
        PQEventDispatch::GenerateEvent(EventNames::TeamSwapCharacterSelected);
    }
}

void RoadTour::OnLate() {
    const Object& runner = *m_runner;
    Object& camera = m_camera->Owner();
    const glm::vec3 position = runner.Position();
    // With the runner at x = 2 and a follow factor of 0.6, the camera heads for 1.2. SmoothDamp
    // keeps its speed in m_lateralVelocity between frames. Height and distance follow without
    // delay.
    const float cameraX =
        SmoothDamp(camera.Position().x, position.x * m_cameraFollow, m_lateralVelocity, 0.2f, Time::Delta());
    camera.SetPosition(glm::vec3(cameraX, position.y, position.z) + m_cameraOffset);
}

} // namespace Zephrun
