#pragma once

namespace Zephrun {

class CultureHack {
public:
    // Before the first scene: numbers and dates follow US English rules whatever the device's region, also in
    // the libraries that ask the process for them.
    static void SwitchCulture();
};

} // namespace Zephrun
