#pragma once

#include "core/Platform.h"
#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"

#include <functional>

namespace platform {
class Text;
}

namespace Zephrun {

// Keeps the label on its object showing one text of the language table. In data: <text text="{ACTION_YES}"/>.
class PQLocalisedString : public Component {
    REFLECTED
public:
    enum class State : int32_t { Start = 0, Update = 1 };

    LanguageStringIdentifier StringID() const { return m_stringID; }
    // Shows from the next frame on.
    void SetStringID(LanguageStringIdentifier identifier) { m_stringID = identifier; }
    // Shows at once. None empties the label.
    void UpdateString(LanguageStringIdentifier identifier = LanguageStringIdentifier::None);

    // Fills the text's placeholders now; the next change of the text forgets them...
    template <class... A>
    void FormatString(const A&... arguments) {
        CacheTarget();
        Show(Format(Text(), arguments...));
    }
    // ... and this keeps them for every text to come.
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
