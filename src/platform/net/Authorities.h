#pragma once

#include <string>
#include <vector>

namespace platform {

// The certificate authorities that every TLS connection trusts in addition to the system's.
class Authorities {
public:
    // The files that hold them: that of the setting "http.authorities", and those that were added. A
    // connection fails if one of them cannot be read.
    static std::vector<std::string> Files();

    // Adds a file until the settings are loaded again.
    static void Add(const std::string& file);
};

} // namespace platform
