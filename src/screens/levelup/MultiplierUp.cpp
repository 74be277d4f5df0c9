#include "screens/levelup/MultiplierUp.h"

#include "core/routines/CoroutineUtils.h"
#include "platform/interface/Text.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "ui/stacks/MenuSystem.h"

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
    // An announcement may lead to another page, which could not open during a transition.
    CoroutineUtils::OnPredicateActive([] { ProgressLadderManager::Instance()->ShowRewardInterstitials(); },
                                      [] { return MenuSystem::Instance()->IsOpen(); });
}

} // namespace Zephrun
