#pragma once

#include "analytics/pipeline/AnalyticsEvent.h"

namespace Zephrun {

// What every event of the game reports about the player, the game and the device.
struct IPayload {
    std::string AccountID; // late data
    std::string SessionID;
    int64_t EVTM = 0;       // the trusted time in milliseconds since 1970, or 0
    std::string ClientTime; // the device's local time
    std::string GID;
    std::string ClientVersion;
    int32_t EventIDX = 0;
    std::string Environment;
    std::string InstallDate; // empty if it is unknown
    int32_t PlayerLevel = 0;
    std::string Platform;
    std::string Country;
    std::string Language;
    std::string DeviceType;

    JSONPtr<JSONHashtable> Session() const;
    JSONPtr<JSONHashtable> DeviceInfo() const;
};

// Collects the values of the payload.
class PayloadDataProvider {
public:
    // Takes the next event index. The account is unknown until the late data is ready.
    static IPayload CreatePayload();
    // True once the server has given the player an id.
    static bool IsPayloadLateDataReady();
    static void SetPayloadLateData(IPayload& payload);
};

// Base class of the game's event class T. Its values are those of the moment when the event is created.
template <class T>
class Payload : public AnalyticsEvent<T>, public IPayload {
public:
    bool IsLateDataReady() const override {
        return AnalyticsEvent<T>::IsLateDataReady() && PayloadDataProvider::IsPayloadLateDataReady();
    }
    void SetLateData() override {
        AnalyticsEvent<T>::SetLateData();
        PayloadDataProvider::SetPayloadLateData(*this);
    }

protected:
    void Initialise() override { static_cast<IPayload&>(*this) = PayloadDataProvider::CreatePayload(); }
    void FillData(JSONHashtable& data) const override {
        data.Add("eventName", EventName());
        JSONPtr<JSONHashtable> eventDetail = JSONHashtable::Create();
        FillEventDetail(*eventDetail);
        data.Add("eventDetail", std::move(eventDetail));
        data.Add("session", Session());
        data.Add("deviceInfo", DeviceInfo());
    }
    virtual std::string_view EventName() const = 0;
    virtual void FillEventDetail(JSONHashtable& eventDetail) const = 0;
};

} // namespace Zephrun
