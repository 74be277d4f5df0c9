// Saves a profile of 1,000 keys. It uses a RAM disk, so that the time to flush a real disk is excluded.
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Object.h"
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include <fstream>

namespace {

using namespace Zephrun;

// Both benchmarks save these names, and build them before the loop so that joining strings is not
// timed.
std::vector<std::string> ThousandNames() {
    std::vector<std::string> names;
    for (int i = 0; i < 1'000; ++i) names.push_back("PlayerStats_Statistic" + std::to_string(i));
    return names;
}

class Profile : public Component {
    REFLECTED
public:
    std::vector<std::string> m_names;

private:
    // Nothing here calls this directly. The benchmark registers the profile for the event of this
    // name, and the handler then adds every name with the same value.
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
        for (const std::string& name : m_names) propertyList.AddProperty(name, 123456);
    }
};
DESCRIBE(Profile, Component, Event_OnPropertyStoreSave)

void SaveThousandKeys(benchmark::State& state) {
    Engine engine;
    // Declared before the loop and kept to the end of the function, since each save writes into
    // it.
    const TestFolder folder("/dev/shm");
    Files::SetDataFolder(folder.Path());
    SettingsFile::Load(SOURCE_FOLDER "/data/settings.xml");
    Profile& profile = Object::Make("profile").Add<Profile>();
    // Has to be filled before the first save, or the handler would add nothing.
    profile.m_names = ThousandNames();
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, &profile);
    for (auto _ : state) PQPropertyStore::Save();
    // The setting outlives this function but the folder's object does not, so a later benchmark in
    // the same process must not inherit the path.
    Files::SetDataFolder({});
}
BENCHMARK(SaveThousandKeys)->Unit(benchmark::kMillisecond);

// Baseline: one JSON file, without encryption or a backup.
void SaveThousandKeysWithNlohmann(benchmark::State& state) {
    const TestFolder folder("/dev/shm");
    const std::vector<std::string> names = ThousandNames();
    for (auto _ : state) {
        // Built anew in each iteration, as the handler above also adds its properties one by one.
        // The keys are kept sorted, so each insertion includes a search.
        nlohmann::json profile;
        for (const std::string& name : names) profile[name] = 123456;
        // The stream is a temporary that closes at the end of the statement, so writing out its
        // buffer is timed too. Each iteration replaces the previous file.
        std::ofstream(folder / "save.json") << profile.dump();
    }
}
BENCHMARK(SaveThousandKeysWithNlohmann)->Unit(benchmark::kMillisecond);

} // namespace
