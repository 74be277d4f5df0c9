#pragma once

#include "core/json/JSONHashtable.h"

#include <functional>

namespace Zephrun {

// What the pipeline needs to know of an event.
class IAnalyticsEvent {
public:
    virtual ~IAnalyticsEvent() = default;
    // Whether the data that was missing when the event was created has arrived.
    virtual bool IsLateDataReady() const = 0;
    virtual void SetLateData() = 0;
    // Returns the event to its pool. Only AnalyticsEventPtr should call this.
    virtual void ReleaseEvent() = 0;
    virtual JSONPtr<JSONHashtable> CreateData() const = 0;
};

struct AnalyticsEventRelease {
    void operator()(IAnalyticsEvent* event) const { event->ReleaseEvent(); }
};
template <class T = IAnalyticsEvent>
using AnalyticsEventPtr = std::unique_ptr<T, AnalyticsEventRelease>;

// Base class of the event class T.
template <class T>
class AnalyticsEvent : public IAnalyticsEvent {
public:
    static constexpr int EventPoolSize = 5;

    // An event with callbacks waits until the first one returns true, and is then completed by the second.
    static AnalyticsEventPtr<T> Create(std::function<bool()> isLateDataReady = {},
                                       std::function<void(T&)> setLateData = {}) {
        [[maybe_unused]] static const bool isInitialised =
            (ObjectPool<T>::InitialisePool(EventPoolSize), true);
        AnalyticsEventPtr<T> event(ObjectPool<T>::Spawn());
        *event = T();
        AnalyticsEvent& base = *event;
        base.Initialise();
        base.m_isLateDataReadyFunc = std::move(isLateDataReady);
        base.m_setLateDataAction = std::move(setLateData);
        return event;
    }

    bool IsLateDataReady() const override { return !m_isLateDataReadyFunc || m_isLateDataReadyFunc(); }
    void SetLateData() override {
        if (m_setLateDataAction) m_setLateDataAction(static_cast<T&>(*this));
    }
    void ReleaseEvent() final { ObjectPool<T>::Despawn(static_cast<T*>(this)); }
    JSONPtr<JSONHashtable> CreateData() const final {
        JSONPtr<JSONHashtable> data = JSONHashtable::Create();
        FillData(*data);
        return data;
    }

protected:
    // Takes the values that are known when the event is created.
    virtual void Initialise() {}
    virtual void FillData(JSONHashtable& data) const = 0;

private:
    std::function<bool()> m_isLateDataReadyFunc;
    std::function<void(T&)> m_setLateDataAction;
};

} // namespace Zephrun
