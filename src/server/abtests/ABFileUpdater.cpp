#include "server/abtests/ABFileUpdater.h"

#include "core/time/PQTime.h"
#include "platform/files/Files.h"
#include "platform/net/HttpRequest.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Guarded.h"
#include "server/abtests/ABFileParser.h"

namespace Zephrun {

using namespace platform;

DESCRIBE(ABFileUpdater, MonoSingleton<ABFileUpdater>)

namespace {

// Reading the file takes many times its own size in memory.
constexpr std::size_t MaxFileSize = 1024 * 1024;

struct ABUpdateState {
    std::optional<DateTime> TimeToUpdate; // when the next override expires
    bool IsUpToDate = false;
};

ABUpdateState& UpdateState() { return Engine::State<ABUpdateState>(); }

std::string ABTestAddress(const std::string& baseURL, const std::string& cohort) {
    std::string address;
    for (const char character : baseURL + cohort + ".json") {
        if (character == ' ')
            address.append("%20");
        else
            address.push_back(character);
    }
    return address;
}

} // namespace

bool ABFileUpdater::IsUpToDate() { return UpdateState().IsUpToDate; }

std::string ABFileUpdater::LocalPath() { return Files::DataFolder().append("/").append(FileName); }

Routine ABFileUpdater::RequestFileFromServer(std::string baseURL, std::string cohort) {
    if (!ABFileParser::HasKey()) co_return;
    if (cohort.empty()) {
        GetLocalABFile();
        co_return;
    }
    HttpRequest request = HttpRequest::Get(ABTestAddress(baseURL, cohort));
    request.SetMaxResponse(MaxFileSize);
    request.Send();
    while (!request.IsFinished()) co_await NextFrame();
    if (request.StatusCode() < 200 || request.StatusCode() >= 300) {
        GetLocalABFile();
        co_return;
    }
    // The overrides also apply if the device cannot store them.
    RunGuarded("ABFileUpdater.RequestFileFromServer",
               [&] { Files::WriteWhole(LocalPath(), request.Body()); });
    ApplyFile(request.Body());
    UpdateState().IsUpToDate = true;
}

void ABFileUpdater::GetLocalABFile() {
    if (const std::optional<std::string> bytes = Files::ReadWhole(LocalPath()))
        ApplyFile(*bytes);
    else
        UpdateState().TimeToUpdate = ABTesting::SetOverrides(std::nullopt);
}

void ABFileUpdater::ApplyFile(std::string_view bytes) {
    UpdateState().TimeToUpdate = ABTesting::SetOverrides(ABFileParser::ParseABTestFile(bytes));
}

void ABFileUpdater::OnFrame() {
    MonoSingleton::OnFrame();
    std::optional<DateTime>& timeToUpdate = UpdateState().TimeToUpdate;
    if (timeToUpdate && *timeToUpdate <= PQTime::Now()) timeToUpdate = ABTesting::ApplyAllOverrides();
}

} // namespace Zephrun
