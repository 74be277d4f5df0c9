#pragma once

#include "debug/menu/DebugButton.h"
#include "platform/files/SettingsFile.h"

namespace Zephrun {

// Opens a mail with the player's ids, the save file and the log of the server calls.
class DebugEmailLogs : public DebugButton {
    REFLECTED
public:
    void Click() override;

    // Escapes a text for a link. A blank becomes "%20".
    static std::string MyEscapeURL(std::string_view text);
    // The last `count` bytes of a UTF-8 text, without a character that this cuts in two.
    static std::string_view End(std::string_view text, std::size_t count);

private:
    std::string m_emailAddress = SettingsFile::Get("support.diagnosticsMail");
};

} // namespace Zephrun
