#pragma once

#include "core/Platform.h"
#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <functional>

namespace platform {
class Text;
}

namespace Zephrun {

// Shows a localised text in the label on its object. In a layout file: <text text="{ACTION_YES}"/>.
class PQLocalisedString : public Component {
    REFLECTED
public:
    static constexpr int StartOrder = -1; // before the components that fill in its placeholders

    enum class State : int32_t { Start = 0, Update = 1 };

    LanguageStringIdentifier StringID() const { return m_stringID; }
    // The label is updated in the next frame.
    void SetStringID(LanguageStringIdentifier identifier) { m_stringID = identifier; }
    // Updates the label immediately. The identifier None clears it.
    void UpdateString(LanguageStringIdentifier identifier = {});

    // Fills in the placeholders of the current text. The arguments are not kept for the next text.
    template <class... A>
    void FormatString(const A&... arguments) {
        CacheTarget();
        Show(Format(Text(), arguments...));
    }
    // Stores the arguments and fills them in on every later update of the label.
    template <class... A>
    void FormatStringOnStart(A... arguments) {
        m_args = [arguments...](std::string_view text) { return Format(text, arguments...); };
    }

    virtual void UpdateTarget(State state);

protected:
    void OnStart() override;
    void OnFrame() override { UpdateTarget(State::Update); }

private:
    std::string Text() const;
    void CacheTarget();
    void Show(const std::string& text);

    Ref<platform::Text> TargetLabel;
    LanguageStringIdentifier m_stringID{};
    LanguageStringIdentifier m_oldStringID{};
    std::function<std::string(std::string_view text)> m_args;
};

} // namespace Zephrun
