/*
 * Loads the advert configuration through ZNSDK, turns its JSON into positions with a rank and an
 * interval, and hands these to the logic of their type. InitData sends the request. A usable
 * answer goes through ReadConfiguration and UpdataADPosition and then sets AdInit, while a bad one
 * leads to a limited number of retries. StartFetch polls AdInit and the session, so it may be
 * started before the configuration is there. The SDK's later reports enter at OnAdCallBack and are
 * passed on by advert type.
 */
#include "publisher/adverts/MarovoSDKAD.h"

#include "platform/text/Parse.h"
#include "publisher/adverts/MarovoADBannerLogic.h"
#include "publisher/adverts/MarovoADInterstitialLogic.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNUtil.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

DESCRIBE(MarovoSDKAD, MarovoMoveBehaviourSingleton<MarovoSDKAD>)

namespace {

// The wait before a failed request for the configuration is repeated. With AdLoadAgainTimes at 5
// there are up to six requests, and the last comes at least five minutes after the first.
constexpr float secondsToNextRequest = 60;
// Used for a position that has no entry in `interval_configs`.
constexpr int32_t DefualtInterval = 60; // seconds
// How long the player must have played before the first interstitial, in seconds.
constexpr float playTimeInSecondSession = 120;
// Replaces the limit above once the session number is greater than 1.
constexpr float playTimeLater = 180;

// Maps an advert type to the singleton that handles it. Other types, such as native, give null, so
// a caller whose type comes from the SDK or the configuration must check the result.
MarovoADLogic* LogicOf(ZNADPositionEnum type) {
    switch (type) {
    case ZNADPositionEnum::reward:
        return &MarovoADRewardLogic::Instance();
    case ZNADPositionEnum::banner:
        return &MarovoADBannerLogic::Instance();
    case ZNADPositionEnum::interstitial:
        return &MarovoADInterstitialLogic::Instance();
    default:
        return nullptr;
    }
}
// Each type listed here needs a case in LogicOf, because Init and UpdataADPosition use the result
// for these types without a null check.
constexpr ZNADPositionEnum typesWithLogic[] = {ZNADPositionEnum::reward, ZNADPositionEnum::banner,
                                               ZNADPositionEnum::interstitial};

// Gives nothing if ParseNumber cannot read the text under the key. The callers then either take 0
// or skip the entry.
template <class T>
std::optional<T> NumberOf(const JsonTree& json, std::string_view key) {
    return ParseNumber<T>(json.Text(key));
}

} // namespace

void MarovoSDKAD::Init() {
    for (const ZNADPositionEnum type : typesWithLogic) LogicOf(type)->Owner().SetParent(&Owner());
}

void MarovoSDKAD::InitData() {
    // InitOnces is true until the first call, and the exchange clears it in the same step. A
    // second call therefore neither sends another request nor sets the listener again.
    if (!std::exchange(InitOnces, false)) return;
    RequestConfiguration();
    ZNSDK::Instance().SetAdListener([](const std::string& message) { Instance().OnAdCallBack(message); });
}

// --- The configuration ---

void MarovoSDKAD::RequestConfiguration() {
    // The listeners look up Instance() when the answer comes, so they hold no pointer to this
    // object.
    ZNSDK::Instance().initAd(
        "1", [](const std::string& message) { Instance().OnLoadAdSuccess(message); },
        [](const std::string& message) { Instance().OnLoadAdFail(message); });
}

void MarovoSDKAD::OnLoadAdSuccess(const std::string& message) {
    if (AdInit) return; // a second answer would add every position twice
    std::optional<Configuration> configuration = ReadConfiguration(message);
    // An answer that arrived but cannot be used counts as a failure and takes up one of the
    // retries.
    if (!configuration) return OnLoadAdFail(message);
    UpdataADPosition(*std::move(configuration));
    // Set last, because StartFetch takes it as the sign that the logics have their positions.
    AdInit = true;
}

void MarovoSDKAD::OnLoadAdFail(const std::string&) {
    // The count is tested before it drops, so 5, 4, 3, 2 and 1 start a retry and 0 does not.
    if (AdLoadAgainTimes-- > 0) StartRoutine(WaitToLogin());
}

Routine MarovoSDKAD::WaitToLogin() {
    co_await Seconds(secondsToNextRequest);
    // The configuration may have been loaded during the wait, and then no request is needed.
    if (!AdInit) RequestConfiguration();
}

// Returns nothing if the answer as a whole is unusable: no JSON, a `message` other than "success",
// no filled `data` array, or a `priority_configs` that is present but no array. A result without
// positions, when no entry is in its period, still counts as loaded.
std::optional<MarovoSDKAD::Configuration> MarovoSDKAD::ReadConfiguration(const std::string& message) {
    using Kind = JsonTree::Kind;
    const std::optional<JsonTree> answer = ZNUtil::JSONParse(message);
    if (!answer || answer->Text("message") != "success") return {};
    const JsonTree* const data = answer->Find("data");
    const JsonTree* const priorities = answer->Find("priority_configs");
    const JsonTree* const intervals = answer->Find("interval_configs");
    if (!data || data->GetKind() != Kind::Array || data->Members().empty()) return {};
    if (priorities && priorities->GetKind() != Kind::Array) return {};

    Configuration configuration;
    // Read once, so that the entries are all compared with the same moment.
    const int64_t now = ZNUtil::NowTimestampSecond();
    for (const JsonTree::Member& entry : data->Members()) {
        const int64_t start = NumberOf<int64_t>(entry.Value, "start_time").value_or(0);
        const int64_t end = NumberOf<int64_t>(entry.Value, "end_time").value_or(0);
        // Both ends belong to the period. With `now` at 1000, an entry from 900 to 1000 is used
        // and one that starts at 1001 is not. An unreadable `end_time` becomes 0, which leaves the
        // entry out.
        if (start <= now && now <= end) ReadPositions(entry.Value, configuration);
    }
    if (priorities) ReadPriorities(*priorities, configuration);
    // Intervals of another kind are ignored and the defaults apply, whereas priorities of the
    // wrong kind reject the whole answer.
    if (intervals && intervals->GetKind() == Kind::Array) ReadIntervals(*intervals, configuration);
    return configuration;
}

// The positions are JSON inside a text.
void MarovoSDKAD::ReadPositions(const JsonTree& entry, Configuration& configuration) {
    const std::optional<JsonTree> positions = ZNUtil::JSONParse(entry.Text("ad_position"));
    if (!positions || positions->GetKind() != JsonTree::Kind::Object) return;
    for (const JsonTree::Member& member : positions->Members()) {
        // A member that Read refuses is left out without affecting the others.
        if (auto position = MarovoADPosition::Read(member.Name, member.Value, Time::Real()))
            configuration.Positions.push_back(*std::move(position));
    }
}

void MarovoSDKAD::ReadPriorities(const JsonTree& list, Configuration& configuration) {
    for (const JsonTree::Member& entry : list.Members()) {
        const int32_t type = NumberOf<int32_t>(entry.Value, "ad_type").value_or(0);
        const JsonTree* const ranks = entry.Value.Find("priority");
        if (!ranks || ranks->GetKind() != JsonTree::Kind::Array) continue;
        for (const JsonTree::Member& rank : ranks->Members()) {
            const int32_t sort = NumberOf<int32_t>(rank.Value, "sort").value_or(0);
            const int32_t subType = NumberOf<int32_t>(rank.Value, "sub_type").value_or(0);
            const auto [known, isNew] = configuration.Priorities.emplace(std::pair(type, subType), sort);
            // The smallest rank wins if a type and sub type occur more than once: 4 and then 2
            // leaves 2. A `sort` that cannot be read takes part as 0.
            if (!isNew) known->second = std::min(known->second, sort);
        }
    }
}

void MarovoSDKAD::ReadIntervals(const JsonTree& list, Configuration& configuration) {
    for (const JsonTree::Member& entry : list.Members()) {
        const std::optional<int32_t> interval = NumberOf<int32_t>(entry.Value, "interval");
        if (!entry.Value.Find("ad_position") || !interval) continue;
        const auto [known, isNew] =
            configuration.Intervals.emplace(std::string(entry.Value.Text("ad_position")), *interval);
        // Here the largest value wins, so 30 and 90 seconds for one position leave 90, whatever
        // their order.
        if (!isNew) known->second = std::max(known->second, *interval);
    }
}

void MarovoSDKAD::UpdataADPosition(Configuration configuration) {
    for (MarovoADPosition& position : configuration.Positions) {
        const auto interval = configuration.Intervals.find(position.AdPositionId);
        const auto rank =
            configuration.Priorities.find({static_cast<int32_t>(position.PositionType), position.SubType});
        // Must come before the move below, which gives the position away.
        position.SetPriorityAndInterval(
            static_cast<float>(interval == configuration.Intervals.end() ? DefualtInterval
                                                                         : interval->second),
            rank == configuration.Priorities.end() ? MarovoADPosition::DefualtSort : rank->second);
        // A position whose type has no logic is dropped here.
        if (MarovoADLogic* const logic = LogicOf(position.PositionType))
            logic->AddADPosition(std::move(position));
    }
    // Sorting waits until the positions have all been added and have their ranks.
    for (const ZNADPositionEnum type : typesWithLogic) LogicOf(type)->SortADPositionPriority();
}

// --- Fetching ---

Routine MarovoSDKAD::StartFetch(bool haveBanner, bool haveInterstitial, bool haveReward, float waitTime,
                                bool banner, int32_t bannerWidth, int32_t bannerHeight) {
    const MarovoSDKUtil& session = MarovoSDKUtil::Instance();
    co_await NextFrame();
    while (!AdInit) co_await Seconds(waitTime);
    // Rewarded adverts need only the configuration, so neither the session nor the play time holds
    // them back.
    if (haveReward) MarovoADRewardLogic::Instance().FetchAd();
    while (!session.InitSession()) co_await Seconds(waitTime);
    // The play time must exceed the limit. With a limit of 120 and a `waitTime` of 5, a check at
    // exactly 120 waits once more.
    const float playTime = session.Session() <= 1 ? playTimeInSecondSession : playTimeLater;
    while (session.GameTime() <= playTime) co_await Seconds(waitTime);
    // Set one wait ahead of the fetch, so that the size is in place when FetchAd runs.
    if (haveBanner) MarovoADBannerLogic::Instance().SetBannerSize(banner, bannerWidth, bannerHeight);
    co_await Seconds(waitTime);
    if (haveBanner) MarovoADBannerLogic::Instance().FetchAd();
    if (haveInterstitial) MarovoADInterstitialLogic::Instance().FetchAd();
}

void MarovoSDKAD::OnAdCallBack(const std::string& message) {
    const std::optional<JsonTree> report = ZNUtil::JSONParse(message);
    const auto type = report ? ZNUtil::GetZNADPositionEnum(report->Text("ad_type")) : std::nullopt;
    MarovoADLogic* const logic = type ? LogicOf(*type) : nullptr;
    // A logic is found only if the report could be read and its type is known, so `*report` holds
    // a value here. Other reports are dropped.
    if (logic) logic->OnAdCallBack(*report);
}

} // namespace Zephrun
