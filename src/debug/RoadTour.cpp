#include "debug/RoadTour.h"

#include "core/events/PQEventDispatch.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/data/Resources.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Random.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(RoadTour, Component, m_zone, m_section, m_runner, m_camera, m_cameraPlace, m_cameraFollow)

void RoadTour::OnStart() {
    Scenes::Load("s_tracks");
    StartRoutine(Run());
}

Routine RoadTour::Run() {
    while (!TrackResourcesManager::IsLoaded()) co_await NextFrame();
    const Ref<TrackResourcesManager> resources = TrackResourcesManager::Instance();
    Routine unloading = resources->UnLoadZone();
    co_await unloading;
    Routine loading = resources->LoadZone(0, {m_zone});
    co_await loading;
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadComplete);
    while (!TracksManager::Instance()->IsReadyForRun()) co_await NextFrame();

    m_runner->SetActive(true);
    Team& team = Object::Make("team").Add<Team>();
    team.InitialiseCharacters(
        {nullptr, m_runner.Get(), nullptr},
        {CharacterDefines::Type::None, CharacterDefines::Type::Velko, CharacterDefines::Type::None});
    TrackGenerator& generator = *TracksManager::Instance()->GetTrackGenerator(Track::Type::Main);
    if (TemplateSection* section = FindSection()) generator.SetGenerationToSpecific(*section, 0, true);
    PQEventDispatch::GenerateEvent(EventNames::ResetRunning);
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    Routine changing = ChangeLanes(team.CurrentCharacter());
    co_await changing;
}

TemplateSection* RoadTour::FindSection() const {
    const Object* builder = &TracksManager::Instance()->Owner();
    const Object* sections = Resources::LoadObject("Track/Main");
    for (const Object* list : {builder, sections}) {
        const Object* found = list ? list->FindChild(m_section) : nullptr;
        if (found) return found->Get<TemplateSection>();
    }
    return nullptr;
}

Routine RoadTour::ChangeLanes(Ref<Character> character) {
    while (true) {
        co_await Seconds(Random::Range(1.5f, 4.0f));
        const auto side = Random::Range(0, 2) ? TrackRunner::Direction::Left : TrackRunner::Direction::Right;
        character->TrackRunner()->SwitchLanes(side, false);
    }
}

void RoadTour::OnLate() {
    const Object& runner = *m_runner;
    Object& camera = m_camera->Owner();
    const glm::vec3 place = runner.Position();
    const float across =
        SmoothDamp(camera.Position().x, place.x * m_cameraFollow, m_acrossVelocity, 0.2f, Time::Delta());
    camera.SetPosition(glm::vec3(across, place.y, place.z) + m_cameraPlace);
}

} // namespace Zephrun
