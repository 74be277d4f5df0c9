#pragma once

#include "core/Platform.h"

namespace platform {
class Rectangle;
class Text;
} // namespace platform

namespace Zephrun {

// The box that shows a subtitle in a run. It is as large as its text.
class ZNMessageControl : public Component {
    REFLECTED
public:
    // Replaces the current subtitle.
    void Show(std::string_view text, float playTime);
    void SetTextDesc(std::string_view text);

protected:
    void OnFrame() override;

private:
    Ref<Rectangle> ParentTransform;
    Ref<Text> TextDesc;
    float CurShowTime = 0;
    float CanShowTime = 5; // seconds
};

// Shows the subtitles of voice clips.
class ZNAudioMessage {
public:
    // Called for every clip that starts, with its name without folders and its length in seconds. A clip that
    // is no voice has no subtitle, and neither has a voice outside a run.
    static void ShowMessage(std::string_view audioName, float playTime);
};

} // namespace Zephrun
