/*
 * Plays through the game with a profile whose numbers sit at either end of the 32-bit range. The
 * current profile is taken apart into text pairs, its numbers are replaced, and the result is fed
 * back as a download. The pages, a run, its results and an inbox prize then have to work, and a
 * restart must load what was left.
 */
#include "core/events/PQEventDispatch.h"
#include "platform/text/Parse.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/inbox/InboxManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class AbsurdProfile : public GameTest {
protected:
    AbsurdProfile() { SetSetting("gameServer.host", "none"); }

    // Downloads the profile with each of its numbers replaced by this one. The tutorial stays finished.
    static void ReplaceNumbers(const std::string& number) {
        PlayerStateDataPairArray profile = PlayerStateDictionary::ToPlayerStateDataDictionary(
            PlayerStateManager::Instance()->CurrentDictionary());
        for (auto& [key, text] : *profile.m_playerStateData) {
            // The version numbers stay because a profile with a foreign development version is not
            // accepted. Types and message IDs also keep their values, as does everything about
            // FTUE.
            const bool isKept = key.starts_with("Profile") || key.find("FTUE") != key.npos ||
                                key.ends_with(".Type") || key.ends_with(".MessageID");
            // Text that does not parse as a whole number is left alone, so names stay intact.
            if (!isKept && ParseNumber<int64_t>(text)) text = number;
        }
        PlayerStateManager::Instance()->OnDownloadedNewState(
            PlayerStateDictionary::FromPlayerStateDataDictionary(profile), 1);
    }
    void PlayThroughThePages() {
        using enum MenuPageIdentifier;
        for (const auto page : {achievements, characterselect, events, inbox, leaderboards, progressLadder,
                                ringstore, sprite_drop, sprite_select, landing}) {
            DialogSystem::Instance()->CloseAllPages();
            WaitForPages();
            MenuSystem::Instance()->MoveToPage(page);
            WaitForPages();
        }
        StartRun();
        RunFor(1);
        PlayerStateWriter writer("Test");
        // The end of a run is announced with an open writer, so that listeners can put their
        // changes into its transaction.
        PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Completed");
        writer.Dispose();
        RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == results; });
        RunFor(2); // the results count up
    }
};

TEST_F(AbsurdProfile, CanBePlayedWhateverItsNumbersAre) {
    Start();
    EquipSprite("ember");
    for (const std::string number : {"-2147483648", "2147483647"}) {
        SCOPED_TRACE(number);
        // The item is added before the numbers are replaced, so the prize claimed below has passed
        // through the replacement too.
        InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                              LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE, "SpriteBox", 1);
        ReplaceNumbers(number);
        PlayThroughThePages();
        EXPECT_TRUE(InboxManager::ClaimPrize(InboxManager::GetItem(0)));
        Restart();
    }
}

} // namespace
