#include "presentation/tutorial/TutorialPointer.h"

#include "platform/interface/Pressable.h"
#include "platform/objects/Object.h"
#include "ui/pages/OverlayPage.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(TutorialPointer, Component, m_hand, m_priority)

void TutorialPointer::OnEnable() {
    Component::OnEnable();
    m_button = Owner().GetInAncestors<Pressable>();
    m_page = Owner().GetInAncestors<GuiPage>();
    All().List.push_back(this);
}

void TutorialPointer::OnDisable() {
    Component::OnDisable();
    std::erase(All().List, this);
    if (m_hand) m_hand->SetActive(false);
}

void TutorialPointer::OnLate() {
    const bool isShown = CanBeShown() && std::ranges::none_of(All().List, [this](const auto* other) {
                             return other != this && other->ComesBefore(*this) && other->CanBeShown();
                         });
    if (m_hand) m_hand->SetActive(isShown);
}

bool TutorialPointer::CanBeShown() const {
    return IsOnTopmostPage() && (!m_button || m_button->CanBePressed());
}

bool TutorialPointer::IsOnTopmostPage() const {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    const MenuSystem& menus = *MenuSystem::Instance();
    if (!dialogs.Empty()) return dialogs.IsOpen() && m_page == dialogs.CurrentPage();
    if (!menus.IsOpen()) return false;
    if (m_priority < 0 && menus.CurrentPageID() == MenuPageIdentifier::landing) return false;
    // The menu bar is an overlay, and belongs to whatever page is open.
    return m_page == menus.CurrentPage() || dynamic_cast<const OverlayPage*>(m_page.Get());
}

bool TutorialPointer::ComesBefore(const TutorialPointer& other) const {
    const auto rank = [](const TutorialPointer& pointer) {
        const glm::vec4 position = pointer.Owner().ToWorld()[3];
        return std::tuple(-pointer.m_priority, -position.y, position.x, &pointer);
    };
    return rank(*this) < rank(other);
}

} // namespace Zephrun
