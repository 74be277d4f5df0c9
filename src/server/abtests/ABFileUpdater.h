#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Fetches the file with which the server changes values of components for the player's group (the cohort).
// PENDING: ABFileUpdater. Placeholder: it fetches nothing.
class ABFileUpdater : public MonoSingleton<ABFileUpdater> {
    REFLECTED
public:
    static Routine RequestFileFromServer(std::string /*baseURL*/, std::string /*cohort*/) { co_return; }
};

} // namespace Zephrun
