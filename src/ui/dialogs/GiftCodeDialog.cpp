/*
 * Sends a typed gift code to the publisher and grants what comes back. GiftCode locks the button
 * and sends the request, OnAnswer unlocks it and sorts the answer, and TakeRewards grants the
 * rewards and opens the reward page. Messages go through SetPopDesc, which clears them after a
 * short time.
 */
#include "ui/dialogs/GiftCodeDialog.h"

#include "core/log/PQOutput.h"
#include "platform/interface/InputField.h"
#include "platform/interface/Text.h"
#include "platform/json/RecordJson.h"
#include "publisher/gifts/GiftCodeRewards.h"
#include "publisher/gifts/ZNHttpRequestUtil.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(GiftCodeDialog, DialogPage, GiftCode, IsCanClick, IsWaiting, m_inputField, m_popDesc, invalidError)

namespace {

constexpr float errorDuration = 2; // seconds

} // namespace

void GiftCodeDialog::GiftCode() {
    if (!m_isCanClick) return PQOutput::LogError("请等待...");
    const std::string code = m_inputField ? m_inputField->value() : "";
    if (code.empty()) {
        PQOutput::LogError("请输入兑换码");
        return SetPopDesc("请输入兑换码");
    }
    m_isCanClick = false;
    SetPopDesc(""); // an error about the previous code
    // The callback holds a Ref instead of a plain pointer, because it has to notice when the
    // dialog is gone.
    ZNHttpRequestUtil::Instance().RequestGiftCodeVerifyNew(
        code, [dialog = Ref<GiftCodeDialog>(this)](bool isSuccess, const std::string& answer) {
            OnAnswer(dialog, isSuccess, answer);
        });
}

void GiftCodeDialog::OnAnswer(const Ref<GiftCodeDialog>& dialog, bool isSuccess, const std::string& answer) {
    // Unlocks before the answer is examined, so that every outcome allows another try.
    if (dialog) dialog->m_isCanClick = true;
    if (isSuccess) return TakeRewards(dialog.Get(), answer);
    GiftCodeActivityCallbackClass refusal;
    // An answer that can be read is a refusal by the server; anything else is shown as a
    // connection problem.
    const bool isRefused = ReadJson(answer, refusal);
    PQOutput::LogError("兑换失败:" + (isRefused ? refusal.message : "no answer"));
    if (!dialog) return;
    dialog->SetPopDesc(isRefused ? dialog->invalidError
                                 : PQLanguage::GetText(LanguageStringIdentifier::IAP_ERROR_NO_INTERNET_INFO));
}

void GiftCodeDialog::TakeRewards(GiftCodeDialog* dialog, const std::string& answer) {
    auto rewards = ZNHttpRequestUtil::GetGiftCodeActivityReward(answer, "data");
    if (!rewards || !GiftCodeRewards::Grant(*rewards, JsonTree::Parse(answer)->Text("receipt"))) {
        PQOutput::LogError(rewards ? "The player already has the rewards of this gift code"
                                   : "The answer to the gift code has no list of rewards");
        if (dialog) dialog->SetPopDesc(dialog->invalidError);
        return;
    }
    // Read before Close(), because the test below needs to know whether the dialog was open when
    // the answer came.
    const bool isOpen = dialog && dialog->IsShowing();
    if (isOpen) {
        dialog->m_inputField->SetValue("");
        dialog->Close();
    }
    // The rewards are already granted here, so skipping the page loses only the announcement.
    if (isOpen || ServerDispatch::CanShowDialog())
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::zn_gift_reward,
                                           Value::Of(GiftCodeActivityCallbackClassList{*std::move(rewards)}));
}

void GiftCodeDialog::SetPopDesc(const std::string& text) {
    if (!m_popDesc) return;
    // An older timer would clear the new text too early: with a first message at 0 s and a second
    // at 1.5 s, the second would vanish after half a second.
    m_popRoutine.Stop();
    m_popDesc->text = text;
    m_popRoutine = StartRoutine(ClearPopDesc());
}

Routine GiftCodeDialog::ClearPopDesc() {
    // Unscaled time keeps the message from staying longer when game time is slowed or paused.
    for (float time = 0; time < errorDuration; time += Time::UnscaledDelta()) co_await NextFrame();
    if (m_popDesc) m_popDesc->text.clear();
}

} // namespace Zephrun
