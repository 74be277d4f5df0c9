#include "publisher/session/MarovoSDKInit.h"

#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNUtil.h"

namespace Zephrun {

DESCRIBE(MarovoSDKInit, MarovoMoveBehaviourSingleton<MarovoSDKInit>)

void MarovoSDKInit::InitListener(Action loginSuccess, Action loginoutSuccess, Action loginError) {
    OnLoginSuccess = std::move(loginSuccess);
    OnLoginoutSuccess = std::move(loginoutSuccess);
    OnLoginError = std::move(loginError);
    // The save file is named after the logged-in account.
    PQPropertyStore::SetAccountSource([] {
        const MarovoSDKInit& login = MarovoSDKInit::Instance();
        return login.Sucess() ? login.Open_id : std::string();
    });
    ZNSDK& sdk = ZNSDK::Instance();
    sdk.Init();
    const Ref<MarovoSDKInit> self = this;
    sdk.SetListener([self](const std::string& message) { self->LoginSuccess(message); },
                    [self](const std::string& message) { self->LoginoutSuccess(message); },
                    [self](const std::string& message) { self->LoginError(message); });
}

void MarovoSDKInit::ShowLogin() { ZNSDK::Instance().showLogin(); }

// A reply that is not valid JSON still counts as a login, and keeps the previous identity.
void MarovoSDKInit::LoginSuccess(const std::string& message) {
    if (const std::optional<JsonTree> answer = ZNUtil::JSONParse(message)) {
        Open_id = answer->Text("open_id");
        User_id = answer->Text("user_id");
        Console::HideAccount(Open_id);
        Console::HideAccount(Files::EscapeName(Open_id)); // as in the save's path
    }
    ZNLoginType = ZNLoginTypeEnum::Sucess;
    OnLoginSuccess();
}

void MarovoSDKInit::LoginoutSuccess(const std::string&) {
    ZNLoginType = ZNLoginTypeEnum::Exit;
    OnLoginoutSuccess();
}

void MarovoSDKInit::LoginError(const std::string&) {
    ZNLoginType = ZNLoginTypeEnum::Fail;
    OnLoginError();
}

} // namespace Zephrun
