#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Asks the player to confirm the purchase of the current purchase character of CharacterUnLocks.
class CharacterPurchase : public Component {
    REFLECTED
public:
    void RefreshTextFields();
    void PurchaseCharacter();
    void CancelPurchaseCharacter();

private:
    std::string m_characterTitle;
    std::string m_characterCostQuestionMark;
    std::string m_characterCost;
    std::string m_characterJoinedTeam;
};

} // namespace Zephrun
