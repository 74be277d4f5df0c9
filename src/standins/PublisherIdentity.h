#pragma once

#include <string>

namespace Zephrun {

// The account that PublisherStandIn logs in. It is stored in the file "publisher-identity" in the data
// folder, as the id followed by the key.
struct PublisherIdentity {
    std::string m_id;  // 32 hexadecimal digits; the names of the player's save files start with it
    std::string m_key; // 32 hexadecimal digits; signs requests

    // If the file is damaged or missing, the id is recovered from the name of a save and the file is
    // repaired. A save whose id resembles what is left of the file wins over the newest save. File errors are
    // logged, not thrown, so that the player can still play.
    static PublisherIdentity LoadOrCreate();
};

} // namespace Zephrun
