#pragma once

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

// The managers of the profile, started, with a save of their own.
class ProfileTest : public EngineTest {
protected:
    using PlayerState = Zephrun::PlayerState;
    using Dictionary = Zephrun::PlayerStateDictionary;

    ProfileTest() {
        platform::Files::SetDataFolder(m_folder.Path());
        platform::SettingsFile::Override("save.initialisationVector", "0123456789abcdef");
        Zephrun::PQPropertyStore::SetKey("a pass phrase");
        RunFrames(1);
    }
    ~ProfileTest() override { platform::Files::SetDataFolder({}); }

    // What a new start of the game does with the save.
    static void Load() { Zephrun::PQPropertyStore::Load(); }
    static const PlayerState& Live() { return *PlayerState::Instance(); }
    static Dictionary Flat() { return Dictionary::FromPlayerState(Live()); }
    static Dictionary FlatOf(std::initializer_list<std::pair<std::string_view, std::string_view>> pairs) {
        Zephrun::PlayerStateDataPairArray array;
        array.m_playerStateData.emplace();
        for (const auto& [key, text] : pairs)
            array.m_playerStateData->push_back({.m_k = std::string(key), .m_v = std::string(text)});
        return Dictionary::FromPlayerStateDataDictionary(array);
    }

    // The names of the transactions that wait for the server.
    std::vector<std::string> Pending() const {
        std::vector<std::string> names;
        for (const auto& transaction : m_manager.PlayerStateDataTransactions())
            names.push_back(transaction.m_transactionName);
        return names;
    }

    // In memory, where no disk holds up a test that saves all the time.
    TestFolder m_folder{std::filesystem::exists("/dev/shm") ? "/dev/shm"
                                                            : std::filesystem::temp_directory_path()};
    Zephrun::PlayerStateManager& m_manager =
        platform::Object::Make("profile").Add<Zephrun::PlayerStateManager>();
    Zephrun::PlayerStats& m_stats = platform::Object::Make("statistics").Add<Zephrun::PlayerStats>();
};
