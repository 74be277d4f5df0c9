#pragma once

#include "ui/pages/DialogPage.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Lists the rewards of a redeemed gift code. Its data is a GiftCodeActivityCallbackClassList. The dialog only
// shows the rewards; its caller grants them.
class GiftRewardDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    // Appends one line.
    void AddContent(std::string_view itemStr, std::string_view num);

private:
    Ref<Text> contentTxt;
};

} // namespace Zephrun
