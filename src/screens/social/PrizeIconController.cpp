/*
 * Compares the category with each of four icons, which also switches off the icon shown before. If
 * one of the four is not assigned, all stay as they are.
 */
#include "screens/social/PrizeIconController.h"

namespace Zephrun {

DESCRIBE(PrizeIconController, Component, m_goldRingIcon, m_korrinRingIcon, m_xpIcon, m_vipIcon)

void PrizeIconController::RefreshImageWithType(VendorProduct::ProductCategory category) {
    if (!m_goldRingIcon || !m_korrinRingIcon || !m_xpIcon || !m_vipIcon) return;
    using enum VendorProduct::ProductCategory;
    m_xpIcon->SetActive(category == XP);
    m_goldRingIcon->SetActive(category == GoldRing);
    m_korrinRingIcon->SetActive(category == KorrinRing);
    m_vipIcon->SetActive(category == VIP);
}

} // namespace Zephrun
