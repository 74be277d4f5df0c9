/*
 * Receives what the SDK sends and reports the game's errors to it. Messages arrive at the methods
 * named in DESCRIBE, and most go through Notify to a listener stored in ZNSDK. Log lines arrive
 * through a console listener that lives as long as the component, and HandleMessage filters,
 * formats and shortens them before posting. A request for a screenshot runs as a routine that
 * checks the path, captures the screen, saves the file and then tells the SDK.
 */
#include "publisher/bridge/ZNSDKBehaviour.h"

#include "platform/drawing/pictures/Pixels.h"
#include "platform/files/Files.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "platform/window/Screen.h"

#include <filesystem>

namespace Zephrun {

// The SDK addresses these methods by name, so the names must stay equal to those of its messages,
// odd spellings included.
DESCRIBE(ZNSDKBehaviour, Component, onLoginSuccess, loginSuccess, loginError, logoutSuccess, isExitWindow,
         cancelAccountDataCallback, load_ad_config_success, load_ad_config_fail, adStatus, paySuccess,
         onPayVerifySuccess, payFail, onPayVerifyFail, payCancel, paying, order_id, getCapture,
         onLogoutSuccess, onLogoutFailed, getSubscriptionList, shareSuccess, shareCancel, shareError,
         loaderSuccess, loaderFail, getFriendsList, gravityMsg, gyroscopeMsg, locationMsg, photoAlbumSuccess,
         photoAlbumError, pushMsg, pushToken, pushErrorMsg, is_first_run, getHotUpdateConfigCallback,
         verifyResultCallback, startVerifyActivityCallback, startVerifyActivityFailed, verifyIDCardCallback,
         verifyIDCardFailed, remainingTimeCallback, realNameResultCallback, getABTestVersionCallBack,
         VESSA_SHARE_CALLBACK, permissionRequestResult)

namespace {

constexpr std::size_t maxPostSize = 10240; // bytes

// Truncates the text to `maxPostSize` bytes. A character that is cut in half becomes U+FFFD.
std::string ReturenString(std::string text) {
    // Past this line the text is longer than the limit, so reading `text[end]` below stays in
    // range.
    if (text.size() <= maxPostSize) return text;
    std::size_t end = maxPostSize;
    while (end > 0 && (text[end] & 0xC0) == 0x80) --end;
    // The loop has moved `end` back to the first byte of the cut character. If a three-byte
    // character starts at 10239, byte 10240 is a continuation byte, so `end` becomes 10239 and the
    // whole character goes. If `end` has not moved, the cut lies between two characters and needs
    // no mark.
    text.resize(end);
    if (end < maxPostSize) AppendCodePoint(text, 0xFFFD);
    return text;
}

// {0} is the message and {1} the stack trace. An empty format means that lines of this kind are
// not posted.
std::string_view FormatFor(Console::Kind logType) {
    switch (logType) {
    case Console::Kind::Error:
        return "Error: {0}\nstack trace: {1}";
    case Console::Kind::Assertion:
        return "Assert: {0}\nstack trace: {1}";
    case Console::Kind::Exception:
        return "nException: {0}\nstack trace: {1}";
    default:
        return {};
    }
}

// Returns where the SDK wants a screenshot, or nothing if that is no PNG file in the storage that the device
// shares with other applications.
std::optional<std::string> PathOfCapture(std::string_view filePath) {
    const std::string dataFolder = Files::DataFolder();
    const std::size_t android = dataFolder.find("/Android");
    if (android == std::string::npos) return {};
    // Resolve links too, because they could lead out of the folder.
    const std::string root = std::filesystem::weakly_canonical(dataFolder.substr(0, android)).string() + "/";
    // A data folder "/storage/emulated/0/Android/data/x" gives the root "/storage/emulated/0/".
    // "a/../b.png" then becomes "b.png" in that folder, while "../b.png" ends up outside and is
    // refused. The slash at the end of the root keeps a folder such as "/storage/emulated/01" from
    // matching.
    const std::string path = std::filesystem::weakly_canonical(root + std::string(filePath)).string();
    return path.starts_with(root) && ToLower(path).ends_with(".png") ? std::optional(path) : std::nullopt;
}

} // namespace

void ZNSDKBehaviour::OnCreate() {
    Ref<ZNSDKBehaviour>& instance = Engine::State<Ref<ZNSDKBehaviour>>();
    // The first component stays the instance, even if another one is created later.
    if (!instance) instance = this;
    m_listener =
        Console::AddListener([this](std::string_view text, std::string_view stack, Console::Kind kind) {
            HandleMessage(std::string(text), std::string(stack), kind);
        });
}

// The console's listener holds `this`, so it must be removed before the component is gone.
void ZNSDKBehaviour::OnDestroy() { Console::RemoveListener(m_listener); }

void ZNSDKBehaviour::HandleMessage(const std::string& logString, const std::string& logStackTrace,
                                   Console::Kind logType) {
    const ZNSDK& sdk = ZNSDK::Instance();
    if (!sdk.bIsCollcetLog || (logString.empty() && logStackTrace.empty())) return;
    // Compares only with the line directly before. Of the errors A, A, B, A, the second is skipped
    // and the last is posted again.
    if (logString == lastLogString && logStackTrace == lastLogStackTrace && logType == lastLogType) return;
    // Remembered before the kind is checked, so an ordinary log line between two equal errors
    // makes the second one count as new.
    lastLogString = logString;
    lastLogStackTrace = logStackTrace;
    lastLogType = logType;
    const std::string_view format = FormatFor(logType);
    if (!format.empty()) sdk.postErrorLog(ReturenString(Format(format, logString, logStackTrace)));
}

// Takes the path by value, because the routine goes on after the message and its text are gone.
Routine ZNSDKBehaviour::CaptureScreenshot2(std::string filePath) {
    co_await EndOfFrame();
    const std::optional<std::string> path = PathOfCapture(filePath);
    // The screen is captured only for an accepted path. Without a path or a picture the routine
    // ends and the SDK gets no answer.
    const std::optional<Pixels> picture = path ? Screen::Capture() : std::nullopt;
    if (!picture) co_return;
    picture->SavePng(*path);
    ZNSDK::Instance().screenshot(*path);
}

void ZNSDKBehaviour::Notify(ZNSDK::Listener ZNSDK::*listener, Message message) {
    // Call a copy, because the listener may replace itself.
    if (const ZNSDK::Listener current = ZNSDK::Instance().*listener) current(message);
}

} // namespace Zephrun
