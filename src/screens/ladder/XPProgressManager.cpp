#include "screens/ladder/XPProgressManager.h"

#include "content/abilities/TurboCharger.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"

namespace Zephrun {

DESCRIBE(XPProgressManager, MonoSingleton<XPProgressManager>)

std::string XPProgressManager::LevelMultiplierAsPercentageString(float multiplier) {
    return Format("+{0}%", static_cast<int32_t>((multiplier - 1) * 100));
}
std::string XPProgressManager::GlobalMultiplierAsPercentageString() {
    return LevelMultiplierAsPercentageString(PlayerState::Instance()->GlobalMultiplier);
}

std::string XPProgressManager::LevelMultiplierAsMultiplierString(float multiplier) {
    return Format("x{0}", multiplier);
}
std::string XPProgressManager::GlobalMultiplierAsMultiplierString() {
    return LevelMultiplierAsMultiplierString(PlayerState::Instance()->GlobalMultiplier +
                                             TurboCharger::GetCurrentTurboChargeAdditionalMultiplier());
}

} // namespace Zephrun
