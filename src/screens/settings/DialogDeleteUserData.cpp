/*
 * Takes one button through two stages, with IsConfirm and m_isDeleting recording how far the
 * player has come. The first press of ClearData() replaces the terms by the filled-in warning, and
 * the second starts DeleteAndQuit(). Both texts reach the screen through SetDlgContextDesc(),
 * which converts their tabs. The server's account goes first because only that step reports a
 * failure, and until then nothing on the device has been deleted.
 */
#include "screens/settings/DialogDeleteUserData.h"

#include "analytics/EventLog.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/Text.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/dialogs/ReadingTime.h"
#include "ui/pages/GuiPage.h"

namespace Zephrun {

DESCRIBE(DialogDeleteUserData, Component, ClearData, TitleDesc, RelieveItemText, First_title_desc,
         First_context_desc, Affirm_title_desc, Affirm_context_desc)

namespace {

constexpr const char* deletionTerms =
    "\t\t为保障您的合法权益，在您注销游戏账号前，请您核实以下情形以免造成损失：\n"
    "\t\t1.账号处于安全状态\n"
    "\t\t账号处于正常使用状态，无被盗风险\n"
    "\t\t2.账号财产已结清\n"
    "\t\t没有资产、欠款、未结清的资金和虚拟权益\n"
    "\t\t3.账号无任何纠纷，包括投诉举报\n"
    "\t\t注销存在纠纷的账号将导致纠纷无法解决\n"
    "\t\t4.确保手机处于联网状态\n"
    "\t\t手机处于联网状态才能删除游戏账号信息";

// ClearData() fills {0} and {1} before the text is shown, so the placeholders never reach
// TransformString().
constexpr const char* deletionWarning =
    "\t\t游戏账号注销后，将删除该账号所有数据。"
    "为防止误操作，请再次确认是否注销游戏账号并确认注销后的影响。"
    "在此善意提醒，游戏账号注销为不可恢复的操作，"
    "建议再次确认与游戏账号相关的所有服务均已进行妥善处理。\n"
    "\t\t●您知悉，游戏账号注销成功后，您将放弃以下资产或权益：\n"
    "\t\t1.游戏角色信息将被清空，无法恢复\n"
    "\t\t2.放弃游戏内所有道具及虚拟财产\n"
    "\t\t3.放弃游戏内尚未使用的活动优惠券和礼品卡等权益\n"
    "\t\t4.游戏中历史订单产生的返现、积分等权益视为自动放弃\n"
    "\t\t5.放弃游戏中已经产生但未消耗完毕的其他收益或未来预期的收益或权益等\n"
    "\t\t6.其他可能存在的权益\n"
    "\t\t●您知悉，游戏账号的注销不影响该游戏账号注销前您使用本产品或服务应当承担的相关责任，"
    "您仍需要对游戏账号注销前使用本产品或服务的行为承担相应的责任，"
    "包括但不限于可能产生的违约责任、损害赔偿责任及侵权责任等\n"
    "\t\t●如您对游戏账号注销有任何疑问或意见、建议，可通过邮件（{0}）或客服电话（{1}）联系我们。"
    "我们将在15个工作日内予以反馈。\n"
    "\t\t●在您确认注销游戏账号后，我们将立即删除您的游戏账号信息且无法恢复。"
    "我们将会关闭游戏以清除本地相关信息。";

constexpr const char* failureTitle = "账号没有注销成功";
constexpr const char* failureText = "\t\t您的进度都还在。请清理存储空间，然后再试一次。";

} // namespace

DialogDeleteUserData::DialogDeleteUserData()
    : First_title_desc("注销游戏账号"),
      First_context_desc(deletionTerms),
      Affirm_title_desc("游戏账号注销重要提醒"),
      Affirm_context_desc(deletionWarning) {}

void DialogDeleteUserData::OnStart() { SetDlgContextDesc(First_title_desc, First_context_desc); }

void DialogDeleteUserData::SetDlgContextDesc(const std::string& title, std::string_view context) {
    if (TitleDesc) TitleDesc->text = title;
    if (RelieveItemText) RelieveItemText->text = TransformString(context);
}

// Works byte by byte, which suits the Chinese texts: in UTF-8 no byte of a multibyte character
// equals a tab or a backslash. Real line breaks, as in the constants above, are copied unchanged.
std::string DialogDeleteUserData::TransformString(std::string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\t') {
            result += "\u00A0\u00A0\u00A0";
        } else if (text.substr(i).starts_with("\\n")) {
            result += '\n';
            // The marker is two characters long, a backslash and an n. This skips the second, so
            // "a\\nb" gives an a, a line break and a b.
            ++i;
        } else {
            result += text[i];
        }
    }
    return result;
}

void DialogDeleteUserData::ClearData() {
    // The exchange returns the old value, so this branch runs on the first press only. IsConfirm
    // stays true after a failed deletion, and the next press then tries again without repeating
    // the warning.
    if (!std::exchange(IsConfirm, true)) {
        std::string warning = Format(Affirm_context_desc, SettingsFile::Get("support.privacyMail"),
                                     SettingsFile::Get("support.telephone"));
        // The note goes in front of the warning, which by itself promises that all data of the
        // account will be deleted.
        if (ServerDispatch::KeepsDeletedAccounts())
            warning.insert(
                0,
                "\t\t" + PQLanguage::GetText(LanguageStringIdentifier::SETTINGS_SERVER_KEEPS_ACCOUNT) + "\n");
        if (auto* readingTime = Get<ReadingTime>()) readingTime->Begin();
        return SetDlgContextDesc(Affirm_title_desc, warning);
    }
    // A further press while the routine runs must not start a second deletion.
    if (std::exchange(m_isDeleting, true)) return;
    // Closing the dialog now would stop the routine, and the game would go on without its profile.
    if (auto* page = Get<GuiPage>()) page->SetInteractable(false);
    StartRoutine(DeleteAndQuit());
}

Routine DialogDeleteUserData::DeleteAndQuit() {
    // All copies go in one frame. If the game were killed between them, the next start would find what is
    // left.
    if (!ServerDispatch::DeleteAccount()) {
        SetDlgContextDesc(failureTitle, failureText);
        // Undoes the lock that ClearData() set, as the game goes on with its profile intact and
        // the player has to be able to close the dialog.
        if (auto* page = Get<GuiPage>()) page->SetInteractable(true);
        m_isDeleting = false; // the player can try again
        co_return;
    }
    EventLog::DeleteForGood();
    // A server that keeps the account has to get the new profile at the next login.
    if (!ServerDispatch::KeepsDeletedAccounts()) PQPropertyStore::DeleteForGood();
    RoutineHandle deletion = PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    // The steps below wait until the profile has been cleared, and quitting comes last so that it
    // cannot cut the clearing short.
    co_await deletion;
    PQPropertyStore::DeleteDamagedCopies();
    MarovoSDKPay::Instance().ClearData();
    co_await Seconds(0.5f);
    Engine::Get().Quit();
}

} // namespace Zephrun
