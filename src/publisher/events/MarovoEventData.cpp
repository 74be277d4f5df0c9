/*
 * Writes the events of the publisher's log as JSON objects. The base AsJson writes the player's
 * data, and each override calls it first and then adds its own fields. Because AsJson is virtual,
 * code that holds only a MarovoEventData reference still gets the whole event.
 */
#include "publisher/events/MarovoEventData.h"

#include "platform/text/Format.h"

namespace Zephrun {

using platform::JsonTree;
using platform::ToText;

// Json() works from this list and AsJson from its own lines, so a new field that both should write
// has to be added in both places.
DESCRIBE_RECORD(MarovoEventData, event_id, server_id, role_id, role_name, role_create_time, role_level,
                party_id, vip_level, vip_remain, svip_remain, history_recharge, vip_type)

JsonTree MarovoEventData::AsJson() const {
    JsonTree json(JsonTree::Kind::Object);
    json.Add("event_id", ToText(event_id));
    // The log takes numbers as text, so a server_id of 1 is written as "1".
    json.Add("server_id", ToText(server_id));
    json.Add("role_id", role_id);
    json.Add("role_name", role_name);
    json.Add("role_create_time", ToText(role_create_time));
    json.Add("role_level", ToText(role_level));
    json.Add("party_id", ToText(party_id));
    json.Add("vip_level", ToText(vip_level));
    json.Add("vip_remain", ToText(vip_remain));
    json.Add("svip_remain", ToText(svip_remain));
    json.Add("history_recharge", ToText(history_recharge));
    // This is a JSON tree and is nested as one, not turned into text.
    json.Add("currency_balance_info", currency_balance_info);
    json.Add("vip_type", ToText(vip_type));
    return json;
}

JsonTree MarovoSessionDurationEventData::AsJson() const {
    // The qualified name runs the base version. Without it, this override would call itself
    // without end.
    JsonTree json = MarovoEventData::AsJson();
    json.Add("session_duration", ToText(session_duration));
    return json;
}

JsonTree MarovoTaskStartEventData::AsJson() const {
    JsonTree json = MarovoEventData::AsJson();
    json.Add("task_id", ToText(task_id));
    json.Add("task_name", task_name);
    json.Add("task_type", ToText(task_type));
    return json;
}

JsonTree MarovoTaskFinishEventData::AsJson() const {
    JsonTree json = MarovoEventData::AsJson();
    json.Add("task_id", ToText(task_id));
    json.Add("task_name", task_name);
    json.Add("step_id", ToText(step_id));
    json.Add("task_used_time", ToText(task_used_time));
    json.Add("task_status", ToText(task_status));
    json.Add("task_type", ToText(task_type));
    return json;
}

JsonTree MarovoFirstPayEventData::AsJson() const {
    JsonTree json = MarovoEventData::AsJson();
    json.Add("iap_id", iap_id);
    // The amount stays in fen: 600 is written as "600", not as 6 yuan.
    json.Add("real_currency_amount", ToText(real_currency_amount));
    json.Add("goods_name", goods_name);
    return json;
}

} // namespace Zephrun
