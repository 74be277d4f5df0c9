#pragma once

#include "platform/objects/EventList.h"
#include "screens/inbox/InboxPrizeIcon.h"

namespace Zephrun {

// The base class of the boxes and banners that claim an inbox item. It reveals what the claim granted: the
// prizes appear one by one as icons, and then the dialogs of a new sprite, character or membership open.
class PrizeReveal : public Component {
    REFLECTED
public:
    // The time from a claim until its last prize appears, in seconds, less m_showPrizePopupDelay.
    float GetPrizeRevealTime() const;

protected:
    using ProductCategory = VendorProduct::ProductCategory;

    // Fills the icons with the prizes in PrizeManager's log and starts to reveal them. Nothing happens if the
    // log is empty. `wasVip` tells whether the player was a member before the claim. With `addToLast`, the
    // prizes follow those of the last call, so that several claims can be revealed together.
    void RevealPrizes(bool wasVip, bool addToLast = false);
    // Reveals one prize in the first icon.
    void RevealPrize(ProductCategory category, const std::string& text);
    // Stops revealing icons, so that they can be filled for another claim. Reveal dialogs still open.
    void StopRevealingPrizes() { m_showingPrizes.Stop(); }

    // Each waits `delay` seconds and then until no dialog is open.
    Routine ShowSpriteDialog(float delay, std::shared_ptr<SpriteInstance> sprite);
    Routine ShowCharacterDialog(float delay, CharacterDefines::Type character);
    Routine ShowVipDialog(float delay, int32_t hours, bool extension);
    float RevealDialogDelay() const { return m_showPrizePopupDelay + GetPrizeRevealTime(); }

private:
    // Fills the next icon, and holds the XP counter until an icon with XP is shown.
    void AddPrize(ProductCategory category, const std::string& text,
                  const std::shared_ptr<Picture>& picture = nullptr);
    void StartShowingPrizes();
    Routine ShowPrizes();

    EventList m_onShowPrize1; // these show the icons
    EventList m_onShowPrize2;
    EventList m_onShowPrize3;
    EventList m_onShowPrize4;
    EventList m_onShowPrize5;
    std::vector<Ref<InboxPrizeIcon>> m_prizeIcons; // in the order in which they appear
    float m_showPrizeStartDelay = 1;               // these are in seconds
    float m_showPrizeDelay = 0.5f;
    float m_showPrizePopupDelay = 0.5f;

    std::size_t m_numPrizes = 0; // the icons that are filled
    RoutineHandle m_showingPrizes;
};

} // namespace Zephrun
