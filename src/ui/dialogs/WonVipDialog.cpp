/*
 * Builds the announcement by putting VipHours into a localised pattern; VipExtension picks the
 * pattern, so a player who was a member already gets a text of their own.
 */
#include "ui/dialogs/WonVipDialog.h"

#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(WonVipDialog, Component, VipDescription, m_showRewardText, VipHours, VipExtension)

std::string WonVipDialog::VipDescription() const {
    using TextId = LanguageStringIdentifier;
    return Format(PQLanguage::GetText(VipExtension ? TextId::INBOX_VIP_EXTRA_DESCRIPTION
                                                   : TextId::INBOX_VIP_DESCRIPTION),
                  VipHours);
}

} // namespace Zephrun
