#include "screens/inbox/InboxPrizeIcon.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"

namespace Zephrun {

DESCRIBE(InboxPrizeIcon, Component, m_goldRingIcon, m_korrinRingIcon, m_customIcon, m_xpIcon, m_vipIcon,
         m_customImage, m_prizeLabel)

void InboxPrizeIcon::OnEnable() {
    Component::OnEnable();
    if (PrizeType == VendorProduct::ProductCategory::XP)
        PQEventDispatch::GenerateEvent(EventNames::OnPauseXP, false);
}

void InboxPrizeIcon::Refresh() {
    for (const Ref<Object>& icon : {m_goldRingIcon, m_korrinRingIcon, m_customIcon, m_xpIcon, m_vipIcon}) {
        if (icon) icon->SetActive(false);
    }
    if (m_prizeLabel) m_prizeLabel->text = "";
    switch (PrizeType) {
        using enum VendorProduct::ProductCategory;
    case XP:
        return ActivateAndSetLabel(m_xpIcon, PrizeText);
    case GoldRing:
        return ActivateAndSetLabel(m_goldRingIcon, PrizeText);
    case KorrinRing:
        return ActivateAndSetLabel(m_korrinRingIcon, PrizeText);
    case VIP:
        return ActivateAndSetLabel(m_vipIcon, PrizeText);
    case Sprite:
    case Character:
        if (m_customImage) m_customImage->sprite = CustomSprite;
        return ActivateAndSetLabel(m_customIcon, PrizeText);
    case PrizeBox:
    case InGameProduct:
        return;
    }
}

void InboxPrizeIcon::ActivateAndSetLabel(const Ref<Object>& icon, const std::string& text) {
    if (icon) icon->SetActive(true);
    if (m_prizeLabel) m_prizeLabel->text = text;
}

} // namespace Zephrun
