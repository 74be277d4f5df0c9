#pragma once

#include "store/Vendor.h"
#include "ui/binding/PropertyReference.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {

class ZNSpriteDropCountController;

// The page of the timed sprite drop. The player opens the drop for free when it is ready, or pays to open it
// early.
class SpriteDropScreenController : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    // --- The buttons ---

    void OnPressOpenButton();
    void OnPressBuyButton();
    // Explains that the game needs a connection to check the time. Confirming goes back a page.
    void WarnAboutUntrustedTime();

    // --- For bindings ---

    const std::string& NextSpriteTimeString() const { return m_nextSpriteTimeString.Text; }
    // The time that is left for a member of the same drop.
    const std::string& NextSpriteTimeStringVip() const { return m_nextSpriteTimeStringVip.Text; }
    int32_t CurrentPurchaseIndex() const { return m_CurrentPurchaseIndex; }
    bool ShowVipTimer() const;
    // The tutorial sets these to choose the sprite of the next drop, which can then be opened at once.
    bool WantDurableFTUESprite() const { return m_WantDurableFTUESprite; }
    void SetWantDurableFTUESprite(bool wanted) { m_WantDurableFTUESprite = wanted; }
    bool WantConsumeableFTUESprite() const { return m_WantConsumeableFTUESprite; }
    void SetWantConsumeableFTUESprite(bool wanted) { m_WantConsumeableFTUESprite = wanted; }

protected:
    void OnFrame() override;

private:
    // A time as text, which is only rebuilt when the seconds change.
    struct Countdown {
        void Update(TimeSpan left);
        // Shows this text until the next Update().
        void Replace(LanguageStringIdentifier text);

        std::string Text;
        int64_t Seconds = -1;
    };

    bool WantsFTUESprite() const { return m_WantDurableFTUESprite || m_WantConsumeableFTUESprite; }
    Vendor::OnPurchaseComplete CompletionCallback();
    static bool PurchaseCallback(SpriteDropScreenController* page, bool isFTUESprite, bool success,
                                 PlayerStateWriter* writer, Vendor::VendorContext* context);
    void UpdateCurrentPurchaseIndex(int32_t purchaseIndex);
    void DialogGeneralInformationConfirm();

    bool m_WantDurableFTUESprite = false;
    bool m_WantConsumeableFTUESprite = false;
    int32_t m_CurrentPurchaseIndex = 0;
    Ref<Zephrun::ZNSpriteDropCountController> ZNSpriteDropCountController; // the daily limit
    Ref<Object> m_OpenButton;
    EventList m_onOpenBox;
    Ref<Object> m_contentToggle; // shown during the wait
    PropertyReference m_vipModeButton;
    Countdown m_nextSpriteTimeString;
    Countdown m_nextSpriteTimeStringVip;
};

} // namespace Zephrun
