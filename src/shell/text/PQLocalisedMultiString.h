#pragma once

#include "core/Platform.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// Shows one of several localised texts in the label on its object. The text is chosen at random as soon as
// the language table is loaded.
class PQLocalisedMultiString : public Component {
    REFLECTED
public:
    void UpdateString();

protected:
    void OnStart() override { UpdateString(); }
    void OnFrame() override {
        if (!m_stringSet) UpdateString();
    }

private:
    std::vector<LanguageStringIdentifier> m_stringIDs;
    bool m_stringSet = false;
};

} // namespace Zephrun
