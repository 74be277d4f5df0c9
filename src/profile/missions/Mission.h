#pragma once

#include <string>

namespace Zephrun {

// One goal that the player works on during runs.
// PENDING: Mission. Placeholder: it holds only its description, and nothing creates one.
class Mission {
public:
    std::string m_description; // localised, with the target filled in
};

} // namespace Zephrun
