#pragma once

#include "presentation/sound/CommonAudio.h"

namespace platform {
class Button;
}

namespace Zephrun {

// Plays one of the common sounds when the button on its object is clicked. Every <button> of a layout
// file has one, so m_audioType can be set on the element or by its style.
class ButtonAudio : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Audio";
    // After ConfirmationButton, which holds the earlier listeners back until the player has confirmed.
    static constexpr int StartOrder = 1;

    void PlayAudio() const;

protected:
    void OnStart() override;

private:
    void OnClicked();

    CommonAudio::AudioType m_audioType = CommonAudio::AudioType::ButtonPositive;
    Ref<platform::Button> m_button;
};

} // namespace Zephrun
