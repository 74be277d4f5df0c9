#include "ui/dialogs/ServerAnswerWait.h"

#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void ServerAnswerWait::Begin() {
    m_isWaiting = true;
    m_waitingTime = 0;
    m_result.reset();
}

bool ServerAnswerWait::Update(LanguageStringIdentifier successTitle, LanguageStringIdentifier refusalTitle,
                              ResultText resultText) {
    if (!m_isWaiting) return false;
    m_waitingTime += Time::Delta();
    const bool isTimeUp = m_waitingTime > Timeout;
    if (!isTimeUp && !m_result) return false;
    m_isWaiting = false;
    DialogSystem::Instance()->CloseCurrentPage();
    if (m_result.value_or(0) > 0) {
        DialogGeneralInformationHelper::ShowMessage(refusalTitle, resultText(*m_result), true);
    } else {
        using enum LanguageStringIdentifier;
        const LanguageStringIdentifier noAnswer =
            ServerDispatch::IsServerBusy() ? SERVER_BUSY_BODY : IAP_ERROR_NO_INTERNET_INFO;
        DialogGeneralInformationHelper::ShowMessage(successTitle, isTimeUp ? noAnswer : ACTION_DONE, false);
    }
    return true;
}

} // namespace Zephrun
