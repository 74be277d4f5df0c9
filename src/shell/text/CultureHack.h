#pragma once

namespace Zephrun {

class CultureHack {
public:
    // Numbers and dates follow US English rules whatever the device's region, also in the libraries that ask
    // the process for them.
    static void SwitchCulture();
};

class CultureHackRuntime {
public:
    // Once, before the first scene.
    static void FixCulture() { CultureHack::SwitchCulture(); }
};

} // namespace Zephrun
