#pragma once

#include "core/Platform.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

// Shows the picture and the name of a day's first prize each time it is enabled.
class DailyLoginBonusPrizeEvent : public Component {
    REFLECTED
protected:
    void OnEnable() override;

private:
    int32_t m_claimDay = 1;
    Ref<Image> m_prizeImage;
    Ref<Text> m_prizeDescription;
};

} // namespace Zephrun
