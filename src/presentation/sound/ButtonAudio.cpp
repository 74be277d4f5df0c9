#include "presentation/sound/ButtonAudio.h"

#include "platform/data/SceneReader.h"
#include "platform/interface/Button.h"

namespace Zephrun {

DESCRIBE(ButtonAudio, Component, m_audioType, PlayAudio)

namespace {

[[maybe_unused]] const bool isOnEveryButton = SceneReader::ExtendKind("button", ButtonAudio::s_class);

} // namespace

// The listener stays while the object is inactive. Many clicks hide their own button, and a listener that is
// removed during the click is not called.
void ButtonAudio::OnStart() {
    m_button = Get<platform::Button>();
    if (m_button) m_button->onClick.Add(this, &ButtonAudio::OnClicked);
}

void ButtonAudio::OnClicked() {
    if (IsEnabled()) PlayAudio();
}

void ButtonAudio::PlayAudio() const { CommonAudio::Play(m_audioType); }

} // namespace Zephrun
