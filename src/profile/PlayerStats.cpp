#include "profile/PlayerStats.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "core/values/Wrapping.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/session/MarovoPlugin.h"
#include "runner/character/Team.h"

namespace platform {
const Enumeration& MembersOf(EnumTag<Zephrun::PlayerStats::Stat>) {
    static constexpr Enumeration::Member members[] = {
#define STAT(name) {#name, static_cast<int64_t>(Zephrun::PlayerStats::Stat::name)},
#include "profile/PlayerStats.Stats.inc"
#undef STAT
    };
    static const Enumeration enumeration(members);
    return enumeration;
}
} // namespace platform

namespace Zephrun {

DESCRIBE(PlayerStats, MonoSingleton<PlayerStats>, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad,
         Event_PlayerStateCreated, Event_PlayerStateLoadComplete, Event_StartRunning, Event_ResetRunning,
         Event_ExitTunnel)

namespace {

using Type = CharacterDefines::Type;

constexpr std::string_view Names[] = {
#define STAT(name) #name,
#include "profile/PlayerStats.Stats.inc"
#undef STAT
};
constexpr std::string_view GenericNames[] = {
#define GENERIC_STAT(name) #name,
#include "profile/PlayerStats.GenericStats.inc"
#undef GENERIC_STAT
};
static_assert(std::size(Names) == PlayerStats::StatCount && std::size(GenericNames) == 79);

// A statistic whose period is misspelt would never be reset or saved.
constexpr auto CountOf(std::string_view period) {
    return std::ranges::count_if(Names, [&](std::string_view name) { return name.ends_with(period); });
}
static_assert(CountOf("_TotalProfile") == 44 && CountOf("_TotalDevice") == 13 && CountOf("_Session") == 21);
static_assert(CountOf("_Run") == 89 && CountOf("_Stage") == 27 && CountOf("_BetweenRevives") == 1);

constexpr std::size_t Characters = static_cast<std::size_t>(Type::Crocan) + 1;

// Indices of statistics.
using List = std::vector<uint8_t>;

template <class Predicate>
List Select(Predicate predicate) {
    List list;
    for (std::size_t i = 0; i < std::size(Names); ++i) {
        if (predicate(Names[i])) list.push_back(static_cast<uint8_t>(i));
    }
    return list;
}

List SelectPeriod(std::string_view period) {
    return Select([&](std::string_view name) { return name.ends_with(period); });
}

// Groups of related statistics, derived once from their names.
struct StatLists {
    struct Dependencies {
        List Period; // counted for any character
        std::array<List, Characters> Character;
    };

    std::array<Dependencies, std::size(GenericNames)> Generic;
    // The index of each statistic's per-character variant, if it has one.
    std::array<std::array<std::optional<uint8_t>, Characters>, std::size(Names)> ForCharacter;
    List Run = SelectPeriod("_Run");
    List Stage = SelectPeriod("_Stage");
    List Session = SelectPeriod("_Session");
    List BetweenRevives = SelectPeriod("_BetweenRevives");
    List TotalDevice = SelectPeriod("_TotalDevice");
    List TotalProfile = SelectPeriod("_TotalProfile");

    StatLists() {
        for (std::size_t generic = 0; generic < Generic.size(); ++generic) {
            const std::string start = std::string(GenericNames[generic]) + "_";
            Generic[generic].Period = Select([&](std::string_view name) { return name.starts_with(start); });
            for (std::size_t character = 0; character < Characters; ++character) {
                const std::string own = Prefix(character) + start;
                Generic[generic].Character[character] =
                    Select([&](std::string_view name) { return name.starts_with(own); });
            }
        }
        for (std::size_t stat = 0; stat < std::size(Names); ++stat) {
            for (std::size_t character = 0; character < Characters; ++character) {
                const auto found = std::ranges::find(Names, Prefix(character).append(Names[stat]));
                if (found != std::end(Names))
                    ForCharacter[stat][character] = static_cast<uint8_t>(found - std::begin(Names));
            }
        }
    }

    static std::string Prefix(std::size_t character) {
        return std::string(EnumName(static_cast<Type>(character))) + "_";
    }
};

const StatLists& Lists() {
    static const StatLists lists;
    return lists;
}

int64_t StoredValue(const PlayerState& profile, std::size_t stat) {
    const auto found = profile.Stats.find(Names[stat]);
    return found == profile.Stats.end() ? 0 : found->second;
}

std::string SaveKey(std::size_t stat) { return std::string("StatsProperty_").append(Names[stat]); }
constexpr std::string_view UtilKey = "ZNSDKUtil";

} // namespace

void PlayerStats::OnStart() {
    using Priority = PQEventDispatch::Priority;
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this, Priority::High);
    // Low priority, so that the profile is rebuilt first.
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this, Priority::Low);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this);
    if (MarovoPlugin::Instance().IsLoginSucess()) {
        MarovoSDKUtil::Instance().InitMarovoOrder(
            [stats = Ref<PlayerStats>(this)](const std::string& content) {
                if (stats) stats->SavePayOrder(content);
            });
    }
}

// --- Counting ---

void PlayerStats::IncreaseStatBy(GenericStat stat, int64_t increment) {
    PlayerStats* stats = Instance();
    if (!stats) return;
    const auto add = [&](const List& list) {
        for (const uint8_t statIndex : list)
            stats->m_trackedStats[statIndex] = WrappingAdd(stats->m_trackedStats[statIndex], increment);
    };
    const StatLists::Dependencies& dependencies = Lists().Generic[static_cast<std::size_t>(stat)];
    add(dependencies.Period);
    if (Team::RunningCharacter())
        add(dependencies.Character[static_cast<std::size_t>(Team::Instance()->CurrentCharacterType())]);
}

int64_t PlayerStats::GetStat(Stat stat) {
    const PlayerStats* stats = Instance();
    return stats ? stats->m_trackedStats[static_cast<std::size_t>(stat)] : 0;
}

int64_t PlayerStats::GetStatForCharacter(Stat stat, CharacterDefines::Type character) {
    const auto own =
        Lists().ForCharacter[static_cast<std::size_t>(stat)][static_cast<std::size_t>(character)];
    return own ? GetStat(static_cast<Stat>(*own)) : 0;
}

int64_t PlayerStats::GetStoredStatForCharacter(Stat stat, CharacterDefines::Type character) {
    const auto own =
        Lists().ForCharacter[static_cast<std::size_t>(stat)][static_cast<std::size_t>(character)];
    const PlayerState* profile = PlayerState::Instance();
    return own && profile ? StoredValue(*profile, *own) : 0;
}

void PlayerStats::OnFrame() {
    m_pendingTime += Time::UnscaledDelta();
    if (m_pendingTime <= 0.001f) return;
    const auto milliseconds = static_cast<int64_t>(m_pendingTime * 1000);
    IncreaseStatBy(GenericStat::TimeGameOpen, milliseconds);
    m_pendingTime -= static_cast<float>(milliseconds) / 1000;
}

// --- Periods ---

void PlayerStats::Reset(const std::vector<uint8_t>& statIndices) {
    for (const uint8_t statIndex : statIndices) m_trackedStats[statIndex] = 0;
}
void PlayerStats::ResetStatsPerRun() { Reset(Lists().Run); }
void PlayerStats::ResetStatsPerStage() { Reset(Lists().Stage); }
void PlayerStats::ResetStatsPerSession() { Reset(Lists().Session); }
void PlayerStats::ResetStatsBetweenRevives() { Reset(Lists().BetweenRevives); }

void PlayerStats::Event_StartRunning() {
    Event_ResetRunning();
    IncreaseStatBy(GenericStat::NumberOfRuns, 1);
    IncreaseStatBy(GenericStat::Stages, 1);
}

void PlayerStats::Event_ResetRunning() {
    ResetStatsPerStage();
    ResetStatsPerRun();
    ResetStatsBetweenRevives();
}

void PlayerStats::Event_ExitTunnel() { ResetStatsPerStage(); }

void PlayerStats::OnUsedRevive() {
    IncreaseMarovoRevive();
    ResetStatsBetweenRevives();
    IncreaseStatBy(GenericStat::UsedRevive, 1);
}

void PlayerStats::OnSuspend(bool suspended) {
    if (!suspended && !Telemetry::IsSameSession()) ResetStatsPerSession();
}

// --- Saving and loading ---

void PlayerStats::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    for (const uint8_t statIndex : Lists().TotalDevice)
        propertyList.AddProperty(SaveKey(statIndex), m_trackedStats[statIndex]);
    propertyList.AddProperty(UtilKey, m_UtilContent);
}

void PlayerStats::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    for (std::size_t statIndex = 0; statIndex < StatCount; ++statIndex)
        m_trackedStats[statIndex] = propertyList.AsLong(SaveKey(statIndex));
    if (propertyList.PropertyValid(UtilKey)) {
        m_UtilContent = propertyList.AsString(UtilKey);
        MarovoSDKUtil::Instance().LoadOrderLocal(m_UtilContent);
    }
    GetValuesFromPlayerState();
}

void PlayerStats::Event_PlayerStateCreated(PlayerStateWriter&) { GetValuesFromPlayerState(); }
void PlayerStats::Event_PlayerStateLoadComplete(const PlayerState&) { GetValuesFromPlayerState(); }

void PlayerStats::WriteValuesToPlayerState(PlayerStateWriter& writer) const {
    for (const uint8_t statIndex : Lists().TotalProfile)
        writer.PlayerState.SetStat(Names[statIndex], m_trackedStats[statIndex]);
}

void PlayerStats::GetValuesFromPlayerState() {
    const PlayerState* state = PlayerState::Instance();
    if (!state) return;
    for (const uint8_t statIndex : Lists().TotalProfile) {
        m_trackedStats[statIndex] = StoredValue(*state, statIndex);
    }
}

} // namespace Zephrun
