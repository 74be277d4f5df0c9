#pragma once

#include "profile/inbox/InboxManager.h"
#include "screens/inbox/PrizeReveal.h"

namespace platform {
class Text;
}

namespace Zephrun {

// One row of the inbox page. It shows an item, claims it and reveals its prizes.
class InboxBanner : public PrizeReveal {
    REFLECTED
public:
    void Setup(InboxManager::InboxItem item);
    int64_t MessageID() const { return m_myItem.MessageID; }
    bool IsClaimed() const { return m_isClaimed; }

    // These do nothing if the item has already been claimed.
    // Claims the item and reveals what it granted.
    void ClaimPrize();
    // Opens the message or the page that the item links to, and removes the item.
    void ShowMessage();

    // Opens the whole text, which may be too long for the row. This does not claim a prize.
    void ShowText();
    bool IsTextCut() const;

    const std::string& TitleString() const { return m_titleString; }
    const std::string& DescriptionString() const { return m_descriptionString; }
    // The title and the description.
    const std::string& MergedString() const { return m_mergedString; }
    bool HasPrize() const { return !m_setup || !m_myItem.ProductId.empty(); }
    bool IsMessage() const { return !HasPrize(); }
    bool HasPrizeImage() const { return PrizeImage() != nullptr; }
    const std::shared_ptr<Picture>& PrizeImage() const {
        return m_prizeImage ? m_prizeImage : m_defaultPrizeImage;
    }
    const std::string& PrizeString() const { return m_prizeString; }
    // The number of rings or the XP; empty for any other prize.
    const std::string& PrizeAmount() const { return m_prizeAmount; }

protected:
    void OnCreate() override;

private:
    void DescribePrize();
    // Returns false if nothing was claimed.
    bool Claim();
    void ClaimIAP(bool wasVip);
    void OpenMessageBox() const;

    std::shared_ptr<Picture> m_defaultPrizeImage; // for a product without a picture
    Ref<Text> m_description;
    EventList m_onReset = EventList::Of<>();
    EventList m_onClaimed = EventList::Of<>();

    InboxManager::InboxItem m_myItem;
    bool m_setup = false;
    bool m_isClaimed = false;
    bool m_IAP = false; // the prize is a pack of the store, which is revealed as one icon

    std::string m_titleString = "Title String";
    std::string m_descriptionString = "Description String";
    std::string m_mergedString = "Merged String";
    std::string m_prizeString;
    std::string m_prizeAmount;
    std::shared_ptr<Picture> m_prizeImage;
};

} // namespace Zephrun
