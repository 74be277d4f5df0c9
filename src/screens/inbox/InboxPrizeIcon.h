#pragma once

#include "store/catalogue/VendorProduct.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

// A small icon that shows one prize of a claim, with its amount or its name. Its object is inactive until the
// prize is revealed.
class InboxPrizeIcon : public Component {
    REFLECTED
public:
    // Shows the icon of PrizeType, with PrizeText below it. Set the members first. A prize box and an in-game
    // product have no icon, and show nothing.
    void Refresh();

    VendorProduct::ProductCategory PrizeType{};
    std::string PrizeText;
    std::shared_ptr<Picture> CustomSprite; // for a sprite or a character

protected:
    // Lets the XP counter climb, which waits until its prize is on the screen.
    void OnEnable() override;

private:
    void ActivateAndSetLabel(const Ref<Object>& icon, const std::string& text);

    Ref<Object> m_goldRingIcon;
    Ref<Object> m_korrinRingIcon;
    Ref<Object> m_customIcon;
    Ref<Object> m_xpIcon;
    Ref<Object> m_vipIcon;
    Ref<Image> m_customImage; // inside m_customIcon
    Ref<Text> m_prizeLabel;
};

} // namespace Zephrun
