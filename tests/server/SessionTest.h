#pragma once

#include "core/events/PQEventDispatch.h"
#include "platform/files/Files.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/session/MarovoSDKInit.h"
#include "server/ServerDispatch.h"
#include "standins/server/ServerAccounts.h"
#include "store/ProvideContentSource.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

// The fixture for tests of the session with the game server. The server's folder is not in the device's, so
// that several devices can use one server.
class SessionTest : public GameTest {
protected:
    using SynchState = Zephrun::ServerDispatch::SynchState;
    using Dialog = Zephrun::DialogPageIdentifier;

    explicit SessionTest(std::uint64_t seed = 1) : GameTest(seed) {
        SetSetting("standInServer.folder", m_serverFolder.Path());
        for (const std::string dialog : {"account_changed", "account_found", "cloud_conflict", "update_game"})
            ReplaceData("scenes/pages/s_dialog_" + dialog + ".xml",
                        "<page kind='Dialog' id='" + dialog + "'/>");
    }

    ~SessionTest() override { Stop(); } // the folders below are still in use

    static Zephrun::ServerDispatch& Session() { return *Zephrun::ServerDispatch::Instance(); }
    static Zephrun::PlayerStateManager& Profile() { return *Zephrun::PlayerStateManager::Instance(); }
    static bool IsShown(Dialog dialog) { return Zephrun::DialogSystem::Instance()->IsPageOpen(dialog); }
    void CloseDialogs() {
        Zephrun::DialogSystem::Instance()->CloseAllPages();
        WaitForPages();
    }

    static int32_t Rings() { return Zephrun::PlayerState::Instance()->Rings; }
    static void Earn(int32_t rings) {
        Zephrun::PlayerStateWriter writer("The test's rings");
        writer.PlayerState.AddRings(rings);
        writer.Dispose();
    }
    static int32_t KorrinRings() { return Zephrun::PlayerState::Instance()->KorrinRings(); }
    // Reports that the player has paid for a product, by default for 30 premium rings.
    static void Pay(const std::string& transactionId, const char* product = "zephrun.korrin_rings_1") {
        using namespace Zephrun;
        PQEventDispatch::GenerateEvent(EventNames::ProvideContent, product, 1, ProvideContentSource::Purchase,
                                       "", transactionId, "receipt", "6", "CNY", 0, "signature");
    }

    // The server's database.
    Zephrun::ServerAccounts Accounts() const { return {m_serverFolder / "accounts.db", m_noContent}; }
    Zephrun::PlayerStateDictionary OnServer(int64_t player) const {
        return Zephrun::PlayerStateDictionary::FromPlayerStateDataDictionary(
            Accounts().GetPlayerState(player).m_currentPlayerState);
    }
    static bool IsSynchronised() {
        return Zephrun::ServerDispatch::IsServerOnline() && Session().GetSynchState() == SynchState::Idle &&
               !Session().PlayerStateFetchRequired() && !Profile().HasTransactionsPending();
    }
    // Runs until nothing is left to send. Then both sides must have the same profile.
    void Synchronise(double timeout = 30, std::source_location caller = std::source_location::current()) {
        RunUntil(IsSynchronised, timeout, caller);
        EXPECT_EQ(Differences(OnServer(Zephrun::ServerDispatch::LocalPlayerID())), "");
    }
    // The values in which the profile on this device differs.
    static std::string Differences(const Zephrun::PlayerStateDictionary& other) {
        using Zephrun::PlayerStateDictionary;
        const PlayerStateDictionary& here = Profile().CurrentDictionary();
        std::string keys;
        for (const auto& difference : {PlayerStateDictionary::GetDifference_Additions(other, here),
                                       PlayerStateDictionary::GetDifference_Removals(other, here),
                                       PlayerStateDictionary::GetDifference_Edits(other, here)}) {
            for (const auto& [key, value] : difference.getDictionary()) keys += key + " ";
        }
        return keys;
    }
    // Starts a new player, who owns something on both sides.
    void StartWithRings(int32_t rings = 100) {
        Start();
        Earn(rings);
        Synchronise();
    }

    // Quits, and starts the game on another device. DataFolder() is the first one.
    void StartOnDevice(const TestFolder& device) {
        platform::Files::SetDataFolder(device.Path());
        Restart();
    }
    // Copies the running game's save to a device on which the publisher logs in as `account`, which has 32
    // hexadecimal digits.
    static void CopySave(const TestFolder& device, const std::string& account) {
        using platform::Files;
        const std::string& owner = Zephrun::MarovoSDKInit::Instance().Open_id;
        Files::WriteWhole(device / "publisher-identity", account + account);
        for (const std::string name : {"save", "save-backup"})
            Files::WriteWhole(device / (account + name),
                              *Files::ReadWhole(Files::DataFolder() + "/" + owner + name));
    }

    const TestFolder m_serverFolder;
    const TestFolder m_devices[2]; // beside the first one

private:
    const Zephrun::ServerContent m_noContent;
};
