#include "analytics/pipeline/GameAnalyticsCollector.h"

#include "analytics/pipeline/Analytics.h"
#include "analytics/pipeline/Payload.h"
#include "platform/device/Device.h"
#include "platform/objects/Random.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "shell/flow/GameFlow.h"

namespace Zephrun {
namespace {

class NewPlayer : public Payload<NewPlayer> {
    std::string_view EventName() const override { return "new_player"; }
    void FillEventDetail(JSONHashtable&) const override {}
};

class SessionStarted : public Payload<SessionStarted> {
public:
    int32_t SessionNumber = 0;
    std::string OSVersion;
    int32_t Age = 0; // late data

private:
    std::string_view EventName() const override { return "session_started"; }
    void FillEventDetail(JSONHashtable& eventDetail) const override {
        eventDetail.Add("session_number", SessionNumber);
        eventDetail.Add("os_version", OSVersion);
        eventDetail.Add("age", Age);
    }
};

class SessionEnded : public Payload<SessionEnded> {
public:
    int32_t SessionNumber = 0;
    int32_t SessionLength = 0;

private:
    std::string_view EventName() const override { return "session_ended"; }
    void FillEventDetail(JSONHashtable& eventDetail) const override {
        eventDetail.Add("session_number", SessionNumber);
        eventDetail.Add("session_length", SessionLength);
    }
};

class RunStart : public Payload<RunStart> {
public:
    std::string RaceID;
    std::string RunMode;

private:
    std::string_view EventName() const override { return "run_start"; }
    void FillEventDetail(JSONHashtable& eventDetail) const override {
        eventDetail.Add("race_id", RaceID);
        eventDetail.Add("run_mode", RunMode);
    }
};

bool IsSessionStartedLateDataReady() {
    return ZephrunLegalPlugin::NotNull() && ZephrunLegalPlugin::Instance()->AccessGranted();
}

void SetSessionStartedLateData(SessionStarted& event) {
    event.Age = ZephrunLegalPlugin::Instance()->UserAge();
}

} // namespace

void GameAnalyticsCollector::NewPlayerEvent() {
    Analytics::PushAnalyticsEventToAutomaticQueue(NewPlayer::Create());
}

void GameAnalyticsCollector::SessionStartedEvent(int32_t sessionID) {
    Analytics::ResetEventIndex();
    auto event = SessionStarted::Create(IsSessionStartedLateDataReady, SetSessionStartedLateData);
    event->SessionNumber = sessionID;
    event->OSVersion = Device::OperatingSystem();
    Analytics::PushAnalyticsEventToAutomaticQueue(std::move(event));
}

void GameAnalyticsCollector::SessionEndedEvent(int32_t sessionID, int32_t sessionLength) {
    auto event = SessionEnded::Create();
    event->SessionNumber = sessionID;
    event->SessionLength = sessionLength;
    Analytics::PushAnalyticsEventToAutomaticQueue(std::move(event));
}

void GameAnalyticsCollector::RunStartEvent(RunType type) {
    auto event = RunStart::Create();
    event->RaceID = Random::Guid();
    event->RunMode = EnumName(type);
    Analytics::PushAnalyticsEventToAutomaticQueue(std::move(event));
}

} // namespace Zephrun
