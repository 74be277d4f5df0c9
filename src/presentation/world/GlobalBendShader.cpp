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
Ref<const Object> s_sourceBeforeStart;

} // namespace

DESCRIBE(GlobalBendShader, Component, SpeedMultiplier, HorizontalOffset, VerticalOffset, DistanceOffset,
         m_defaultAnim, Event_ResetRunning)

GlobalBendShader* GlobalBendShader::Instance() { return s_bendShader.Get(); }

void GlobalBendShader::StopAndRegenerate(const Object* animation) {
    if (s_bendShader) return s_bendShader->CopyClips(animation ? animation->Get<ClipPlayer>() : nullptr);
    s_sourceBeforeStart = animation;
}

void GlobalBendShader::OnStart() {
    s_bendShader = this;
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this, PQEventDispatch::Priority::Highest);
    m_animator = Get<ClipPlayer>();
    StopAndRegenerate(s_sourceBeforeStart.Get());
    m_trackBendSupportedOnDevice =
        SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::TrackBendShader);
}

void GlobalBendShader::Event_ResetRunning() {
    m_animator->Stop();
    m_firstAnimInRunStarted = false;
}

void GlobalBendShader::CopyClips(const ClipPlayer* source) {
    m_animator->Stop();
    for (const std::string& name : m_animator->ClipNames()) m_animator->RemoveClip(name);
    if (!source) source = m_defaultAnim.Get();
    if (source) {
        for (const std::string& name : source->ClipNames()) m_animator->AddClip(source->FindClip(name), name);
    }
    m_clipNames = m_animator->ClipNames();
    GenerateClipsForDifficulty(m_currentDiff);
}

void GlobalBendShader::GenerateClipsForDifficulty(int difficulty) {
    const std::string suffix = Format("_{0}", difficulty);
    m_currentDifficultyAnimationNames = m_clipNames; // reuses its memory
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
    PlayNextClip(SpeedMultiplier * character->MainTrackMovementController().SpeedMultiplier());
}

void GlobalBendShader::SetShaderValues() const {
    static const ShaderName fog("_FogParameters"), fogColour("_FogColor"), isBent("TRACKBEND_ON"),
        bend("_Bend");
    ShaderValues& values = World::Globals();
    values.Set(fog, glm::vec4(FogStartDistance, 1 / FogFadeDistance, 0, 0));
    values.Set(fogColour, FogColour);
    values.SetKeyword(isBent, m_trackBendSupportedOnDevice);
    if (m_trackBendSupportedOnDevice)
        values.Set(bend, glm::vec4(HorizontalOffset, VerticalOffset, 1 / DistanceOffset, 0));
}

void GlobalBendShader::PlayNextClip(float speed) {
    if (!m_originalAnimation.empty()) m_animator->SetSpeed(m_originalAnimation, speed);
    if (speed == 0 || m_animator->IsPlaying()) return;
    m_animator->Rewind();
    if (m_currentDifficultyAnimationNames.empty()) return;
    const auto& next = m_currentDifficultyAnimationNames[static_cast<std::size_t>(
        Random::Range(0, static_cast<int>(m_currentDifficultyAnimationNames.size())))];
    m_animator->clip = next;
    if (!m_firstAnimInRunStarted) {
        // The first clip starts halfway, so that runs do not all begin with the same bend.
        m_originalAnimation = next;
        m_animator->SetTime(next, m_animator->LengthOf(next) / 2);
        m_firstAnimInRunStarted = true;
    }
    m_animator->Play();
}

} // namespace Zephrun
