#include "debug/menu/triggers/DebugEmailLogs.h"

#include "core/save/PQPropertyStore.h"
#include "platform/crypto/Base64.h"
#include "platform/device/Device.h"
#include "platform/text/Format.h"
#include "platform/text/PercentEncoding.h"
#include "publisher/plugin/Utils.h"
#include "server/ServerDispatch.h"
#include "server/calls/WQNet.h"

namespace Zephrun {

DESCRIBE(DebugEmailLogs, DebugButton, m_emailAddress)

namespace {

// The system passes the link to the mail program as an argument, which Linux limits to 128 KB. Escaping makes
// a log up to three times as long, and Base64 a save by a little more than a third.
constexpr std::size_t MaxSaveBytes = 24 * 1024;
constexpr std::size_t MaxLogBytes = 24 * 1024;

} // namespace

std::string DebugEmailLogs::MyEscapeURL(std::string_view text) { return PercentEncode(text); }

std::string_view DebugEmailLogs::End(std::string_view text, std::size_t count) {
    if (text.size() <= count) return text;
    text.remove_prefix(text.size() - count);
    const auto isInsideCharacter = [](char byte) { return (byte & 0xC0) == 0x80; };
    while (!text.empty() && isInsideCharacter(text.front())) text.remove_prefix(1);
    return text;
}

void DebugEmailLogs::Click() {
    const std::string ids = Format("Player ID: {0}\nDevice ID: {1}\n\n", ServerDispatch::SafeLocalPlayerID(),
                                   Utils::Masked(Utils::GetDeviceId()));
    // The save is enciphered, and a mail can only carry text.
    const std::string save = PQPropertyStore::GetSaveFileAsWholeString().value_or("");
    const std::string saveText = "SAVE FILE: \n" + ToBase64(std::string_view(save).substr(0, MaxSaveBytes));
    const std::string log = WQNet::GetLogFileAsWholeString();
    const std::string logText = "\nWQNet LOG: \n" + std::string(End(log, MaxLogBytes));
    Device::OpenLink(Format("mailto:{0}?subject={1}&body={2}{3}{4}", m_emailAddress,
                            MyEscapeURL("VelkoKavum IDs and Logs"), MyEscapeURL(ids), MyEscapeURL(saveText),
                            MyEscapeURL(logText)));
}

} // namespace Zephrun
