#pragma once

#include "core/save/PQPropertyList.h"

#include <functional>

namespace Zephrun {

// The game's save. The store knows no data of its own: to save, it raises "OnPropertyStoreSave" with an empty
// list that every subscriber adds to, and keeps the list in an enciphered file; loading hands the list out
// with "OnPropertyStoreLoad". A subscriber that does not answer the first event loses its names from the
// file.
class PQPropertyStore {
public:
    enum class State : int32_t { None = 0, Loading = 1, Saving = 2, Reset = 3 };
    enum class FileType : int32_t { Primary = 0, Backup = 1 };

    // The pass phrase, of 10 bytes at least. Until it is set, that of the setting save.defaultPassPhrase
    // counts.
    static void SetKey(std::string_view passPhrase);
    // "save" at first. The first load fixes it.
    static void SetFileName(std::string_view fileName);
    // Files of other versions count as damaged. They are 3 and 0 at first.
    static void SetSaveVersion(uint8_t saveVersion);
    static void SetClientVersion(int32_t clientVersion);

    // These run only while none of them does, and leave the state behind when a subscriber fails.
    static void Save();
    // Every subscriber is told, also when there is nothing to load.
    static void Load();
    // Tells every subscriber to begin anew; the files stay.
    static void Reset();
    static bool CanSave();
    static void ResetState();
    // Until the first load has ended, the subscribers do not have the player's data yet. Whoever saves
    // because the application pauses or quits asks this first, or he would replace the save with nothing.
    static bool HasLoaded();

    static const PQPropertyList& ActiveProperties();

    // The first load fixes the names for the rest of the process: whoever logs in or out later does not take
    // this player's progress along.
    static std::string GetFilePath(FileType fileType);
    // Answers the account's id while somebody is logged in, else an empty text.
    static void SetAccountSource(std::function<std::string()> openId);

    static void DebugWipeSaveFile();
    // The enciphered file as it stands, for a diagnostics mail; none when it cannot be read.
    static std::optional<std::string> GetSaveFileAsWholeString();
};

} // namespace Zephrun
