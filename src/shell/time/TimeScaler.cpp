#include "shell/time/TimeScaler.h"

#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(TimeScaler, MonoSingleton<TimeScaler>, m_systemScale, m_gamePlayScale)

void TimeScaler::SetGame(float scale) {
    Shared().Game = scale;
    if (Instance()) Instance()->SetTimeScale();
}

void TimeScaler::SetPause(float scale) {
    Shared().Pause = scale;
    if (Instance()) Instance()->SetTimeScale();
}

float TimeScaler::System() { return Shared().Scaler ? Shared().Scaler->m_systemScale : 1; }

void TimeScaler::SetGamePlay(float scale) {
    if (Instance()) Instance()->m_gamePlayScale = scale;
}

void TimeScaler::SetTimeScale() { Time::SetScale(m_systemScale * Game() * Pause() * m_gamePlayScale); }

void TimeScaler::OnStart() {
    Shared().Scaler = this;
    SetTimeScale();
}

} // namespace Zephrun
