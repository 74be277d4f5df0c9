#include "presentation/tutorial/FTUEHint.h"

#include "platform/objects/Object.h"
#include "ui/pages/DialogPage.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(FTUEHint, Component, m_PhasesActiveOn, m_isWayBack, m_content)

namespace {

struct EnabledHints {
    std::vector<const FTUEHint*> List;
};

} // namespace

FTUEHint::Phase FTUEHint::CurrentPhase() {
    constexpr int32_t menuPhases = 0x3FF;
    const int32_t active = FTUEManager::ActivePhases() & menuPhases;
    return static_cast<Phase>(active & -active); // the lowest bit
}

void FTUEHint::OnEnable() {
    Component::OnEnable();
    Engine::State<EnabledHints>().List.push_back(this);
    Refresh();
}

void FTUEHint::OnDisable() {
    std::erase(Engine::State<EnabledHints>().List, this);
    Component::OnDisable();
}

// The phases also change with the connection and with a downloaded profile, which raise no event of the
// tutorial.
void FTUEHint::OnFrame() { Refresh(); }

void FTUEHint::Refresh() {
    if (m_content && m_PhasesActiveOn != Phase{}) m_content->SetActive(ShouldShow());
}

bool FTUEHint::ShouldShow() const {
    if (!HasFlag(m_PhasesActiveOn, CurrentPhase()) || (m_isWayBack && !IsOnOtherPage())) return false;
    // A dialog covers the hints of the page below it.
    return DialogSystem::Instance()->Empty() || Owner().GetInAncestors<DialogPage>();
}

bool FTUEHint::IsOnOtherPage() const {
    const MenuPage* page = MenuSystem::Instance()->CurrentPage();
    if (!page || !page->IsShowing() || page->Id() == MenuPageIdentifier::landing ||
        page->Id() == MenuPageIdentifier::splash)
        return false;
    return std::ranges::none_of(Engine::State<EnabledHints>().List, [&](const FTUEHint* hint) {
        return hint->IsShown() && hint->Owner().IsInSubtreeOf(page->Owner());
    });
}

} // namespace Zephrun
