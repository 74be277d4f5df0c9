#pragma once

#include <chrono>
#include <optional>
#include <string>

namespace platform {

// An X.509 certificate and its private key, both as PEM text. It is made here, for servers on this machine.
struct Certificate {
    struct Options {
        std::string Host; // a name or a literal IP address; empty for an authority
        // From now. By default the certificate is valid whatever the machine's clock shows.
        std::optional<std::chrono::seconds> End = {};
    };

    // Without an issuer the certificate signs itself.
    static Certificate Make(const Options& options, const Certificate* issuer = nullptr);

    std::string Text;
    std::string Key;
};

} // namespace platform
