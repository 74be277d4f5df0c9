#include "publisher/adverts/MarovoADLogic.h"

#include "analytics/Telemetry.h"

namespace Zephrun {

DESCRIBE(MarovoADLogic, Component)

namespace {

constexpr float showTimeOut = 10; // seconds until the SDK must report that an advert is shown

// A click, the end of a video or an unknown status may be reported late, when the position already has the
// next advert, and must not make that one unusable.
bool ChangesPosition(ZNADStateEnum report) {
    using enum ZNADStateEnum;
    return report == adFetchSuccess || report == adFetchFail || report == adShowSuccess ||
           report == adShowFail || report == adClose;
}

} // namespace

void MarovoADLogic::Init() {
    CurrentTime = Time::Real();
    WaitTime = FetchAgainTime();
}

// A selection sort by exchange. Its order of equal ranks is part of the configuration's meaning, so this must
// not become std::sort.
void MarovoADLogic::SortADPositionPriority() {
    for (std::size_t i = 0; i < MarovoADPositions.size(); ++i) {
        for (std::size_t j = i + 1; j < MarovoADPositions.size(); ++j) {
            if (MarovoADPositions[j].Sort < MarovoADPositions[i].Sort)
                std::swap(MarovoADPositions[i], MarovoADPositions[j]);
        }
    }
    HaveADPos = !MarovoADPositions.empty();
}

// --- Fetching ---

void MarovoADLogic::FetchAd() {
    if (HaveADPos && !m_fetching.IsRunning()) m_fetching = StartRoutine(WaitToFethchAd());
}

Routine MarovoADLogic::WaitToFethchAd() {
    while (true) {
        MarovoADPosition& position = MarovoADPositions[CurrentAdIndex];
        if (position.State == ZNADStateEnum::adFetchSuccess) { // fetched earlier and not shown yet
            AdFetchSuccess(position.Interval);
            co_return;
        }
        if (position.WaitToFetch(Time::Real())) {
            ResetTimeOut(TimeOut::Fetch);
            m_state = ZNADStateEnum::adFetch;
            FethchAd(position);
            co_return;
        }
        if (++CurrentAdIndex < MarovoADPositions.size()) continue;
        CurrentAdIndex = 0;
        co_await Seconds(FetchAgainTime());
    }
}

void MarovoADLogic::FethchNextAd() {
    CurrentAdIndex = (CurrentAdIndex + 1) % MarovoADPositions.size();
    FetchAd();
}

void MarovoADLogic::ResetFetchTime() {
    for (MarovoADPosition& position : MarovoADPositions) position.ResetFetchTime();
}

// --- Time-outs ---

void MarovoADLogic::ResetTimeOut(TimeOut guarded) {
    m_timeOut = guarded;
    CurrentofTimeOut = guarded == TimeOut::Fetch ? FetchTimeOut() : showTimeOut;
}

void MarovoADLogic::OnFrame() { UpdateADTimeOut(); }

void MarovoADLogic::UpdateADTimeOut() {
    if (m_timeOut == TimeOut::None) return;
    CurrentofTimeOut -= Time::Delta();
    if (CurrentofTimeOut > 0) return;
    if (m_timeOut == TimeOut::Fetch) return AdFetchFail();
    MarovoADPositions[CurrentAdIndex].State = ZNADStateEnum::adShowFail; // so that a new advert is requested
    AdShowFail();
}

// --- Showing ---

bool MarovoADLogic::ShowAd() {
    const MarovoADPosition* const position = CurrentPosition();
    if (!HaveADPos || m_state != ZNADStateEnum::adFetchSuccess ||
        position->State != ZNADStateEnum::adFetchSuccess)
        return false;
    ADReady = false;
    ADShow = true;
    ResetTimeOut(TimeOut::Show);
    ShowAd(*position);
    return true;
}

// --- Reports ---

// Of two positions with the same id, only the first gets the reports.
MarovoADPosition* MarovoADLogic::FindPosition(std::string_view id) {
    const auto position = std::ranges::find(MarovoADPositions, id, &MarovoADPosition::AdPositionId);
    return position == MarovoADPositions.end() ? nullptr : &*position;
}

void MarovoADLogic::OnAdCallBack(const JsonTree& report) {
    if (!HaveADPos) return;
    m_report.Read(report);
    MarovoADPosition* const position = FindPosition(m_report.AdPositionId);
    if (!position || !ChangesPosition(m_report.State)) return;
    position->State = m_report.State;
    // Another position's report only matters once the search reaches that position.
    if (CurrentPosition()->State != m_report.State) return;
    switch (m_report.State) {
    case ZNADStateEnum::adFetchSuccess:
        m_fetching.Stop(); // a late answer may come while the search waits
        return AdFetchSuccess(CurrentPosition()->Interval);
    case ZNADStateEnum::adFetchFail:
        return AdFetchFail();
    case ZNADStateEnum::adShowSuccess:
        return AdShowSuccess(m_report.AdViewConfigWidth, m_report.AdViewConfigHeight);
    case ZNADStateEnum::adShowFail:
        return AdShowFail();
    case ZNADStateEnum::adClose:
        return AdClose();
    default:
        return;
    }
}

void MarovoADLogic::AdFetchSuccess(float interval) {
    WaitTime = interval;
    CurrentTime = Time::Real();
    m_state = ZNADStateEnum::adFetchSuccess;
    ADReady = true;
    ResetTimeOut(TimeOut::None);
}

void MarovoADLogic::AdFetchFail() {
    m_state = ZNADStateEnum::adFetchFail;
    ResetTimeOut(TimeOut::None);
    FethchNextAd();
}

void MarovoADLogic::AdShowSuccess(int32_t, int32_t) {
    m_state = ZNADStateEnum::adShowSuccess;
    ResetTimeOut(TimeOut::None);
}

void MarovoADLogic::AdShowFail() {
    m_state = ZNADStateEnum::adShowFail;
    AdFinsh(false);
}

void MarovoADLogic::AdFinsh(bool isEarned) {
    Telemetry::SetRequestNotChangeSessionOnPause(false); // an advert that failed has not paused the game
    ResetTimeOut(TimeOut::None);
    ADShow = false;
    m_state = ZNADStateEnum::adFinsh;
    const std::string positionId = CurrentPosition()->AdPositionId;
    if (const FinishAction finish = OnAdFinshResult) finish(isEarned, positionId);
    CurrentAdIndex = 0;
    FetchAd();
}

} // namespace Zephrun
