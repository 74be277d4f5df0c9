#pragma once

#include "platform/objects/EventList.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

class MissionBox;

// The content of the page that pays for completed missions after a run, and sells the others. It starts the
// sequence of every mission box on the page, and shows the way on when all have finished.
class MissionPrize : public Component {
    REFLECTED
public:
    enum class State : int32_t {
        Inactive = 0,
        WaitForBoxes = 1,
        WaitForFlip = 2, // this and the next one are never entered
        WaitForFlipMidPoint = 3,
        WaitForButtonPress = 4,
        WaitForPrize = 5 // never entered
    };

    // Celebrates completed missions, and moves them to the top, below the heading that announces them.
    void OnShow();
    // The page must call this when it has opened.
    void ScreenActive();

    // Says that a mission is complete until the next ones have taken the place of all completed ones.
    std::string Heading() const;
    // The player's gold rings.
    int32_t Rings() const;

protected:
    void OnDisable() override;
    void OnFrame() override;

private:
    bool StartBoxes();

    EventList m_onCelebrate;
    EventList m_onShowNextButton;
    PropertyReference m_xpTextLevel; // always "0"
    std::vector<Ref<MissionBox>> m_missionBoxes;
    State m_state = State::Inactive;
};

} // namespace Zephrun
