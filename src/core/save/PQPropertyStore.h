#pragma once

#include "core/save/PQPropertyList.h"

#include <functional>

namespace Zephrun {

// The game's save store. It owns no game data. Saving raises "OnPropertyStoreSave" with an empty list, which
// every subscriber adds its properties to, and writes the list to an encrypted file and a backup. Loading
// passes the list to the subscribers of "OnPropertyStoreLoad". Properties that are not added again during a
// save disappear from the file.
class PQPropertyStore {
public:
    enum class State : int32_t { None = 0, Loading = 1, Saving = 2, Reset = 3 };
    enum class FileType : int32_t { Primary = 0, Backup = 1 };

    // The pass phrase needs at least 10 bytes. The default is the setting save.defaultPassPhrase.
    static void SetKey(std::string_view passPhrase);
    // The default is "save".
    static void SetFileName(std::string_view fileName);
    // Files of other versions are treated as damaged. The defaults are 3 and 0.
    static void SetSaveVersion(uint8_t saveVersion);
    static void SetClientVersion(int32_t clientVersion);

    // Save, Load and Reset do nothing while one of them is running. If a subscriber throws, the store stays
    // busy until ResetState is called.
    // Returns whether the game's data is on the disk now. Without a successful load, the subscribers do not
    // have the player's data, so this replaces no earlier save.
    static bool Save();
    // Notifies every subscriber, even if there is nothing to load. Falls back to the backup if the primary
    // file is damaged, and keeps damaged files as "NAME-damaged-1" and so on. If that fails, or an I/O error
    // leaves no valid copy, Save writes nothing until the next Load.
    static void Load();
    // Makes every subscriber return to its defaults. The files are not changed.
    static void Reset();
    static bool CanSave();
    // Keeps the store busy. Put one around many transactions in a row, so that not each of them writes the
    // files, and save after them.
    class Pause {
    public:
        Pause();
        ~Pause();
        Pause(const Pause&) = delete;

    private:
        State m_previousState;
    };
    static void ResetState();
    // Whether progress is being lost: the last save could not be written, or the last load turned saving off.
    static bool HasFailed();

    // Saves once more if the last load succeeded. The subscribers then leave one after another while the game
    // quits, but a page may still save. So the saves after this one keep the properties of those that left.
    static void SaveBeforeQuit();

    static const PQPropertyList& ActiveProperties();

    // Every load takes the file of the account that is logged in. The account then stays the same until the
    // next load, so that a login or logout does not write this player's progress to another account's file.
    static std::string GetFilePath(FileType fileType);
    // The callback returns the id of the account that is logged in, or an empty string.
    static void SetAccountSource(std::function<std::string()> openId);

    // Deletes the primary file and the backup. If the last load turned saving off, it keeps them as damaged
    // copies instead and turns saving on again. Despite its name, this is also part of deleting an account.
    static void DebugWipeSaveFile();
    // Call this after a wipe that the player asked for. Any other wipe leaves them, because they may be all
    // that is left of the player's progress.
    static void DeleteDamagedCopies();
    // Deletes all of these, and saves nothing more until the next start.
    static void DeleteForGood();
    // Returns the encrypted primary file for a diagnostics mail, or nullopt if it cannot be read.
    static std::optional<std::string> GetSaveFileAsWholeString();
};

} // namespace Zephrun
