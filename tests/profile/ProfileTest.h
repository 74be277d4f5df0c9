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

// Fixture with a started PlayerStateManager and PlayerStats, and a temporary save folder.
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

    // Loads the save, as the game does at startup.
    static void Load() { Zephrun::PQPropertyStore::Load(); }
    static const PlayerState& Live() { return *PlayerState::Instance(); }
    static Dictionary Flat() { return Dictionary::FromPlayerState(Live()); }
    static Dictionary
    DictionaryOf(std::initializer_list<std::pair<std::string_view, std::string_view>> pairs) {
        Zephrun::PlayerStateDataPairArray array;
        array.m_playerStateData.emplace();
        for (const auto& [key, text] : pairs)
            array.m_playerStateData->push_back({.m_k = std::string(key), .m_v = std::string(text)});
        return Dictionary::FromPlayerStateDataDictionary(array);
    }

    // Returns the names of the pending transactions.
    std::vector<std::string> Pending() const {
        std::vector<std::string> names;
        for (const auto& transaction : m_manager.PlayerStateDataTransactions())
            names.push_back(transaction.m_transactionName);
        return names;
    }

    // Uses a RAM disk if there is one, so that disk I/O does not slow down tests that save often.
    TestFolder m_folder{std::filesystem::exists("/dev/shm") ? "/dev/shm"
                                                            : std::filesystem::temp_directory_path()};
    Zephrun::PlayerStateManager& m_manager =
        platform::Object::Make("profile").Add<Zephrun::PlayerStateManager>();
    Zephrun::PlayerStats& m_stats = platform::Object::Make("statistics").Add<Zephrun::PlayerStats>();
};
