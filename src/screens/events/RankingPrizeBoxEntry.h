#pragma once

#include "ui/binding/PropertyReference.h"

namespace Zephrun {

class Event;

// The icon and the amount of one ranking reward.
class RankingPrizeBoxEntry : public Component {
    REFLECTED
public:
    // A product of another category than the three icons leaves them as they are.
    void Setup(const Event& rankingEvent, int32_t awardIndex);

private:
    Ref<Object> m_korrinRingsIcon;
    Ref<Object> m_goldRingsIcon;
    Ref<Object> m_sprintIcon; // of a sprite
    PropertyReference m_amountText;
};

} // namespace Zephrun
