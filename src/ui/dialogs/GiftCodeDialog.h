#pragma once

#include "ui/pages/DialogPage.h"

namespace platform {
class InputField;
class Text;
} // namespace platform

namespace Zephrun {

// Redeems a gift code of the publisher.
class GiftCodeDialog : public DialogPage {
    REFLECTED
public:
    // Called by the button. Only one request is sent at a time.
    void GiftCode();
    // False while a request is under way.
    bool IsCanClick() const { return m_isCanClick; }
    bool IsWaiting() const { return !m_isCanClick; }

private:
    // The answer may come after the dialog was closed. The player still receives the rewards then.
    static void OnAnswer(const Ref<GiftCodeDialog>& dialog, bool isSuccess, const std::string& answer);
    static void TakeRewards(GiftCodeDialog* dialog, const std::string& answer);
    void SetPopDesc(const std::string& text);
    Routine ClearPopDesc();

    Ref<InputField> m_inputField;
    Ref<Text> m_popDesc;
    std::string invalidError = "兑换码无效";
    bool m_isCanClick = true;
    RoutineHandle m_popRoutine;
};

} // namespace Zephrun
