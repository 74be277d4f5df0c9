#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "server/ServerDispatch.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

#include <filesystem>

namespace {

using namespace Zephrun;

class ProfileConflict : public GameTest {
protected:
    static void AddRings(int32_t count) {
        PlayerStateWriter writer("A prize");
        writer.PlayerState.AddRings(count);
        writer.Dispose();
    }
    void WaitForUpload() {
        RunUntil([] {
            return ServerDispatch::IsServerOnline() &&
                   !PlayerStateManager::Instance()->HasTransactionsPending();
        });
    }
    static bool IsAsked() {
        return DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::cloud_conflict);
    }
    // Uploads 7,100 rings, and then continues from an older save with 100 rings that were not uploaded.
    void CauseConflict() {
        const TestFolder older;
        AddRings(100);
        CopySave(DataFolder().Path(), older.Path());
        AddRings(7000);
        WaitForUpload();
        CopySave(older.Path(), DataFolder().Path());
        RestartAfterKill();
    }
    // The server's accounts are in a folder, which stays.
    static void CopySave(const std::string& from, const std::filesystem::path& to) {
        for (const auto& entry : std::filesystem::directory_iterator(from)) {
            if (entry.is_regular_file())
                copy_file(entry, to / entry.path().filename(),
                          std::filesystem::copy_options::overwrite_existing);
        }
    }
};

TEST_F(ProfileConflict, KeepsTheProfileThatThePlayerChooses) {
    Start();
    WaitForUpload();
    struct Case {
        const char* Button;
        const char* Profiles;
        int Rings;
    };
    for (const auto& [button, profiles, rings] :
         {Case{"keepCloud", "|1|100|0|保留本机|云端|等级|1|7,100|0|", 7100},
          {"keepDevice", "|1|7,200|0|保留本机|云端|等级|1|14,200|0|", 7200}}) {
        CauseConflict();
        RunUntil(IsAsked);
        WaitForPages();
        BackAndWait();
        // The player goes on tapping the splash page, and has not read the question.
        for (int tap = 0; tap < 3; ++tap, RunFor(0.5)) {
            for (const VisibleButton& covered : VisibleButtons()) TapAt(covered.Center);
        }
        EXPECT_TRUE(IsAsked()) << "closed without a choice";
        EXPECT_NE(ScreenText().find(profiles), std::string::npos) << ScreenText();
        TapAndWait(button);
        EXPECT_EQ(PlayerState::Instance()->Rings, rings);
        WaitForUpload();
        RunFor(1);
        EXPECT_FALSE(IsAsked());
        EXPECT_EQ(PlayerState::Instance()->Rings, rings);
    }
}

TEST_F(ProfileConflict, KeepsTheServersProfileDuringTheTutorialWithoutAsking) {
    PlayTutorial();
    Start();
    WaitForUpload();
    CauseConflict();
    RunUntil([] { return IsAsked() || PlayerState::Instance()->Rings != 100; });
    WaitForUpload();
    RunFor(1);
    EXPECT_FALSE(IsAsked());
    EXPECT_EQ(PlayerState::Instance()->Rings, 7100);
}

TEST_F(ProfileConflict, AnOutdatedGameCannotContinue) {
    Start();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::update_game);
    WaitForPages();
    BackAndWait();
    EXPECT_TRUE(IsVisible("update"));
    EXPECT_FALSE(IsVisible("close"));
}

} // namespace
