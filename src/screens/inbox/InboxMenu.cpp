/*
 * Keeps a panel of banners in step with the inbox. Refresh reloads the items, sets up the existing
 * banners again, copies the template for further items and removes the surplus. Show calls it, and
 * so does OnLate when the item count has grown or IsUpdated is set. A claim alone does not rebuild
 * the list: OnItemClaimed has AddNextItem append one banner for an item that has none, so the
 * claimed banner can stay.
 */
#include "screens/inbox/InboxMenu.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/inbox/InboxManager.h"
#include "screens/inbox/InboxBanner.h"
#include "screens/landing/MenuHud.h"
#include "server/ServerDispatch.h"
#include "shell/device/SupportedFeatures.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(InboxMenu, MenuPage, Refresh, TotalInboxMessages, InboxEmpty, UnreadInboxMessages, OnItemClaimed,
         ShowInboxIcon, HideInboxIcon, m_inboxBanner, m_inboxPanel, m_onFirstPrizeClaimed,
         Event_PlayerStateLoadComplete)

void InboxMenu::OnStart() {
    MenuPage::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}
void InboxMenu::OnDestroy() {
    // Comes before the base class, so that no event reaches a page that is being taken down.
    PQEventDispatch::UnregisterAllInterests(this);
    MenuPage::OnDestroy();
}

// A download has replaced the profile, and its inbox contains other items.
void InboxMenu::Event_PlayerStateLoadComplete(const PlayerState&) {
    if (InboxManager* inbox = InboxManager::Instance()) inbox->IsUpdated = true;
}

void InboxMenu::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    Refresh();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::InboxVisit, 1);
    // The connection is checked at each visit until the check fails once; after that, this page
    // does not repeat the notice.
    if (!m_shownNoInternetDialog) m_shownNoInternetDialog = !ServerDispatch::EnsureConnectionNotifyUser();
}

void InboxMenu::Hide() {
    MenuPage::Hide();
    PQEventDispatch::GenerateEvent(EventNames::OnPauseCounterReset);
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::banner);
}

void InboxMenu::OnLate() {
    MenuPage::OnLate();
    InboxManager* inbox = InboxManager::Instance();
    // While another page is current, IsUpdated stays set, and Show refreshes in any case.
    if (!inbox || MenuSystem::Instance()->CurrentPage() != this) return;
    const int32_t unread = InboxManager::NumItems();
    // The exchange stores the new count even if it fell. A drop from 5 to 4 therefore causes no
    // refresh by itself, but a later rise to 5 does.
    const bool hasNewItems = unread > std::exchange(m_unreadInboxMessages, unread);
    if (!hasNewItems && !inbox->IsUpdated) return;
    Refresh();
    PQEventDispatch::GenerateEvent(EventNames::OnPauseCounterReset); // no banner reveals a prize any more
}

void InboxMenu::Refresh() {
    InboxManager* inbox = InboxManager::Instance();
    if (!inbox) return;
    inbox->Refresh();
    // Cleared after the reload, so that OnLate does not refresh again for the same change.
    inbox->IsUpdated = false;
    m_totalInboxMessages = m_unreadInboxMessages = InboxManager::NumItems();
    if (!m_inboxPanel || !m_inboxBanner) return;

    m_inboxBanner->SetActive(true);
    // Collected beforehand, because the loop below adds and destroys children of the panel.
    std::vector<Object*> banners;
    for (const auto& child : m_inboxPanel->Children()) {
        if (child->Tag() == BannerTag) banners.push_back(child.get());
    }
    const bool hasDetailedUI =
        SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::DetailedUI);
    const auto count = static_cast<std::size_t>(std::min(m_totalInboxMessages, hasDetailedUI ? 20 : 10));
    // With 3 banners and 5 items, three are set up again and two are copied. With 5 banners and 2
    // items, the last three go.
    for (std::size_t index = 0; index < std::max(banners.size(), count); ++index) {
        // By the first copy, the template has been reset and shows no prizes.
        Object* banner = index < banners.size() ? banners[index] : &m_inboxBanner->Copy(m_inboxPanel.Get());
        if (index < count) {
            banner->GetInSubtree<InboxBanner>(Object::Include::Inactive)
                ->Setup(InboxManager::GetItem(static_cast<int32_t>(index)));
        } else if (banner == m_inboxBanner.Get()) {
            // The template is only hidden, because later copies are made from it.
            banner->SetActive(false);
        } else {
            Object::DestroyNow(banner);
        }
    }
}

// The first item that has no banner yet. The banner that is copied must show no prizes.
void InboxMenu::AddNextItem() {
    const std::vector<InboxBanner*> banners = m_inboxPanel->GetAllInSubtree<InboxBanner>();
    // A claimed banner may be showing its prizes, and a copy would take them over. If all are
    // claimed, nothing is added.
    const auto unclaimed = std::ranges::find(banners, false, &InboxBanner::IsClaimed);
    if (unclaimed == banners.end()) return;
    for (int32_t index = 0; index < InboxManager::NumItems(); ++index) {
        const InboxManager::InboxItem item = InboxManager::GetItem(index);
        // Claimed banners count as well, so their items do not appear twice.
        if (std::ranges::count(banners, item.MessageID, &InboxBanner::MessageID) > 0) continue;
        Object& banner = (*unclaimed)->Owner().Copy(m_inboxPanel.Get());
        // Ends after one item, so each claim adds at most one banner.
        return banner.Get<InboxBanner>()->Setup(item);
    }
}

void InboxMenu::OnItemClaimed() {
    AddNextItem();
    const PlayerState* profile = PlayerState::Instance();
    const bool hasPremiumRings =
        profile && std::ranges::any_of(profile->LocalInboxItems, [](const InboxManager::InboxItem& item) {
            const VendorProduct* product = Vendor::GetProduct(item.ProductId);
            return product && product->Category() == VendorProduct::ProductCategory::KorrinRing;
        });
    // Raised after each claim that leaves no premium rings in the local inbox, and also if there
    // is no profile.
    if (!hasPremiumRings) m_onFirstPrizeClaimed.Raise();
}

int32_t InboxMenu::UnreadInboxMessages() const {
    // Asks the manager directly, so the number does not depend on an earlier Refresh.
    return InboxManager::NotNull() ? InboxManager::NumItems() : 0;
}

void InboxMenu::ShowInboxIcon() {
    if (MenuHud* menuBar = MenuHud::Instance()) menuBar->EnableInbox();
}
void InboxMenu::HideInboxIcon() {
    if (MenuHud* menuBar = MenuHud::Instance()) menuBar->DisableInbox();
}

} // namespace Zephrun
