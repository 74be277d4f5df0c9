#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets layouts and clips change the music. The transition runs on the MusicManager, so it outlasts the page
// that asked for it.
class MusicChangeController : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Audio";

    float targetVolume = 1;
    float fadeOutTime = 0;
    float fadeInTime = 0;

    void TransitionCurrentMusicToMenuMusic() const;
    void TransitionCurrentMusicToZoneMusic() const;
    void TransitionCurrentMusicToJunctionMusic() const;
};

} // namespace Zephrun
