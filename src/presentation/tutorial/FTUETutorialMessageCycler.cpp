#include "presentation/tutorial/FTUETutorialMessageCycler.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE(FTUETutorialMessageCycler, Component, m_mesageElements, Event_StartRunning,
         Event_RewindTutorialMessage)

namespace {

struct LastActiveCycler {
    Ref<FTUETutorialMessageCycler> Cycler;
};

Ref<FTUETutorialMessageCycler>& LastActive() { return Engine::State<LastActiveCycler>().Cycler; }

} // namespace

void FTUETutorialMessageCycler::OnCreate() {
    Component::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::RewindTutorialMessage, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
}

void FTUETutorialMessageCycler::OnDisable() {
    Component::OnDisable();
    if (m_mesageElements.empty()) return;
    ShowMessage(m_index + 1);
    LastActive() = this;
}

void FTUETutorialMessageCycler::OnDestroy() {
    Component::OnDestroy();
    PQEventDispatch::UnregisterAllInterests(this);
}

// The player may have quit the tutorial between two messages.
void FTUETutorialMessageCycler::Event_StartRunning() {
    if (!m_mesageElements.empty()) ShowMessage(0);
    if (LastActive() == this) LastActive() = nullptr;
}

void FTUETutorialMessageCycler::Event_RewindTutorialMessage() {
    if (LastActive() != this || m_mesageElements.empty()) return;
    ShowMessage(m_index - 1);
    LastActive() = nullptr;
}

void FTUETutorialMessageCycler::ShowMessage(std::ptrdiff_t index) {
    m_mesageElements[m_index]->SetActive(false);
    m_index = (index + std::ssize(m_mesageElements)) % std::ssize(m_mesageElements);
    m_mesageElements[m_index]->SetActive(true);
}

} // namespace Zephrun
