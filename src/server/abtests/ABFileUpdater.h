#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/text/DateTime.h"

namespace Zephrun {

// Fetches the A/B-test file of the player's group (the cohort) after each login, and applies it again when
// one of its overrides expires. A local copy serves when the download fails.
class ABFileUpdater : public MonoSingleton<ABFileUpdater> {
    REFLECTED
public:
    // In the data folder.
    static constexpr std::string_view FileName = "LocalABTest";

    static Routine RequestFileFromServer(std::string baseURL, std::string cohort);
    // Applies the local copy. Without one, the overrides are removed.
    static void GetLocalABFile();
    // Returns true once a file has been downloaded.
    static bool IsUpToDate();

protected:
    void OnFrame() override;

private:
    static std::string LocalPath();
    static void ApplyFile(std::string_view bytes);
};

} // namespace Zephrun
