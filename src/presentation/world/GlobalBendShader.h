#pragma once

#include "core/Platform.h"
#include "platform/drawing/Colour.h"

namespace platform {
class ClipPlayer;
}

namespace Zephrun {

// Bends the world and veils it in fog, for all cameras. Beside it stands a ClipPlayer whose clips move the
// offsets: while the runner runs, those of his difficulty follow one another in a random order. "..._3" is
// for the third level, "..._X" for all.
class GlobalBendShader : public Component {
    REFLECTED
public:
    // None before its start.
    static GlobalBendShader* Instance();
    // The clips of the player on the object take the place of the present ones; none: the default clips. May
    // be called before the component has started.
    static void StopAndRegenerate(const Object* animation);

    // The first clip of a run plays at the runner's speed times this.
    float SpeedMultiplier = 1;
    float HorizontalOffset = 0;
    float VerticalOffset = 0;
    float DistanceOffset = 10; // at which the offsets are reached

    float FogStartDistance = 60;
    float FogFadeDistance = 140; // from there until all is fog
    Colour FogColour;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_ResetRunning();

    void TakeClips(const ClipPlayer* source);
    void GenerateClipsForDifficulty(int difficulty);
    void SetShaderValues() const;
    void PlayNextClip(float speed);

    Ref<ClipPlayer> m_defaultAnim;
    Ref<ClipPlayer> m_animator;
    int m_currentDiff = 1;
    bool m_firstAnimInRunStarted = false;
    std::string m_originalAnimation; // the first one of the run
    std::vector<std::string> m_currentDifficultyAnimationNames;
    bool m_trackBendSupportedOnDevice = true;
};

} // namespace Zephrun
