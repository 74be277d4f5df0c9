#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

#include <optional>

namespace platform {
class ClipPlayer;
}

namespace Zephrun {

// Sets the shader uniforms that bend the world and fog it, for all cameras. A ClipPlayer on the same object
// animates the offsets: during a run, the clips of the current difficulty play in random order. A clip named
// "..._3" is for difficulty 3, and one named "..._X" is for every difficulty.
class GlobalBendShader : public Component {
    REFLECTED
public:
    static constexpr int StartOrder = -1; // before TrackResourcesManager loads the first zone

    // Null until the component has started.
    static GlobalBendShader* Instance();
    // Replaces the current clips with those of the object's ClipPlayer, or with the default clips when the
    // object is null.
    void StopAndRegenerate(const Object* animation);
    void GenerateClipsNames();
    void GenerateClipsForDifficulty(int difficulty);

    float FogStartDistance() const { return m_fogStartDistance; }
    void SetFogStartDistance(float distance) { m_fogStartDistance = distance; }
    // From the start of the fog to full fog. It must be positive.
    float FogFadeDistance() const { return m_fogFadeDistance; }
    void SetFogFadeDistance(float distance) { m_fogFadeDistance = distance; }
    const Color& FogColour() const { return m_fogColour; }
    void SetFogColour(const Color& colour) { m_fogColour = colour; }

    float HorizontalOffset = 0;
    float VerticalOffset = 0;
    float DistanceOffset = 10; // the distance at which the bend equals the offsets
    // The first clip of a run plays at this factor times the runner's speed multiplier.
    float SpeedMultiplier = 1;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    struct ClipState {
        std::string Name;
        float Speed = 1;
    };

    void Event_ResetRunning();

    void SetShaderValues() const;
    void SetFirstClipSpeed(float speed);
    void PlayRandomClip();

    float m_fogStartDistance = 60;
    float m_fogFadeDistance = 140;
    Color m_fogColour;
    Ref<ClipPlayer> m_defaultAnim;
    Ref<ClipPlayer> m_animator;
    int m_currentDiff = 1;
    bool m_firstAnimInRunStarted = false;
    std::optional<ClipState> m_originalAnimationState; // of the run's first clip
    std::vector<std::string> m_allAnimationNames;
    std::vector<std::string> m_currentDifficultyAnimationNames;
    bool m_trackBendSupportedOnDevice = true;
};

} // namespace Zephrun
