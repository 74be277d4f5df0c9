#include "shell/time/TimeScaler.h"

#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(TimeScaler, MonoSingleton<TimeScaler>, m_systemScale, m_gamePlayScale)

void TimeScaler::SetGame(float scale) {
    s_gameScale = scale;
    if (Instance()) Instance()->SetTimeScale();
}

void TimeScaler::SetPause(float scale) {
    s_pauseScale = scale;
    if (Instance()) Instance()->SetTimeScale();
}

float TimeScaler::System() { return s_scaler ? s_scaler->m_systemScale : 1; }

void TimeScaler::SetGamePlay(float scale) {
    if (Instance()) Instance()->m_gamePlayScale = scale;
}

void TimeScaler::SetTimeScale() {
    Time::SetScale(m_systemScale * s_gameScale * s_pauseScale * m_gamePlayScale);
}

void TimeScaler::OnStart() {
    s_scaler = this;
    SetTimeScale();
}

} // namespace Zephrun
