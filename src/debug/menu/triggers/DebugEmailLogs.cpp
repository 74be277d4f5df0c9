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

// The system passes the link to the mail program as an argument, which Linux limits to 128 KB.
constexpr std::size_t MaxBodyBytes = 120 * 1024;
constexpr std::size_t MaxSaveBytes = 80 * 1024; // in the link; a usual save takes 20 KB

// The save is enciphered, and a mail can only carry text: "base64 -d" restores the file.
std::string EscapedSave() {
    const std::optional<std::string> save = PQPropertyStore::GetSaveFileAsWholeString();
    if (!save) return DebugEmailLogs::MyEscapeURL("could not be read");
    std::string text = DebugEmailLogs::MyEscapeURL(ToBase64(*save));
    if (text.size() <= MaxSaveBytes) return text;
    // The game cannot load a part of a save.
    return DebugEmailLogs::MyEscapeURL(Format("{0} bytes, too long for a mail", save->size()));
}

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
    const std::string body = MyEscapeURL(ids) + MyEscapeURL("SAVE FILE: \n") + EscapedSave();
    const std::string log = WQNet::GetLogFileAsWholeString();
    // Escaping makes the log up to three times as long.
    const std::size_t logBytes = (MaxBodyBytes - body.size()) / 3;
    Device::OpenLink(Format("mailto:{0}?subject={1}&body={2}{3}", m_emailAddress,
                            MyEscapeURL("VelkoKavum IDs and Logs"), body,
                            MyEscapeURL("\nWQNet LOG: \n" + std::string(End(log, logBytes)))));
}

} // namespace Zephrun
