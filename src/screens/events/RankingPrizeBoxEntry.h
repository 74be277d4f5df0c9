#pragma once

#include "ui/binding/PropertyReference.h"

namespace platform {
class Image;
}

namespace Zephrun {

class Event;

// The icon and the amount of one ranking reward.
class RankingPrizeBoxEntry : public Component {
    REFLECTED
public:
    // A product of another category than the icons leaves them as they are.
    void Setup(const Event& rankingEvent, int32_t awardIndex);

private:
    Ref<Object> m_korrinRingsIcon;
    Ref<Object> m_goldRingsIcon;
    Ref<Object> m_sprintIcon;             // of a sprite
    Ref<platform::Image> m_prizeBoxImage; // shows the picture of the prize box
    PropertyReference m_amountText;
};

} // namespace Zephrun
