#pragma once

#include "platform/reflection/Describe.h"
#include "server/codec/PQNetObjectMap.h"

namespace Zephrun {

// The base of every record that travels as JSON. Its table is the one list of what is written and read:
//
//     struct KeepAliveRequest : PQNetSerializableObject<KeepAliveRequest> {
//         REFLECTED_RECORD
//         int32_t m_sessionsSince = 0;
//         bool m_checkForEventRewards = false;
//     };
//     DESCRIBE_RECORD(KeepAliveRequest, m_sessionsSince, m_checkForEventRewards)
//
// The key of `m_name` is "name". A std::optional member may be missing from an answer, and is left out of a
// request while it is empty; any other must be there.
template <class Record>
struct PQNetSerializableObject {
    PQNetObjectMap toObject() const {
        PQNetObjectMap map;
        map.SerializeRecord(Record::s_record, static_cast<const Record*>(this));
        return map;
    }
    // None when the map lacks what the record needs, or holds another kind of value somewhere.
    static std::optional<Record> fromObject(const PQNetObjectMap& map) {
        std::optional<Record> record(std::in_place);
        if (!map.DeserializeRecord(Record::s_record, &*record)) record.reset();
        return record;
    }
};

} // namespace Zephrun
