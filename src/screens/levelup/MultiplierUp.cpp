#include "screens/levelup/MultiplierUp.h"

#include "platform/interface/Text.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/XPProgressManager.h"

namespace Zephrun {

DESCRIBE(MultiplierUp, MenuPage, OnShow, m_multiplierLabel, m_previousMultiplierLabel)

void MultiplierUp::OnShow(int32_t shownXp) {
    const int32_t level = ProgressLadderManager::GetLevelForXp(shownXp);
    const auto show = [](const Ref<Text>& label, float multiplier) {
        if (label) label->text = XPProgressManager::LevelMultiplierAsMultiplierString(multiplier);
    };
    show(m_multiplierLabel, ProgressLadderManager::GetGlobalMultiplierForLevel(level));
    show(m_previousMultiplierLabel,
         level >= 2 ? ProgressLadderManager::GetGlobalMultiplierForLevel(level - 1) : 1);
}

void MultiplierUp::HideComplete() {
    MenuPage::HideComplete();
    if (auto* ladder = ProgressLadderManager::Instance()) ladder->ShowRewardInterstitials();
}

} // namespace Zephrun
