/*
 * Copies the notch fields out of a JSON tree, parsing numbers and flags from their texts.
 */
#include "publisher/session/ZNPhoneNotchInfo.h"

#include "platform/text/Parse.h"

namespace Zephrun {

void ZNPhoneNotchInfo::Read(const platform::JsonTree& info) {
    const auto readNumber = [&](std::string_view key, int32_t& number) {
        // A key whose text is no valid number sets its field to 0.
        if (info.Find(key)) number = platform::ParseNumber<int32_t>(info.Text(key)).value_or(0);
    };
    if (info.Find("brand")) Brand = info.Text("brand");
    if (info.Find("is_notch_screen"))
        Is_Notch_Screen = platform::ParseBool(info.Text("is_notch_screen")).value_or(false);
    readNumber("notch_height", Notch_Height);
    readNumber("notch_width", Notch_Width);
    readNumber("screen_height", Screen_Height);
    readNumber("screen_width", Screen_Width);
    // Later reads never set this back to false.
    if (!Brand.empty() || Is_Notch_Screen) Enable = true;
}

} // namespace Zephrun
