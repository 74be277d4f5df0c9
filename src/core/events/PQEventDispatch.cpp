#include "core/events/PQEventDispatch.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Engine.h"

#include <bit>

namespace Zephrun {

namespace {

struct ObjectProperties {
    Ref<Entity> m_interestedObject;
    // The handler, cached from the class table to save an indirection. Null if the class has no handler.
    const void* m_eventMethod;
    decltype(Signature::Call) m_call;
    PQEventDispatch::Priority m_priority;
    bool m_isUnsubscribed = false;
};

// One event's subscribers.
class ObjectList {
public:
    void Add(const ObjectProperties& subscriber) {
        if (ObjectProperties* known = Find(m_interestedObjects, subscriber.m_interestedObject.Get()))
            known->m_isUnsubscribed = false;
        else if (!Find(m_pendingInterestedObjects, subscriber.m_interestedObject.Get()))
            m_pendingInterestedObjects.push_back(subscriber);
        m_hasPendingChanges = true;
        // Makes room now, so that raising the event does not allocate.
        if (m_dispatchDepth == 0)
            m_interestedObjects.reserve(
                std::bit_ceil(m_interestedObjects.size() + m_pendingInterestedObjects.size()));
    }

    void Remove(const Entity* object) {
        std::erase_if(m_pendingInterestedObjects,
                      [&](const ObjectProperties& pending) { return pending.m_interestedObject == object; });
        if (ObjectProperties* known = Find(m_interestedObjects, object)) {
            known->m_isUnsubscribed = true;
            m_hasPendingChanges = true;
        }
    }

    void Call(const Argument* arguments) {
        // A handler may raise the same event again. The list must not change while it is being iterated.
        if (m_hasPendingChanges && m_dispatchDepth == 0) ProcessPendingObjects();
        const DispatchScope scope(m_dispatchDepth);
        for (const ObjectProperties& subscriber : m_interestedObjects) {
            Entity* object = subscriber.m_interestedObject.Get();
            if (!object)
                m_hasPendingChanges = true;
            else if (subscriber.m_call)
                subscriber.m_call(object, subscriber.m_eventMethod, arguments, nullptr);
        }
    }

private:
    struct DispatchScope {
        explicit DispatchScope(int& depth) : m_dispatchDepth(++depth) {}
        ~DispatchScope() { --m_dispatchDepth; }
        int& m_dispatchDepth;
    };

    static ObjectProperties* Find(std::vector<ObjectProperties>& list, const Entity* object) {
        const auto found = std::ranges::find(list, object, [](const ObjectProperties& subscriber) {
            return subscriber.m_interestedObject.Get();
        });
        return found == list.end() ? nullptr : &*found;
    }

    void ProcessPendingObjects() {
        std::erase_if(m_interestedObjects, [](const ObjectProperties& subscriber) {
            return subscriber.m_isUnsubscribed || !subscriber.m_interestedObject;
        });
        for (const ObjectProperties& pending : m_pendingInterestedObjects) {
            m_interestedObjects.insert(std::ranges::upper_bound(m_interestedObjects, pending.m_priority, {},
                                                                &ObjectProperties::m_priority),
                                       pending);
        }
        m_pendingInterestedObjects.clear();
        m_hasPendingChanges = false;
    }

    std::vector<ObjectProperties> m_interestedObjects; // sorted by priority, then by subscription order
    std::vector<ObjectProperties> m_pendingInterestedObjects;
    bool m_hasPendingChanges = false;
    int m_dispatchDepth = 0;
};

using ObjectLists = std::array<ObjectList, EventNames::Count>;

ObjectLists& Lists() { return Engine::State<ObjectLists>(); }

const Member* GetMethodInfo(const Entity& interestedObject, const BusEventInfo& event) {
    const std::string method = "Event_" + std::string(event.Name);
    const ClassInfo& type = interestedObject.Class();
    const Member* found = type.FindOperation(method, event.Arguments.size());
    if (!found && PQOutput::IsDevelopmentBuild() && !type.HasMember(method))
        PQOutput::LogWarning(std::string(type.Name()) + " subscribes to " + std::string(event.Name) +
                             " but its DESCRIBE does not list " + method);
    return found;
}

} // namespace

void PQEventDispatch::RegisterInterest(const BusEventInfo& event, Entity* interestedObject,
                                       Priority priority) {
    const Member* const method = GetMethodInfo(*interestedObject, event);
    Lists()[event.Index].Add({interestedObject, method ? method->Pointer : nullptr,
                              method ? method->Operation->Call : nullptr, priority});
}

void PQEventDispatch::UnregisterInterest(const BusEventInfo& event, const Entity* uninterestedObject) {
    Lists()[event.Index].Remove(uninterestedObject);
}

void PQEventDispatch::UnregisterAllInterests(const Entity* uninterestedObject) {
    for (ObjectList& list : Lists()) list.Remove(uninterestedObject);
}

void PQEventDispatch::SendEvent(int event, const Argument* arguments) { Lists()[event].Call(arguments); }

} // namespace Zephrun
