#include "presentation/world/GlobalBendShader.h"

#include "core/events/PQEventDispatch.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "platform/world/World.h"
#include "runner/character/Team.h"
#include "shell/device/SupportedFeatures.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {
namespace {

Ref<GlobalBendShader> s_bendShader;

} // namespace

DESCRIBE(GlobalBendShader, Component, HorizontalOffset, VerticalOffset, DistanceOffset, SpeedMultiplier,
         m_defaultAnim, Event_ResetRunning)

GlobalBendShader* GlobalBendShader::Instance() { return s_bendShader.Get(); }

void GlobalBendShader::OnStart() {
    s_bendShader = this;
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this, PQEventDispatch::Priority::Highest);
    m_animator = Get<ClipPlayer>();
    StopAndRegenerate(nullptr);
    m_trackBendSupportedOnDevice =
        SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::TrackBendShader);
}

void GlobalBendShader::Event_ResetRunning() {
    m_animator->Stop();
    m_firstAnimInRunStarted = false;
}

void GlobalBendShader::StopAndRegenerate(const Object* animation) {
    m_animator->Stop();
    for (const std::string& name : m_allAnimationNames) m_animator->RemoveClip(name);
    m_originalAnimationState.reset();
    if (const ClipPlayer* source = animation ? animation->Get<ClipPlayer>() : m_defaultAnim.Get()) {
        for (const std::string& name : source->ClipNames()) m_animator->AddClip(source->FindClip(name), name);
    }
    GenerateClipsNames();
}

void GlobalBendShader::GenerateClipsNames() {
    m_allAnimationNames = m_animator->ClipNames();
    GenerateClipsForDifficulty(m_currentDiff);
}

void GlobalBendShader::GenerateClipsForDifficulty(int difficulty) {
    const std::string suffix = Format("_{0}", difficulty);
    m_currentDifficultyAnimationNames = m_allAnimationNames; // reuses its memory
    std::erase_if(m_currentDifficultyAnimationNames,
                  [&](const std::string& name) { return !name.ends_with(suffix) && !name.ends_with("_X"); });
    if (!m_currentDifficultyAnimationNames.empty())
        m_animator->clip = m_currentDifficultyAnimationNames.front();
}

void GlobalBendShader::OnFrame() {
    SetShaderValues();
    const TracksManager* tracks = TracksManager::Instance();
    const Character* character = Team::RunningCharacter();
    if (!tracks || !character) return;
    const int difficulty = tracks->GetDifficultyAtCharacterPoint();
    if (difficulty != m_currentDiff) {
        m_currentDiff = difficulty;
        GenerateClipsForDifficulty(difficulty);
    }
    const float speed = SpeedMultiplier * character->MainTrackMovementController().SpeedMultiplier();
    SetFirstClipSpeed(speed);
    if (speed != 0 && !m_animator->IsPlaying()) PlayRandomClip();
}

void GlobalBendShader::SetShaderValues() const {
    static const ShaderName fog("_FogParameters"), fogColour("_FogColor"), isBent("TRACKBEND_ON"),
        bend("_Bend");
    ShaderValues& values = World::Globals();
    values.Set(fog, glm::vec4(m_fogStartDistance, 1 / m_fogFadeDistance, 0, 0));
    values.Set(fogColour, m_fogColour);
    values.SetKeyword(isBent, m_trackBendSupportedOnDevice);
    if (m_trackBendSupportedOnDevice)
        values.Set(bend, glm::vec4(HorizontalOffset, VerticalOffset, 1 / DistanceOffset, 0));
}

void GlobalBendShader::SetFirstClipSpeed(float speed) {
    if (!m_originalAnimationState || std::exchange(m_originalAnimationState->Speed, speed) == speed) return;
    m_animator->SetSpeed(m_originalAnimationState->Name, speed);
}

void GlobalBendShader::PlayRandomClip() {
    m_animator->Rewind();
    const std::vector<std::string>& names = m_currentDifficultyAnimationNames;
    if (names.empty()) return;
    const std::string& next =
        names[static_cast<std::size_t>(Random::Range(0, static_cast<int>(names.size())))];
    m_animator->clip = next;
    if (!std::exchange(m_firstAnimInRunStarted, true)) {
        // The last run's first clip would otherwise stay at the slow speed of this run's intro.
        SetFirstClipSpeed(1);
        m_originalAnimationState = ClipState{next};
        // It starts halfway, so that the road is already bent when the run begins.
        m_animator->SetTime(next, m_animator->LengthOf(next) / 2);
    }
    m_animator->Play();
}

} // namespace Zephrun
