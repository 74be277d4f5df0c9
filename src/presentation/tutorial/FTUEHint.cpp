/*
 * Shows or hides the content of a tutorial hint late in every frame. A hint must be due in the
 * current phases, lie on the topmost page and have a button that can be pressed, if it has one.
 * Enabled hints share a list, through which those marked as hands agree on a single one to show.
 */
#include "presentation/tutorial/FTUEHint.h"

#include "platform/interface/Pressable.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "ui/pages/OverlayPage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/scrolling/UIScrollRectFocus.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(FTUEHint, Component, m_PhasesActiveOn, m_content, m_isHand, m_priority, m_isAnswer)

namespace {

// Also counts visible buttons that cannot be pressed at the moment.
int CountButtons(const Object& object) {
    // An inactive object hides its children too, so the whole branch counts as 0.
    if (!object.IsActive()) return 0;
    int count = object.Get<Pressable>() ? 1 : 0;
    for (const auto& child : object.Children()) count += CountButtons(*child);
    return count;
}

} // namespace

void FTUEHint::OnEnable() {
    Component::OnEnable();
    m_button = Owner().GetInAncestors<Pressable>();
    m_page = Owner().GetInAncestors<GuiPage>();
    All().List.push_back(this);
}

void FTUEHint::OnDisable() {
    Component::OnDisable();
    std::erase(All().List, this);
    // OnLate no longer runs for a disabled hint, so the content has to be hidden here.
    if (m_content) m_content->SetActive(false);
}

void FTUEHint::OnLate() {
    const auto isBetter = [this](const FTUEHint* other) {
        return other != this && other->m_isHand && other->ComesBefore(*this) && other->CanBeShown();
    };
    // A hand gives way to an earlier hand only if that one can be shown itself. Other hints
    // neither give way nor displace a hand.
    const bool isShown = CanBeShown() && !(m_isHand && std::ranges::any_of(All().List, isBetter));
    // Going on only when the state changes makes the page scroll once, when the hint appears, and
    // leaves the player free to scroll afterwards.
    if (!m_content || m_content->IsActive() == isShown) return;
    m_content->SetActive(isShown);
    if (isShown) ScrollIntoView();
}

bool FTUEHint::CanBeShown() const {
    // An answer is shown only while its page has a single visible button.
    return IsDue() && IsOnTopmostPage() && (!m_button || m_button->CanBePressed()) &&
           (!m_isAnswer || CountButtons(m_page->Owner()) == 1);
}

bool FTUEHint::IsDue() const {
    const auto phases = static_cast<int32_t>(m_PhasesActiveOn);
    const int32_t active = FTUEManager::ActivePhases();
    const int32_t inMenus = active & FTUEManager::MenuPhases;
    // Keeps the lowest set bit: binary 1100 becomes 0100. Of several active menu phases only this
    // one counts, while active phases outside the menus all count. No menu phase gives 0.
    const int32_t earliest = inMenus & -inMenus;
    return phases == 0 || (phases & ((active & ~FTUEManager::MenuPhases) | earliest)) != 0;
}

bool FTUEHint::IsOnTopmostPage() const {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    const MenuSystem& menus = *MenuSystem::Instance();
    // An open dialog covers everything else, so only hints on its current page qualify.
    if (!dialogs.Empty()) return dialogs.IsOpen() && m_page == dialogs.CurrentPage();
    // The menu bar is an overlay, and belongs to whatever page is open. So are the pages of a run.
    const bool isOverlay = dynamic_cast<const OverlayPage*>(m_page.Get());
    if (!menus.IsOpen()) return isOverlay && m_priority >= 0;
    // A negative priority keeps a hint off the landing page and, by the line before, out of sight
    // while no menu is open.
    if (m_priority < 0 && menus.CurrentPageID() == MenuPageIdentifier::landing) return false;
    return isOverlay || m_page == menus.CurrentPage();
}

void FTUEHint::ScrollIntoView() const {
    auto* focus = Owner().GetInAncestors<UIScrollRectFocus>();
    if (!focus) return;
    const Object& content = focus->Get<ScrollView>()->content->Owner();
    // Climbs to the direct child of the scrolled content, since the hint may be nested deeper
    // inside that item.
    for (Object* item = &Owner(); item; item = item->Parent()) {
        if (item->Parent() == &content) return focus->SetSelectedItem(item, false);
    }
}

bool FTUEHint::ComesBefore(const FTUEHint& other) const {
    const auto rank = [](const FTUEHint& hint) {
        const glm::vec4 position = hint.Owner().ToWorld()[3];
        // Higher priority comes first, then greater y, then smaller x. The address settles a tie;
        // without it, two equal hands would both be shown.
        return std::tuple(-hint.m_priority, -position.y, position.x, &hint);
    };
    return rank(*this) < rank(other);
}

} // namespace Zephrun
