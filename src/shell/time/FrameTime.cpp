#include "shell/time/FrameTime.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "shell/EventNames.h"
#include "shell/device/SupportedFeatures.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(FrameTime, MonoSingleton<FrameTime>, Event_MenuSystemOpened, Event_MenuSystemClosed)

void FrameTime::OnCreate() {
    MonoSingleton::OnCreate();
    ResetTargetFrameRates();
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemOpened, this);
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemClosed, this);
}

void FrameTime::ResetTargetFrameRates() {
    const bool isFast = SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::Target60FPS);
    m_gameFrameRate = isFast ? 60 : 30;
    m_menuFrameRate = 60;
    Time::SetStepLength(1.0f / static_cast<float>(m_gameFrameRate));
    ApplyTargetFrameRate(MenuSystem::Instance()->IsOpen() ? m_menuFrameRate : m_gameFrameRate);
}

void FrameTime::ApplyTargetFrameRate(int32_t frameRate) { Time::SetTargetFrameRate(frameRate); }

void FrameTime::DebugOverrideTargetFrameRates(int32_t frameRate) {
    m_gameFrameRate = m_menuFrameRate = frameRate;
    ApplyTargetFrameRate(frameRate);
}

} // namespace Zephrun
