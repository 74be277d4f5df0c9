/*
 * Turns the event definitions of a data file into dated events without storing the dates: an
 * occurrence is calculated from its kind and its index since the kind's first start. Read() checks
 * and adds a kind. It must have run for all kinds before occurrences are handed out, because these
 * point into m_kinds. Find() gets from an event's id back to its occurrence, ListedAt() searches
 * the indexes around a moment, and DescribeAt() makes the client's answer from that list.
 */
#include "standins/server/EventCalendar.h"

#include "platform/crypto/Crc32.h"
#include "platform/data/DataFile.h"
#include "platform/text/Format.h"
#include "server/codec/PQNetJSONSerializer.h"

namespace Zephrun {

using namespace platform;

namespace {

constexpr int64_t hour = 60 * 60 * 1000;
// The client ignores an event that starts in more than a day, and a daily one opens 14 hours before its
// start.
constexpr int64_t listedBefore = 9 * hour;
constexpr int64_t listedAfter = 12 * hour;

// The id of an event is its number within its kind, then the kind's id in the lowest bits. A message's type
// contains the event's id, shifted by 4 bits, so an id has 27 bits.
constexpr int64_t kindLimit = 32;
// 2^27 ids divided by 32 leave 4,194,304 occurrences for each kind. At one an hour, they last for
// about 478 years.
constexpr int64_t eventIdLimit = int64_t{1} << 27;
constexpr int64_t shortestPeriod = hour; // so that the ids last for centuries

// EventRivals numbers the rivals in steps of 37 from 900,999 at most, so the hundredth has at most
// 904,662. That stays below the account ids, which start at 1,000,000.
constexpr int32_t maxRivals = 100;

// The client hears of an opened event with its next keep-alive, up to 40 minutes later.
constexpr int64_t openedBefore = hour;
// The time zones are up to 14 hours ahead of UTC and up to 12 hours behind it.
constexpr int64_t earliestMidnight = 14 * hour;
constexpr int64_t latestMidnight = 12 * hour;

// Fractions are allowed: 1.5 becomes 5,400,000 milliseconds. A missing attribute gives 0.
int64_t ReadHours(pugi::xml_node node, const char* name) {
    return std::llround(node.attribute(name).as_double() * static_cast<double>(hour));
}

int32_t ReadClass(const DataFile& file, pugi::xml_node event) {
    constexpr std::string_view names[] = {"Progress", "Ranking", "Daily", "Global"}; // as in EventType
    const std::string_view name = event.attribute("class").value();
    const auto found = std::ranges::find(names, name);
    if (found == std::end(names)) file.Fail(event, Format("There is no class of events \"{0}\"", name));
    return static_cast<int32_t>(found - names);
}

// Neighbouring elements with the same threshold are prizes of one reward.
void ReadReward(const DataFile& file, pugi::xml_node node, std::vector<EventRewardDef>& rewards) {
    const int32_t threshold = node.attribute("at").as_int();
    const int32_t previous = rewards.empty() ? 0 : rewards.back().m_threshold;
    RewardDef prize;
    prize.m_productId = node.attribute("product").value();
    prize.m_quantity = node.attribute("quantity").as_int();
    if (threshold <= 0 || threshold < previous || prize.m_productId.empty() || prize.m_quantity <= 0)
        file.Fail(node, "A reward needs a rising threshold, a product and a quantity");
    // The first threshold is above 0, so the first element always creates a reward. Thresholds of
    // 100, 100 and 200 give two rewards, the first with two prizes.
    if (threshold > previous) rewards.emplace_back().m_threshold = threshold;
    rewards.back().m_rewardList.push_back(std::move(prize));
}

// Reads the attributes that are present, and adds the rewards and parameters.
void ReadDefinition(const DataFile& file, pugi::xml_node node, EventDef& definition) {
    const std::pair<const char*, std::string EventDef::*> texts[] = {
        {"title", &EventDef::m_title},          {"info", &EventDef::m_info},
        {"banner", &EventDef::m_bannerImage},   {"criterion", &EventDef::m_scoringStat},
        {"lineUp", &EventDef::m_specialLineUp}, {"character", &EventDef::m_requiredCharacter},
    };
    const std::pair<const char*, int32_t EventDef::*> numbers[] = {
        {"cost", &EventDef::m_cost},
        {"level", &EventDef::m_requiredXP},
        {"promoted", &EventDef::m_rankUpThreshold},
    };
    // An absent attribute leaves the field alone, so a variant keeps the event's value.
    for (const auto& [name, field] : texts)
        if (const pugi::xml_attribute value = node.attribute(name)) definition.*field = value.value();
    for (const auto& [name, field] : numbers)
        if (const pugi::xml_attribute value = node.attribute(name)) definition.*field = value.as_int();
    for (const pugi::xml_node parameter : node.children("parameter")) {
        EventParamPair& pair = definition.m_params.emplace_back();
        pair.m_key = parameter.attribute("key").value();
        pair.m_value = parameter.attribute("value").value();
    }
    // A variant's rewards follow those it has copied from the event, so their thresholds must
    // continue from there.
    for (const pugi::xml_node reward : node.children("progressReward"))
        ReadReward(file, reward, definition.m_progressRewards);
    for (const pugi::xml_node reward : node.children("rankingReward"))
        ReadReward(file, reward, definition.m_rewards);
    if (definition.m_type == EventDef::Global && !definition.m_progressRewards.empty())
        definition.m_globalProgressTarget = definition.m_progressRewards.back().m_threshold;
}

} // namespace

EventDef::EventState EventCalendar::Occurrence::StateAt(int64_t now) const {
    return now < Opens ? EventDef::Inactive : now < Closes ? EventDef::Open : EventDef::Closed;
}

// Counts from Start and not from Opens, so it stays 0 while an event is only open early, and 1
// while it is still open after its end. Read() has made sure that the length is not 0.
double EventCalendar::Occurrence::Elapsed(int64_t now) const {
    return std::clamp(static_cast<double>(now - Start) / static_cast<double>(End - Start), 0.0, 1.0);
}

std::vector<EventRewardDef> EventCalendar::Occurrence::RewardsIn(int32_t league) const {
    // A copy, because all leagues share the variant. With a growth of 0.25, a prize of 10 becomes
    // 10 * (1 + 0.25 * 2) = 15 in league 2.
    std::vector<EventRewardDef> rewards = Variant->m_rewards;
    for (EventRewardDef& reward : rewards)
        for (RewardDef& prize : reward.m_rewardList)
            prize.m_quantity =
                static_cast<int32_t>(std::lround(prize.m_quantity * (1 + Kind->PrizeGrowth * league)));
    return rewards;
}

void EventCalendar::Read(const DataFile& file, pugi::xml_node event) {
    Kind kind;
    kind.Id = event.attribute("id").as_int();
    if (kind.Id <= 0 || kind.Id >= kindLimit || std::ranges::count(m_kinds, kind.Id, &Kind::Id) > 0)
        file.Fail(event, Format("An event needs an id of its own from 1 to {0}", kindLimit - 1));
    kind.FirstStart = ReadHours(event, "start");
    kind.Period = ReadHours(event, "period");
    kind.Length = ReadHours(event, "length");
    if (kind.FirstStart < 0 || kind.Period < shortestPeriod || kind.Length <= 0 || kind.Length > kind.Period)
        file.Fail(event, "An event needs a period of at least an hour, and a length that fits into it");
    kind.PrizeGrowth = event.attribute("prizeGrowth").as_double();
    kind.TopLeagueInfo = event.attribute("topLeagueInfo").value();
    if (kind.PrizeGrowth < 0) file.Fail(event, "A higher league cannot have lower prizes");

    EventDef definition;
    definition.m_type = ReadClass(file, event);
    definition.m_displaySlot = static_cast<int32_t>(m_kinds.size());
    // Must come before the loop below, so that each variant starts as a copy of the whole event,
    // wherever its element stands.
    ReadDefinition(file, event, definition);
    for (const pugi::xml_node node : event.children()) {
        const std::string_view name = node.name();
        if (name == "variant") {
            ReadDefinition(file, node, kind.Variants.emplace_back(definition));
        } else if (name == "rivals") {
            kind.Rivals = {node.attribute("count").as_int(), node.attribute("lowest").as_llong(),
                           node.attribute("highest").as_llong()};
            // EventRivals divides by the lowest score, so it must be above 0.
            const auto& [count, lowest, highest] = kind.Rivals;
            if (count <= 0 || count > maxRivals || lowest <= 0 || highest < lowest)
                file.Fail(node, Format("Rivals need a count up to {0}, and a lowest and a highest score",
                                       maxRivals));
        } else if (name == "others") {
            kind.OthersProgress = node.attribute("progress").as_llong();
        } else if (name == "band") {
            kind.Bands.push_back({node.attribute("percent").as_int(), node.attribute("score").as_llong()});
        } else if (name != "parameter" && name != "progressReward" && name != "rankingReward") {
            file.Fail(node, Format("An event has no element \"{0}\"", name));
        }
    }
    // At least one variant has to exist, because OccurrenceOf() divides by their number.
    if (kind.Variants.empty()) kind.Variants.push_back(std::move(definition));
    m_kinds.push_back(std::move(kind));
}

EventCalendar::Occurrence EventCalendar::OccurrenceOf(const Kind& kind, int64_t index) {
    Occurrence event;
    event.Kind = &kind;
    event.Variant = &kind.Variants[index % std::ssize(kind.Variants)];
    // Kind 5 at index 3 gets 3 * 32 + 5 = 101, and Find() reverses this: 101 % 32 = 5 and 101 / 32
    // = 3.
    event.EventId = static_cast<int32_t>(index * kindLimit + kind.Id);
    event.Start = kind.FirstStart + index * kind.Period;
    event.End = event.Start + kind.Length;
    const bool isDaily = event.Variant->m_type == EventDef::Daily;
    // A daily event of 24 hours from midnight UTC opens at 10:00 on the day before and closes at
    // 12:00 on the day after, so it is open for 50 hours.
    event.Opens = event.Start - (isDaily ? earliestMidnight : openedBefore);
    event.Closes = event.End + (isDaily ? latestMidnight : 0);
    return event;
}

std::optional<EventCalendar::Occurrence> EventCalendar::Find(int32_t eventId) const {
    const auto kind = std::ranges::find(m_kinds, eventId % kindLimit, &Kind::Id);
    if (eventId <= 0 || eventId >= eventIdLimit || kind == m_kinds.end()) return {};
    return OccurrenceOf(*kind, eventId / kindLimit);
}

std::vector<EventCalendar::Occurrence> EventCalendar::ListedAt(int64_t now) const {
    std::vector<Occurrence> listed;
    for (const Kind& kind : m_kinds) {
        // The earliest start that can still matter, if every kind closed as late as a daily one.
        // So the loop may begin too early but not too late, and it skips what is over.
        const int64_t earliestStart = now - listedAfter - latestMidnight - kind.Length;
        // Before the first start, max() keeps the index at 0. Take a daily kind of 24 hours that
        // starts at hour 0, and let it be hour 100: (100 - 12 - 12 - 24) / 24 = 2. Event 2 closed
        // at hour 84 and is skipped, 3 and 4 are open, and 5, which opens at hour 106, is the last
        // one listed.
        int64_t index = std::max<int64_t>((earliestStart - kind.FirstStart) / kind.Period, 0);
        for (;; ++index) {
            const Occurrence event = OccurrenceOf(kind, index);
            if (event.Closes + listedAfter <= now) continue;
            if (event.Opens > now + listedBefore) break;
            listed.push_back(event);
            if (event.Opens > now) break;
        }
    }
    return listed;
}

EventsFetchResponse EventCalendar::DescribeAt(int64_t now) const {
    EventsFetchResponse response;
    std::string text;
    for (const Occurrence& event : ListedAt(now)) {
        EventDef& definition = response.m_events.emplace_back(*event.Variant);
        definition.m_eventId = event.EventId;
        definition.m_state = event.StateAt(now);
        definition.m_startTimeUTC = event.Start;
        definition.m_endTimeUTC = event.End;
        text += PQNetJSONSerializer::Encode(definition.toObject());
    }
    // The encoded definitions contain the state but not `now`, so the hash stays the same until
    // the list or a state changes.
    response.m_eventsHash = text.empty() ? "none" : ToText(Crc32(text), "X8");
    return response;
}

} // namespace Zephrun
