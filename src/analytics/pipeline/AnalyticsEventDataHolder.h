#pragma once

#include "core/json/JSONHashtable.h"

#include <limits>
#include <vector>

namespace Zephrun {

// An event in a queue: its data, and how often posting it has failed. Only the data is encoded.
class AnalyticsEventDataHolder : public JSONObjectPooled<AnalyticsEventDataHolder> {
public:
    static JSONPtr<AnalyticsEventDataHolder> Create(JSONPtr<IJsonObject> data, int32_t eventAttempts = 0) {
        JSONPtr<AnalyticsEventDataHolder> holder = Spawn();
        holder->m_data = std::move(data);
        holder->m_eventAttempts = eventAttempts;
        return holder;
    }

    int32_t EventAttempts() const { return m_eventAttempts; }
    void IncreaseEventAttempts() {
        if (m_eventAttempts < std::numeric_limits<int32_t>::max()) ++m_eventAttempts; // it may be from a file
    }

    void Encode(std::string& builder) const override { EncodeNode(m_data.get(), builder); }
    JSONPtr<IJsonObject> Clone() const override { return Create(CloneNode(m_data.get()), m_eventAttempts); }

protected:
    void Reset() override { m_data.reset(); }

private:
    JSONPtr<IJsonObject> m_data;
    int32_t m_eventAttempts = 0;
};

using AnalyticsBatch = std::vector<JSONPtr<AnalyticsEventDataHolder>>;

} // namespace Zephrun
