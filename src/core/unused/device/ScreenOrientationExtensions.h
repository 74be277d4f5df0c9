#pragma once

namespace Zephrun {

// How the device is held. In LandscapeLeft, its top points to the left.
enum class ScreenOrientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

class ScreenOrientationExtensions {
public:
    static constexpr bool IsLandscape(ScreenOrientation orientation) {
        return orientation == ScreenOrientation::LandscapeLeft ||
               orientation == ScreenOrientation::LandscapeRight;
    }
};

} // namespace Zephrun
