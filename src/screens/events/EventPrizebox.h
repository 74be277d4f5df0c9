#pragma once

#include "core/Platform.h"
#include "ui/binding/PropertyReference.h"

namespace platform {
class Picture;
class Text;
} // namespace platform

namespace Zephrun {

class Event;
class PQLocalisedString;

// One progress reward of a live event: its prize, its threshold, and whether the player has won it. Without
// an event or a reward it hides itself.
class EventPrizebox : public Component {
    REFLECTED
public:
    // Shows the reward at this index from 0, or the last one for a negative index.
    void SetPrize(int32_t prizeidx);
    int32_t Prize() const { return m_prizeIdx; }
    void Setup();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    static std::shared_ptr<Event> ShownEvent();
    void ShowPrize(const std::string& productId, int32_t quantity);

    // --- Set in the layout; each may be missing ---
    Ref<Object> m_locked;
    Ref<Object> m_unlocked;
    Ref<Object> m_boxTag; // has a text below it for the quantity
    PropertyReference m_prizeImage;
    PropertyReference m_prizeText;
    Ref<PQLocalisedString> m_percentage; // of the event's target
    Ref<PQLocalisedString> m_progress;   // the progress and the threshold
    Ref<Text> m_inProgressNumber;
    Ref<Text> m_completedNumber;
    Ref<Text> m_rewardNumber;
    std::shared_ptr<Picture> m_unknownPrize; // for a product that this version does not know

    int32_t m_prizeIdx = 0;
    bool m_refreshed = false;
};

} // namespace Zephrun
