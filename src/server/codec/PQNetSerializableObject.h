#pragma once

#include "platform/reflection/Describe.h"
#include "server/codec/PQNetObjectMap.h"

namespace Zephrun {

// Base class of every record that is sent as JSON. DESCRIBE_RECORD lists the members to write and read:
//
//     struct KeepAliveRequest : PQNetSerializableObject<KeepAliveRequest> {
//         REFLECTED_RECORD
//         int32_t m_sessionsSince = 0;
//         bool m_checkForEventRewards = false;
//     };
//     DESCRIBE_RECORD(KeepAliveRequest, m_sessionsSince, m_checkForEventRewards)
//
// The JSON key of `m_name` is "name". A std::optional member may be missing from a response, and is omitted
// from a request if it is empty. All other members are required.
template <class Record>
struct PQNetSerializableObject {
    PQNetObjectMap toObject() const {
        PQNetObjectMap map;
        map.SerializeRecord(Record::s_record, static_cast<const Record*>(this));
        return map;
    }
    // Returns nullopt if a required member is missing or any member has the wrong type.
    static std::optional<Record> fromObject(const PQNetObjectMap& map) {
        std::optional<Record> record(std::in_place);
        if (!map.DeserializeRecord(Record::s_record, &*record)) record.reset();
        return record;
    }
};

} // namespace Zephrun
