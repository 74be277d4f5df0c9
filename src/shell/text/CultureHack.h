#pragma once

namespace Zephrun {

// Makes number and date formatting independent of the device's region.
class CultureHack {
public:
    // Sets the process locale, so that libraries that read it also follow US English rules.
    static void SwitchCulture();
};

// The startup hook for CultureHack.
class CultureHackRuntime {
public:
    // Call this once, before the first scene is loaded.
    static void FixCulture() { CultureHack::SwitchCulture(); }
};

} // namespace Zephrun
