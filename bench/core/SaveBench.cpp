// Saving a profile of 1,000 keys, in memory so that the disk's own flush does not count.
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Object.h"
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Zephrun;

class Profile : public Component {
    REFLECTED
public:
    std::vector<std::string> m_names;

private:
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
        for (const std::string& name : m_names) propertyList.AddProperty(name, 123456);
    }
};
DESCRIBE(Profile, Component, Event_OnPropertyStoreSave)

void SaveThousandKeys(benchmark::State& state) {
    Engine engine;
    const TestFolder folder("/dev/shm");
    Files::SetDataFolder(folder.Path());
    SettingsFile::Load(SOURCE_FOLDER "/data/settings.xml");
    Profile& profile = Object::Make("profile").Add<Profile>();
    for (int i = 0; i < 1'000; ++i) profile.m_names.push_back("PlayerStats_Statistic" + std::to_string(i));
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, &profile);
    for (auto _ : state) PQPropertyStore::Save();
    Files::SetDataFolder({});
}
BENCHMARK(SaveThousandKeys)->Unit(benchmark::kMillisecond);

} // namespace
