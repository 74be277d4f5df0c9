/*
 * Takes one inbox item from its set-up to its claim. Setup stores the item and DescribePrize
 * derives the name, picture and amount. ClaimPrize claims first and then reveals either a store
 * pack as one icon or the prizes granted; ShowMessage opens the content first and claims
 * afterwards. Both go through Claim, where m_setup and m_isClaimed ensure that an item is claimed
 * successfully at most once per Setup.
 */
#include "screens/inbox/InboxBanner.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/inbox/InboxMessageBox.h"
#include "server/records/InboxRecords.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/vip/VipManager.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/dialogs/LeagueRankingDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(InboxBanner, PrizeReveal, ClaimPrize, ShowMessage, ShowText, IsTextCut, TitleString,
         DescriptionString, MergedString, HasPrize, IsMessage, HasPrizeImage, PrizeImage, PrizeString,
         PrizeAmount, m_defaultPrizeImage, m_description, m_onReset, m_onClaimed)

// --- The item ---

void InboxBanner::OnCreate() {
    PrizeReveal::OnCreate();
    DescribePrize();
}

void InboxBanner::Setup(InboxManager::InboxItem item) {
    // Rows are reused, so a reveal that still runs for the previous item must end before the new
    // one is stored.
    StopRevealingPrizes();
    m_onReset.Raise();
    m_myItem = std::move(item);
    Owner().SetActive(true);
    m_setup = true;
    m_isClaimed = false;
    m_titleString = m_myItem.GetTitleString();
    m_descriptionString = m_myItem.GetDescriptionString();
    m_mergedString = m_titleString + " - " + m_descriptionString;
    DescribePrize();
}

void InboxBanner::DescribePrize() {
    const VendorProduct* product = Vendor::GetProduct(m_myItem.ProductId);
    // The catalogue's plain rewards have a name too, but the player wants to see how much they got.
    const bool isPack = product && (product->IsAppStoreProduct() || product->ConsiderWhenShortOfFunds());
    // A pack without a store text is revealed like a plain reward.
    m_IAP = isPack && !PQLanguage::GetText(product->StoreDescription()).empty();

    m_prizeImage = PrizeManager::FindPicture(m_myItem.ProductId);
    m_prizeString = PrizeManager::FindName(m_myItem.ProductId);
    if (m_prizeString.empty())
        m_prizeString = PQLanguage::GetText(LanguageStringIdentifier::LABEL_BRONZE_PRIZE);

    // An unknown product counts as a prize box and therefore shows no amount. For 1500 gold rings
    // outside a pack, the amount reads "1,500".
    const ProductCategory category = product ? product->Category() : ProductCategory::PrizeBox;
    const bool isCounted = category == ProductCategory::XP || category == ProductCategory::GoldRing ||
                           category == ProductCategory::KorrinRing;
    m_prizeAmount = isCounted && !m_IAP ? ToText(m_myItem.RewardInteger, ",") : "";
}

// --- Claiming ---

void InboxBanner::ClaimPrize() {
    DescribePrize(); // the catalogue may have been loaded since
    // Must be read before the claim, because the reveal needs to know whether the player was a VIP
    // beforehand.
    const bool wasVip = VipManager::IsVip();
    if (!Claim()) return;
    if (m_IAP)
        ClaimIAP(wasVip);
    else
        RevealPrizes(wasVip);
}

bool InboxBanner::Claim() {
    if (!m_setup || m_isClaimed) return false;
    // After a failure the flag stays false, so the player can try again.
    m_isClaimed = InboxManager::ClaimPrize(m_myItem);
    if (m_isClaimed)
        m_onClaimed.Raise();
    else if (Vendor::NotNull() && Vendor::Instance()->IsLoaded() && HasPrize() &&
             !Vendor::GetProduct(m_myItem.ProductId))
        DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::INBOX_UNKNOWN_PRIZE_TITLE,
                                                    LanguageStringIdentifier::INBOX_UNKNOWN_PRIZE_BODY,
                                                    false);
    else if (InboxManager::NotNull())
        InboxManager::Instance()->IsUpdated = true; // the list is out of date
    return m_isClaimed;
}

void InboxBanner::ClaimIAP(bool wasVip) {
    // Requires m_IAP, which DescribePrize sets only for a product it has found.
    const VendorProduct& product = *Vendor::GetProduct(m_myItem.ProductId);
    const LanguageStringIdentifier description = product.StoreDescription();
    const std::string text = PQLanguage::GetText(description);
    if (product.Category() != ProductCategory::InGameProduct) return RevealPrize(product.Category(), text);

    const auto reveal = [&](ProductCategory category, std::string_view item) {
        RevealPrize(category, ToText(product.GetQuantityOfItem(item), ","));
    };
    using Items = Vendor::ProductItems;
    // These products share one category, so the store text decides which item is revealed. Gold,
    // premium ring and VIP packs show their quantity; others show the text itself.
    switch (description) {
        using enum LanguageStringIdentifier;
    case STORE_GOLD_BUNDLE_1:
    case STORE_GOLD_BUNDLE_2:
    case STORE_GOLD_BUNDLE_3:
    case STORE_GOLD_BUNDLE_4:
    case STORE_GOLD_BUNDLE_5:
    case STORE_GOLD_BUNDLE_6:
        return reveal(ProductCategory::GoldRing, Items::GoldRingsItemName);
    case STORE_KRR_BUNDLE_1:
    case STORE_KRR_BUNDLE_2:
    case STORE_KRR_BUNDLE_3:
    case STORE_KRR_BUNDLE_4:
    case STORE_KRR_BUNDLE_5:
    case STORE_KRR_BUNDLE_6:
        return reveal(ProductCategory::KorrinRing, Items::KorrinRingsItemName);
    case STORE_VIP_PACK:
        reveal(ProductCategory::VIP, Items::VIPModeItemName);
        StartRoutine(
            ShowVipDialog(RevealDialogDelay(), product.GetQuantityOfItem(Items::VIPModeItemName), wasVip));
        return;
    default:
        return RevealPrize(ProductCategory::InGameProduct, text);
    }
}

// --- Messages ---

void InboxBanner::ShowMessage() {
    if (!m_setup || m_isClaimed) return;
    const auto page = static_cast<MenuPageIdentifier>(m_myItem.MenuPage);
    // A page number without a name in the enum is ignored, and the item falls through to the
    // ranking dialog or the message box.
    if (page != MenuPageIdentifier::None && !EnumName(page).empty()) {
        MenuSystem::Instance()->MoveToPage(page);
    } else if (m_myItem.MessageType == MessageItem::EventRank) {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::league_ranking, {},
                                           [item = m_myItem](GuiPage& loaded) {
                                               if (auto* dialog = loaded.Get<LeagueRankingDialog>())
                                                   dialog->Setup(item);
                                           });
    } else {
        OpenMessageBox();
    }
    // The result is ignored: the content stays open even if the claim fails.
    Claim();
}

void InboxBanner::ShowText() {
    // An unclaimed message is claimed by reading it. A prize, or a message already claimed, only
    // shows its text.
    if (IsMessage() && !m_isClaimed) return ShowMessage();
    OpenMessageBox();
}

bool InboxBanner::IsTextCut() const {
    // A text exactly as high as its rectangle still fits.
    return m_description && m_description->Height() > m_description->Get<Rectangle>()->Size().y;
}

void InboxBanner::OpenMessageBox() const {
    DialogSystem::Instance()->ShowPage(
        DialogPageIdentifier::inbox_message, {},
        [title = m_titleString, body = m_descriptionString](GuiPage& loaded) {
            // The box may still be inactive at this moment, so inactive objects are searched too.
            if (auto* box = loaded.Owner().GetInSubtree<InboxMessageBox>(Object::Include::Inactive)) {
                box->MessageTitle = title;
                box->MessageBody = body;
            }
        });
}

} // namespace Zephrun
