/*
 * Builds the text of the dialog from a list of rewards, one line for each valid item.
 */
#include "screens/gifts/GiftRewardDialog.h"

#include "platform/interface/Text.h"
#include "platform/text/Parse.h"
#include "publisher/gifts/GiftCodeRecords.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(GiftRewardDialog, DialogPage, contentTxt)

void GiftRewardDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    if (!contentTxt) return;
    // Cleared before the data is checked, so that no earlier rewards remain if there is no list.
    contentTxt->text.clear();
    const auto* rewards = parameters.As<GiftCodeActivityCallbackClassList>();
    if (!rewards) return;
    for (const GiftCodeActivityRewardClass& reward : rewards->data) {
        // An id that is not a number counts as 0 and is skipped.
        if (ParseNumber<int32_t>(reward.item_id).value_or(0) > 0)
            AddContent(PQLanguage::GetTextByName(reward.name), reward.num);
    }
}

void GiftRewardDialog::AddContent(std::string_view itemStr, std::string_view num) {
    std::string& content = contentTxt->text;
    if (!content.empty()) content += "\n";
    // An amount of "1500" is shown as x1,500, and one that is not a number as x0.
    content += Format("{0}<color=#FFFFFF>x{1:,}</color>", itemStr, ParseNumber<int64_t>(num).value_or(0));
}

} // namespace Zephrun
