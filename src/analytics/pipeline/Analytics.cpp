#include "analytics/pipeline/Analytics.h"

#include "analytics/EventLog.h"
#include "analytics/pipeline/AnalyticsFiles.h"
#include "core/log/PQOutput.h"
#include "core/net/HTTPRequestBehaviour.h"
#include "core/routines/PQCoroutine.h"
#include "platform/text/Parse.h"

namespace Zephrun {
namespace {

constexpr std::string_view pendingEventsFile = "pending_events.log";
constexpr std::string_view failedEventsFile = "failed_events.log";
constexpr std::string_view eventIndexKey = "EventIndexKey";

// The manual queue of the events that were due before sending was allowed.
constexpr int32_t BeforeAnalyticsEventsSendingAllowed = 0;
constexpr std::size_t maxLateDataWaits = 10;

struct LateDataWait {
    AnalyticsEventPtr<> Event;
    std::function<void(JSONPtr<AnalyticsEventDataHolder>)> Continue;
};

struct PipelineState {
    std::unique_ptr<AnalyticsSettings> Settings;
    AnalyticsBatch AutomaticQueue; // the newest event is last, and is sent first
    std::map<int32_t, AnalyticsBatch> ManualQueues;
    std::vector<LateDataWait> LateDataWaits; // the oldest wait is first
    RoutineHandle WaitRoutine;
    bool IsPostInProgress = false; // of a batch from the automatic queue
    int32_t EventIndex = 0;
};

PipelineState& Pipeline() { return Engine::State<PipelineState>(); }

enum class BatchSource { AutomaticQueue, Caller, FailedEventsFile };

void Send(AnalyticsBatch batch, BatchSource source);

// Removes up to `count` events from the automatic queue, the newest first.
AnalyticsBatch TakeNewest(std::size_t count) {
    AnalyticsBatch& queue = Pipeline().AutomaticQueue;
    const auto start = queue.end() - static_cast<std::ptrdiff_t>(std::min(count, queue.size()));
    AnalyticsBatch batch(std::make_move_iterator(start), std::make_move_iterator(queue.end()));
    queue.erase(start, queue.end());
    std::ranges::reverse(batch);
    return batch;
}

void SendQueuedEvents() {
    const std::size_t length = static_cast<std::size_t>(std::max(Pipeline().Settings->MaxQueueLength, 1));
    if (!Pipeline().IsPostInProgress && Pipeline().AutomaticQueue.size() >= length)
        Send(TakeNewest(length), BatchSource::AutomaticQueue);
}

void OnPosted(HTTPRequestBehaviour::Status status, AnalyticsBatch& batch, BatchSource source) {
    PipelineState& state = Pipeline();
    if (status != HTTPRequestBehaviour::Status::Success) {
        AnalyticsBatch failed;
        for (auto& event : batch) {
            event->IncreaseEventAttempts();
            const bool canRetry = event->EventAttempts() <= state.Settings->MaxSendAttempts;
            (canRetry ? state.AutomaticQueue : failed).push_back(std::move(event));
        }
        // This may be in the middle of a run, when no file may be written.
        if (source != BatchSource::FailedEventsFile)
            EventLog::Append(failedEventsFile, AnalyticsFiles::EncodeEvents(failed));
    }
    if (source == BatchSource::AutomaticQueue) state.IsPostInProgress = false;
    SendQueuedEvents();
}

// --- Waiting for late data, and for the permission to send ---

void ProcessCategory(int32_t category) {
    if (auto queue = Pipeline().ManualQueues.extract(category))
        Send(std::move(queue.mapped()), BatchSource::Caller);
}

void Continue(const LateDataWait& wait) {
    wait.Event->SetLateData();
    wait.Continue(AnalyticsEventDataHolder::Create(wait.Event->CreateData()));
}

// Runs as long as an event waits for something.
Routine ContinueWaitingEvents() {
    do {
        co_await NextFrame();
        if (Pipeline().Settings->IsAnalyticsEventsSendingAllowed())
            ProcessCategory(BeforeAnalyticsEventsSendingAllowed);
        std::vector<LateDataWait>& waits = Pipeline().LateDataWaits;
        for (std::size_t i = 0; i < waits.size();) {
            if (!waits[i].Event->IsLateDataReady()) {
                ++i;
                continue;
            }
            const LateDataWait wait = std::move(waits[i]);
            waits.erase(waits.begin() + static_cast<std::ptrdiff_t>(i));
            Continue(wait);
        }
    } while (!Pipeline().LateDataWaits.empty() ||
             Pipeline().ManualQueues.contains(BeforeAnalyticsEventsSendingAllowed));
}

void StartWaiting() {
    if (!Pipeline().WaitRoutine.IsRunning())
        Pipeline().WaitRoutine = PQCoroutine::Instance().StartRoutine(ContinueWaitingEvents());
}

// This is only a warning, because an event waits as long as a new player is offline.
void LogStoppedWait() {
    PQOutput::LogWarning("Analytics coroutine failed to complete in time and has been stopped.");
}

// Calls `next` with the event's data, as soon as the event is complete.
void Accept(AnalyticsEventPtr<> event, std::function<void(JSONPtr<AnalyticsEventDataHolder>)> next) {
    if (!event || !Analytics::IsInitialised()) return;
    LateDataWait wait{std::move(event), std::move(next)};
    if (wait.Event->IsLateDataReady()) return Continue(wait);
    std::vector<LateDataWait>& waits = Pipeline().LateDataWaits;
    if (waits.size() == maxLateDataWaits) {
        waits.erase(waits.begin());
        LogStoppedWait();
    }
    waits.push_back(std::move(wait));
    StartWaiting();
}

void Send(AnalyticsBatch batch, BatchSource source) {
    PipelineState& state = Pipeline();
    if (!state.Settings->IsAnalyticsEventsSendingAllowed()) {
        std::ranges::move(batch, std::back_inserter(state.ManualQueues[BeforeAnalyticsEventsSendingAllowed]));
        return StartWaiting();
    }
    const std::string& address = state.Settings->ServerBaseURL;
    if (address.empty())
        return EventLog::Append(EventLog::TelemetryFile, AnalyticsFiles::EncodeEvents(batch));

    if (source == BatchSource::AutomaticQueue) state.IsPostInProgress = true;
    HTTPRequestBehaviour::Body body(batch);
    // The callback must be copyable.
    const auto sent = std::make_shared<AnalyticsBatch>(std::move(batch));
    HTTPRequestBehaviour::post(address, std::move(body),
                               [sent, source](HTTPRequestBehaviour::Status status, const JSONHashtable*) {
                                   OnPosted(status, *sent, source);
                               });
}

// --- Files ---

void RestorePendingEvents() {
    std::ranges::move(AnalyticsFiles::TakeEvents(pendingEventsFile),
                      std::back_inserter(Pipeline().AutomaticQueue));
}

void StorePendingEvents() {
    const AnalyticsBatch pending = TakeNewest(Pipeline().AutomaticQueue.size());
    EventLog::Append(pendingEventsFile, AnalyticsFiles::EncodeEvents(pending));
    if (Pipeline().Settings->PersistentEventIndex)
        AnalyticsFiles::StoreValue(eventIndexKey, ToText(Pipeline().EventIndex));
    EventLog::Flush();
}

void LoadEventIndex() {
    const std::optional<std::string> stored = AnalyticsFiles::FindValue(eventIndexKey);
    if (!stored) return;
    const std::optional<int32_t> index = ParseNumber<int32_t>(*stored);
    if (!index) PQOutput::LogError(Format("Unable to load {0} from file", eventIndexKey));
    Pipeline().EventIndex = index.value_or(0);
}

} // namespace

void Analytics::Initialise(std::unique_ptr<AnalyticsSettings> analyticsSettings) {
    if (IsInitialised()) return PQOutput::LogError("Analytics has already been initialised!");
    if (!analyticsSettings) return PQOutput::LogError("You cannot set analytics settings to null");
    const auto check = [](bool isValid, std::string_view name, std::string_view problem) {
        PQOutput::LogError(!isValid, Format("{0} in analytics settings cannot be {1}!", name, problem));
    };
    check(!analyticsSettings->GameID.empty(), "GameID", "empty or null");
    check(!analyticsSettings->Environment.empty(), "Environment", "empty or null");
    check(analyticsSettings->MaxQueueLength > 0, "MaxQueueLength", "0 or negative");
    check(analyticsSettings->MaxSendAttempts > 0, "MaxSendAttempts", "0 or negative");

    Pipeline().Settings = std::move(analyticsSettings);
    RestorePendingEvents();
    AnalyticsBatch failed = AnalyticsFiles::TakeEvents(failedEventsFile);
    if (!failed.empty()) Send(std::move(failed), BatchSource::FailedEventsFile);
    if (Pipeline().Settings->PersistentEventIndex) LoadEventIndex();
}

const AnalyticsSettings* Analytics::GetAnalyticsSettings() { return Pipeline().Settings.get(); }

void Analytics::PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event) {
    Accept(std::move(event), [](JSONPtr<AnalyticsEventDataHolder> data) {
        Pipeline().AutomaticQueue.push_back(std::move(data));
        SendQueuedEvents();
    });
}

void Analytics::ProcessAnalyticsEventImmediately(AnalyticsEventPtr<> event) {
    Accept(std::move(event), [](JSONPtr<AnalyticsEventDataHolder> data) {
        AnalyticsBatch batch;
        batch.push_back(std::move(data));
        Send(std::move(batch), BatchSource::Caller);
    });
}

// --- Manual queues ---

namespace {

bool IsReservedCategory(int32_t category) {
    if (category != BeforeAnalyticsEventsSendingAllowed) return false;
    PQOutput::LogError(
        Format("You can't use category {0}, it's a special category used internally", category));
    return true;
}

} // namespace

void Analytics::PushAnalyticsEventToManualQueue(AnalyticsEventPtr<> event, int32_t category) {
    if (!event || !IsInitialised() || IsReservedCategory(category)) return;
    if (!GetAnalyticsSettings()->IsAnalyticsEventToManualQueueCollectionEnabled(category)) {
        --Pipeline().EventIndex; // the event's own, which the next event can use
        return;
    }
    Accept(std::move(event), [category](JSONPtr<AnalyticsEventDataHolder> data) {
        Pipeline().ManualQueues[category].push_back(std::move(data));
    });
}

void Analytics::ProcessManualQueue(int32_t category) {
    if (Pipeline().ManualQueues.contains(category) && !IsReservedCategory(category))
        ProcessCategory(category);
}

void Analytics::ProcessManualQueue() {
    std::vector<int32_t> categories;
    for (const auto& [category, events] : Pipeline().ManualQueues) categories.push_back(category);
    for (const int32_t category : categories) ProcessCategory(category);
}

// --- The event index ---

int32_t Analytics::GetEventIndex() {
    int32_t& next = Pipeline().EventIndex;
    if (next < std::numeric_limits<int32_t>::max()) return next++;
    PQOutput::LogError(Format("An overflow exception happened on eventIndex. Exception: {0}",
                              "the index is at its maximum"));
    return next;
}

void Analytics::ResetEventIndex() { Pipeline().EventIndex = 0; }

// --- Pause and quit ---

void Analytics::ApplicationPause(bool paused) {
    if (!IsInitialised()) return;
    if (paused)
        StorePendingEvents();
    else
        RestorePendingEvents();
}

void Analytics::Shutdown() {
    if (!IsInitialised()) return;
    StorePendingEvents();
    for (std::size_t i = 0; i < Pipeline().LateDataWaits.size(); ++i) LogStoppedWait();
    Pipeline().LateDataWaits.clear();
}

} // namespace Zephrun
