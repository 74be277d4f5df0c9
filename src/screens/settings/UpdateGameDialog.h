#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// The content of the dialog "update_game", which opens when the server no longer accepts this version.
class UpdateGameDialog : public Component {
    REFLECTED
public:
    void Setup();
    void OpenAppStore();
    // For a player whose device cannot open links.
    const std::string& StoreAddress() const;

    bool AllowPlayToContinue() const { return m_allowPlayToContinue; }
    void SetAllowPlayToContinue(bool isAllowed) { m_allowPlayToContinue = isAllowed; }

private:
    Ref<Text> m_idText;
    bool m_allowPlayToContinue = false;
};

} // namespace Zephrun
