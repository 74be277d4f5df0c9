#pragma once

#include "ui/binding/PropertyReference.h"

namespace platform {
class Picture;
}

namespace Zephrun {

// Celebrates a companion sprite's evolution.
class SpriteEvolveDialog : public Component {
    REFLECTED
public:
    // The data of the page "sprite_evolve_results".
    struct DialogProperties {
        int32_t m_level = 0; // counted from 1
        std::string m_name;
        std::string m_ability;
        int32_t m_xpReward = 0;
        std::shared_ptr<platform::Picture> m_image;
    };

    void OnShow(const DialogProperties& settings) { SetDialogProperties(settings); }
    void SetDialogProperties(const DialogProperties& properties);

private:
    PropertyReference m_title;
    PropertyReference m_ability;
    PropertyReference m_level;
    PropertyReference m_xpReward;
    PropertyReference m_showsXPReward;
    PropertyReference m_image;
};

} // namespace Zephrun
