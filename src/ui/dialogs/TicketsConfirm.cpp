#include "ui/dialogs/TicketsConfirm.h"

#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(TicketsConfirm, MonoSingleton<TicketsConfirm>, ShowInfo, m_title, m_refilledText, m_maximumText)

namespace {

// Outlives the page.
struct TicketsMessage {
    bool s_refilled = false;
    std::string s_title;
};

TicketsMessage& CurrentMessage() { return Engine::State<TicketsMessage>(); }

} // namespace

void TicketsConfirm::SetRefilled(bool refilled) {
    using TextId = LanguageStringIdentifier;
    CurrentMessage() = {
        refilled, PQLanguage::GetText(refilled ? TextId::LABEL_TICKET_REFILLED : TextId::LABEL_TICKET_FULL)};
}

const std::string& TicketsConfirm::m_title() const { return CurrentMessage().s_title; }

void TicketsConfirm::ShowInfo() {
    m_refilledText.Set(CurrentMessage().s_refilled);
    m_maximumText.Set(!CurrentMessage().s_refilled);
}

} // namespace Zephrun
