#include "screens/levelup/TeamXpPage.h"

#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(TeamXpPage, MenuPage, ExperienceLevelReached, SkipDelay, m_closePageDelay)

namespace {

constexpr uint32_t AllSlots = 0b111;
constexpr uint32_t ClosingBit = 1 << 15; // lets the close start only once

void OpenMissionPrizes() { MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::mission_prize, true); }

} // namespace

void TeamXpPage::OnCreate() {
    MenuPage::OnCreate();
    m_iReadyToClose = 0;
}

void TeamXpPage::Show(const Value& parameters) {
    m_iReadyToClose = 0;
    MenuPage::Show(parameters);
}

void TeamXpPage::ExperienceLevelReached(int32_t slot) {
    m_iReadyToClose |= 1u << (slot & 31);
    if (m_iReadyToClose != AllSlots) return;
    m_iReadyToClose |= ClosingBit;
    m_closing = StartRoutine(ClosePageAfterDelay());
}

Routine TeamXpPage::ClosePageAfterDelay() {
    co_await Seconds(m_closePageDelay);
    OpenMissionPrizes();
}

void TeamXpPage::SkipDelay() {
    // Only this routine: the others belong to the page's transition.
    m_closing.Stop();
    OpenMissionPrizes();
}

} // namespace Zephrun
