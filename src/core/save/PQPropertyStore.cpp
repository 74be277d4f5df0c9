#include "core/save/PQPropertyStore.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/SaveFile.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Engine.h"

#include <filesystem>
#include <thread>

namespace Zephrun {

namespace {

using State = PQPropertyStore::State;
using FileType = PQPropertyStore::FileType;

struct Store {
    State m_currentState = State::None;
    PQPropertyList m_activeProperties;
    std::optional<std::string> m_key;
    std::string m_fileName = "save";
    uint8_t m_saveVersion = 3;
    int32_t m_clientVersion = 0;
    std::function<std::string()> m_openId;
    std::optional<std::string> m_loadedPrefix; // set while the subscribers have the player's data
    std::string m_newPath;                     // the file that a save without a load has created
    bool m_isDeleted = false;                  // for good
    bool m_keepsProperties = false;            // of subscribers that have left
    std::string m_bytes;                       // the last save; only kept for its memory
    bool m_isReadOnly = false;                 // the last load left a file that a save must not overwrite
    bool m_hasWriteFailed = false;             // in the last save, or it is bound to
};

Store& TheStore() { return Engine::State<Store>(); }

SaveFile CurrentFormat() {
    const Store& store = TheStore();
    return SaveFile(store.m_key ? *store.m_key : SettingsFile::Get("save.defaultPassPhrase"),
                    store.m_saveVersion, store.m_clientVersion);
}

// The folder and the account.
std::string PathPrefix() {
    const Store& store = TheStore();
    if (store.m_loadedPrefix) return *store.m_loadedPrefix;
    const std::string openId = store.m_openId ? store.m_openId() : std::string();
    return Format("{0}/{1}", Files::DataFolder(), Files::EscapeName(openId));
}

std::string PrimaryPath() { return PathPrefix() + TheStore().m_fileName; }

// Without a load, the subscribers do not have the player's data, so they must not replace an earlier save.
bool MayWriteFiles() {
    const Store& store = TheStore();
    if (store.m_isDeleted) return false;
    return store.m_loadedPrefix || store.m_newPath == PrimaryPath() ||
           !(Files::Exists(PQPropertyStore::GetFilePath(FileType::Primary)) ||
             Files::Exists(PQPropertyStore::GetFilePath(FileType::Backup)));
}

bool WritePrimary(std::string_view bytes) {
    constexpr int attempts = 5;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        try {
            Files::WriteWhole(PQPropertyStore::GetFilePath(FileType::Primary), bytes);
            if (attempt > 0) PQOutput::LogError("Save succeeded on retry\n");
            return true;
        } catch (const FileError& error) {
            if (attempt == 0) {
                PQOutput::LogError(Format("Save failed, retrying: {0}\n", error.what()));
                Resources::ReleaseUnused();
                PQOutput::LogError(Format("Forced garbage collection: {0}\n", error.what()));
            }
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
}

void WriteBackup(std::string_view bytes) {
    try {
        Files::WriteWhole(PQPropertyStore::GetFilePath(FileType::Backup), bytes);
    } catch (const FileError& error) {
        PQOutput::LogError(Format("Unable to copy file {0}", error.what()));
    }
}

// The primary file or the backup, as a load found it.
struct SaveCopy {
    // From worst to best.
    enum class Condition { Missing, IoError, Unreadable, WrongChecksum, Valid };

    std::string m_path;
    Condition m_condition = Condition::Missing;
    std::string m_bytes;
    PQPropertyList m_properties; // empty unless the file could be parsed
};

SaveCopy ReadCopy(const SaveFile& format, FileType fileType) {
    using enum SaveCopy::Condition;
    const std::string path = PQPropertyStore::GetFilePath(fileType);
    try {
        std::optional<std::string> bytes = Files::ReadWhole(path);
        if (!bytes) return {path, Missing};
        PQPropertyList properties;
        const SaveFile::Status status = format.Read(*bytes, properties);
        if (status == SaveFile::Status::Unreadable) return {path, Unreadable};
        return {path, status == SaveFile::Status::Valid ? Valid : WrongChecksum, *std::move(bytes),
                std::move(properties)};
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
        return {path, IoError};
    }
}

// Keeps a damaged copy under a new name, where no save overwrites it. A copy that was loaded in spite of its
// damage also stays in place, because the next start needs it if nothing is saved until then.
void SetAside(const SaveCopy& copy, bool wasLoaded) {
    using enum SaveCopy::Condition;
    if (copy.m_condition == Missing || copy.m_condition == Valid) return;
    std::string newPath;
    for (int number = 1; newPath.empty() || Files::Exists(newPath); ++number)
        newPath = Format("{0}-damaged-{1}", copy.m_path, number);
    if (wasLoaded)
        Files::WriteWhole(newPath, copy.m_bytes);
    else
        Files::Rename(copy.m_path, newPath);
    PQOutput::LogError(Format("The damaged save {0} is kept as {1}", copy.m_path, newPath));
}

// Returns false if a copy must stay where it is, so that saving would destroy it.
bool SetDamagedCopiesAside(const SaveCopy& primary, const SaveCopy& backup, const SaveCopy* loaded) {
    using enum SaveCopy::Condition;
    // The error may be temporary and the file may be the only good copy: the next start must find it.
    if (backup.m_condition != Valid && (primary.m_condition == IoError || backup.m_condition == IoError))
        return false;
    try {
        for (const SaveCopy* copy : {&primary, &backup}) SetAside(*copy, copy == loaded);
        return true;
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
        return false;
    }
}

// Returns the properties of the better copy, and turns saving off if it would destroy a copy.
PQPropertyList ReadFiles() {
    using enum SaveCopy::Condition;
    Store& store = TheStore();
    store.m_isReadOnly = false;
    const SaveFile format = CurrentFormat();
    SaveCopy primary = ReadCopy(format, FileType::Primary);
    if (primary.m_condition == Valid) return std::move(primary.m_properties);
    SaveCopy backup = ReadCopy(format, FileType::Backup);
    SaveCopy& best = backup.m_condition > primary.m_condition ? backup : primary;
    if (best.m_condition == Missing) return {}; // a new player

    if (best.m_condition == Valid) {
        PQOutput::LogError(Format("The save {0} cannot be read; its backup is loaded", primary.m_path));
    } else if (best.m_condition == WrongChecksum) {
        PQOutput::LogError(
            Format("The save {0} has a wrong checksum, but is loaded as the best copy", best.m_path));
    } else {
        PQOutput::LogError(
            Format("Neither the save {0} nor its backup can be read; the game starts a new profile",
                   primary.m_path));
    }
    if (!SetDamagedCopiesAside(primary, backup, best.m_condition >= WrongChecksum ? &best : nullptr)) {
        store.m_isReadOnly = true;
        PQOutput::LogError(Format("Saving is turned off to protect {0} and its backup; check these files and "
                                  "restart the game",
                                  primary.m_path));
    }
    return std::move(best.m_properties);
}

} // namespace

void PQPropertyStore::SetKey(std::string_view passPhrase) { TheStore().m_key = passPhrase; }
void PQPropertyStore::SetFileName(std::string_view fileName) { TheStore().m_fileName = fileName; }
void PQPropertyStore::SetSaveVersion(uint8_t saveVersion) { TheStore().m_saveVersion = saveVersion; }
void PQPropertyStore::SetClientVersion(int32_t clientVersion) { TheStore().m_clientVersion = clientVersion; }

bool PQPropertyStore::Save() {
    Store& store = TheStore();
    if (!CanSave() || !MayWriteFiles()) return false;
    store.m_currentState = State::Saving;
    if (!store.m_keepsProperties) store.m_activeProperties.Clear();
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, store.m_activeProperties);
    CurrentFormat().Write(store.m_activeProperties, store.m_bytes);
    store.m_hasWriteFailed = !store.m_isReadOnly && !WritePrimary(store.m_bytes);
    if (!HasFailed()) WriteBackup(store.m_bytes);
    if (!store.m_loadedPrefix) store.m_newPath = PrimaryPath();
    // An upload can turn a large save into a small one for good.
    if (store.m_bytes.capacity() / 4 > store.m_bytes.size()) store.m_bytes.shrink_to_fit();
    store.m_currentState = State::None;
    return !HasFailed();
}

void PQPropertyStore::SaveBeforeQuit() {
    ResetState(); // an earlier save may have failed in this frame, and there is no next one
    if (TheStore().m_loadedPrefix) Save();
    TheStore().m_keepsProperties = true;
}

void PQPropertyStore::Load() {
    Store& store = TheStore();
    if (!CanSave()) return;
    store.m_currentState = State::Loading;
    store.m_loadedPrefix.reset();
    store.m_newPath.clear();
    store.m_activeProperties = ReadFiles();
    store.m_hasWriteFailed = !Files::CanWriteInto(Files::DataFolder());
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, store.m_activeProperties);
    store.m_loadedPrefix = PathPrefix();
    store.m_currentState = State::None;
}

void PQPropertyStore::Reset() {
    Store& store = TheStore();
    if (!CanSave()) return;
    store.m_currentState = State::Reset;
    store.m_activeProperties.Clear();
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, store.m_activeProperties);
    store.m_currentState = State::None;
}

bool PQPropertyStore::CanSave() { return TheStore().m_currentState == State::None; }
PQPropertyStore::Pause::Pause() : m_previousState(std::exchange(TheStore().m_currentState, State::Saving)) {}
PQPropertyStore::Pause::~Pause() { TheStore().m_currentState = m_previousState; }
void PQPropertyStore::ResetState() { TheStore().m_currentState = State::None; }
bool PQPropertyStore::HasFailed() { return TheStore().m_isReadOnly || TheStore().m_hasWriteFailed; }
const PQPropertyList& PQPropertyStore::ActiveProperties() { return TheStore().m_activeProperties; }

std::string PQPropertyStore::GetFilePath(FileType fileType) {
    return fileType == FileType::Backup ? PrimaryPath() + "-backup" : PrimaryPath();
}

void PQPropertyStore::SetAccountSource(std::function<std::string()> openId) {
    TheStore().m_openId = std::move(openId);
}

void PQPropertyStore::DebugWipeSaveFile() {
    using enum SaveCopy::Condition;
    Store& store = TheStore();
    for (const FileType fileType : {FileType::Primary, FileType::Backup}) {
        const std::string path = GetFilePath(fileType);
        // The game also wipes a profile that it cannot use. If that profile came from a damaged copy, the
        // file that could not be read may be the only good one.
        if (store.m_isReadOnly && ReadCopy(CurrentFormat(), fileType).m_condition != Missing)
            SetAside({path, IoError}, /*wasLoaded*/ false);
        else
            Files::Delete(path);
    }
    store.m_isReadOnly = false;
}

void PQPropertyStore::DeleteDamagedCopies() {
    const std::filesystem::path primary = PrimaryPath();
    try {
        for (const std::string& name : Files::List(primary.parent_path())) {
            if (name.starts_with(primary.filename().string()) && name.find("-damaged-") != name.npos)
                Files::Delete(primary.parent_path() / name);
        }
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
    }
}

void PQPropertyStore::DeleteForGood() {
    DebugWipeSaveFile();
    DeleteDamagedCopies();
    TheStore().m_isDeleted = true;
}

std::optional<std::string> PQPropertyStore::GetSaveFileAsWholeString() {
    try {
        return Files::ReadWhole(GetFilePath(FileType::Primary));
    } catch (const FileError&) {
        return {};
    }
}

} // namespace Zephrun
