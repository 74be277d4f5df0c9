// The profile of a long-time player: 1,500 values and 100 or more transactions waiting for upload. It is
// saved to a RAM disk, so that the time to flush a real disk is excluded.
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Object.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include <functional>
#include <unordered_map>

namespace {

using namespace Zephrun;

// Plays during a save. The store is busy then, so the thousands of runs are not saved one by one.
class PlaysDuringSave : public Component {
    REFLECTED
public:
    std::function<void()> m_play;

private:
    void Event_OnPropertyStoreSave(PQPropertyList&) {
        if (const auto play = std::exchange(m_play, {})) play();
    }
};
DESCRIBE(PlaysDuringSave, Component, Event_OnPropertyStoreSave)

struct Player {
    explicit Player(int64_t pendingTransactions = 100) {
        Files::SetDataFolder(m_folder.Path());
        SettingsFile::Load(SOURCE_FOLDER "/data/settings.xml");
        m_engine.RunFrame(0);
        PQPropertyStore::Load();

        PlayerStateWriter writer("years of play");
        for (int i = 0; i < 1'400; ++i) writer.PlayerState.AddToInventory("item " + std::to_string(i), 1);
        writer.Dispose();
        m_manager.OnSeverTransactionUploadComplete(2, 1);
        PlaysDuringSave& runs = Object::Make("runs").Add<PlaysDuringSave>();
        PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, &runs);
        runs.m_play = [&] {
            for (int64_t i = 0; i < pendingTransactions; ++i) Earn();
        };
        PQPropertyStore::Save();
    }
    ~Player() { Files::SetDataFolder({}); }

    void Earn() {
        PlayerStateWriter writer("End of Run");
        writer.PlayerState.AddRings(1);
        writer.PlayerState.AddXP(1);
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsBanked, 1);
        writer.Dispose();
    }

    Engine m_engine;
    TestFolder m_folder{"/dev/shm"};
    PlayerStateManager& m_manager = Object::Make("profile").Add<PlayerStateManager>();
    PlayerStats& m_stats = Object::Make("statistics").Add<PlayerStats>();
};

// The most transactions are those of a player who has been offline for months.
void CommitWithSave(benchmark::State& state) {
    Player player(state.range(0));
    for (auto _ : state) {
        player.Earn();
        state.PauseTiming();
        player.m_manager.OnSeverTransactionUploadComplete(1, 2);
        state.ResumeTiming();
    }
    state.counters["values"] =
        static_cast<double>(player.m_manager.CurrentDictionary().getDictionary().size());
    state.counters["pending"] = static_cast<double>(player.m_manager.PlayerStateDataTransactions().size());
}
BENCHMARK(CommitWithSave)->Arg(100)->Arg(1'000)->Arg(5'000)->Unit(benchmark::kMillisecond);

// Encodes the profile as it is sent to the server.
void EncodeProfile(benchmark::State& state) {
    const Player player;
    const auto pairs =
        PlayerStateDictionary::ToPlayerStateDataDictionary(player.m_manager.CurrentDictionary());
    for (auto _ : state) benchmark::DoNotOptimize(PQNetJSONSerializer::Encode(pairs.toObject()));
}
void EncodeProfileWithNlohmann(benchmark::State& state) {
    const Player player;
    const auto pairs =
        PlayerStateDictionary::ToPlayerStateDataDictionary(player.m_manager.CurrentDictionary());
    for (auto _ : state) {
        nlohmann::json list = nlohmann::json::array();
        for (const PlayerStateDataPair& pair : *pairs.m_playerStateData)
            list.push_back({{"k", pair.m_k}, {"v", pair.m_v}});
        benchmark::DoNotOptimize(nlohmann::json{{"playerStateData", std::move(list)}}.dump());
    }
}
BENCHMARK(EncodeProfile)->Unit(benchmark::kMicrosecond);
BENCHMARK(EncodeProfileWithNlohmann)->Unit(benchmark::kMicrosecond);

void CountStatistic(benchmark::State& state) {
    // The worst case: one event updates five general statistics and four of the running character.
    using enum CharacterDefines::Type;
    Player player;
    Object& character = Object::Make("character");
    character.Add<Character>();
    Object::Make("team").Add<Team>().InitialiseCharacters({nullptr, &character, nullptr},
                                                          {Velko, Pella, Brakka});
    for (auto _ : state) PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::DistanceRun, 1);
}
BENCHMARK(CountStatistic);

// Baseline: the derived statistics in a map keyed by name.
void CountInMapOfNames(benchmark::State& state) {
    std::unordered_map<std::string, int64_t> statistics;
    for (auto _ : state) {
        for (const char* period : {"_Run", "_Session", "_TotalDevice", "_TotalProfile", "_Stage"})
            ++statistics[std::string("DistanceRun") + period];
        for (const char* period : {"_Run", "_Session", "_TotalDevice", "_TotalProfile"})
            ++statistics[std::string("Pella_DistanceRun") + period];
    }
}
BENCHMARK(CountInMapOfNames);

} // namespace
