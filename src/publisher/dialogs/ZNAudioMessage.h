#pragma once

#include <string_view>

namespace Zephrun {

// Shows the subtitles of voice clips.
// PENDING: ZNAudioMessage. Placeholder: it shows nothing.
class ZNAudioMessage {
public:
    // Called for every clip that starts, with its name without folders and its length in seconds.
    static void ShowMessage(std::string_view /*audioName*/, float /*playTime*/) {}
};

} // namespace Zephrun
