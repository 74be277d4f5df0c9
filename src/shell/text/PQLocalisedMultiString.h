#pragma once

#include "core/Platform.h"
#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

// Lets the label on its object show one of several texts, picked by chance as soon as there is a language
// table.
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
