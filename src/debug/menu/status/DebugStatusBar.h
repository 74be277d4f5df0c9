#pragma once

#include "screens/hud/GameplayHud.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Shows the version, the server session and the section of the track that the runner is on. Each text is
// optional.
class DebugStatusBar : public Component {
    REFLECTED
public:
    // Set by the HUD, also in the players' program, which has none of this class's code.
    static inline Ref<GameplayHud> s_gameplayHUD;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Text> m_versionText;
    Ref<Text> m_bundleText;
    Ref<Text> m_serverText;
    Ref<Text> m_gameplaySectionText;
};

} // namespace Zephrun
