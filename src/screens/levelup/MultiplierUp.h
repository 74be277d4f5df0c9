#pragma once

#include "ui/pages/MenuPage.h"

namespace platform {
class Text;
}

namespace Zephrun {

// The page "multiplierup", which shows the score multiplier of a new level beside that of the level before.
class MultiplierUp : public MenuPage {
    REFLECTED
public:
    // Receives the XP that the ladder has shown.
    void OnShow(int32_t shownXp);
    void HideComplete() override;

private:
    Ref<platform::Text> m_multiplierLabel;
    Ref<platform::Text> m_previousMultiplierLabel;
};

} // namespace Zephrun
