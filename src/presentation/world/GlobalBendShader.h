#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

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
    // Null until the component has started.
    static GlobalBendShader* Instance();
    // Replaces the current clips with those of the object's ClipPlayer, or with the default clips when the
    // object is null. May be called before the component has started.
    static void StopAndRegenerate(const Object* animation);

    // The first clip of a run plays at this factor times the runner's speed multiplier.
    float SpeedMultiplier = 1;
    float HorizontalOffset = 0;
    float VerticalOffset = 0;
    float DistanceOffset = 10; // the distance at which the bend equals the offsets

    float FogStartDistance = 60;
    float FogFadeDistance = 140; // from the start of the fog to full fog
    Color FogColour;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_ResetRunning();

    void CopyClips(const ClipPlayer* source);
    void GenerateClipsForDifficulty(int difficulty);
    void SetShaderValues() const;
    void PlayNextClip(float speed);

    Ref<ClipPlayer> m_defaultAnim;
    Ref<ClipPlayer> m_animator;
    int m_currentDiff = 1;
    bool m_firstAnimInRunStarted = false;
    std::string m_originalAnimation; // the name of the run's first clip
    std::vector<std::string> m_clipNames;
    std::vector<std::string> m_currentDifficultyAnimationNames;
    bool m_trackBendSupportedOnDevice = true;
};

} // namespace Zephrun
