#include "core/save/PQPropertyStore.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/SaveFile.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Engine.h"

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
    std::optional<std::string> m_fixedPath; // from the first load on
    bool m_hasLoaded = false;
};

Store& TheStore() { return Engine::State<Store>(); }

SaveFile CurrentFormat() {
    const Store& store = TheStore();
    return SaveFile(store.m_key ? *store.m_key : SettingsFile::Get("save.defaultPassPhrase"),
                    store.m_saveVersion, store.m_clientVersion);
}

// Ids come from outside and must not lead to another folder. Ordinary ones stay as they are.
std::string AsFileName(std::string_view openId) {
    std::string name;
    for (const unsigned char character : openId) {
        if (character == '/' || character == '%' || character < ' ' || character == 0x7F)
            name.append(Format("%{0:X2}", static_cast<int32_t>(character)));
        else
            name.push_back(static_cast<char>(character));
    }
    return name;
}

std::string PrimaryPath() {
    const Store& store = TheStore();
    if (store.m_fixedPath) return *store.m_fixedPath;
    const std::string openId = store.m_openId ? store.m_openId() : std::string();
    return Format("{0}/{1}{2}", Files::DataFolder(), AsFileName(openId), store.m_fileName);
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

enum class Found { Nothing, Damage, Properties };

Found ReadCopy(const SaveFile& format, FileType fileType) {
    try {
        const std::optional<std::string> bytes = Files::ReadWhole(PQPropertyStore::GetFilePath(fileType));
        if (!bytes) return Found::Nothing;
        if (format.Read(*bytes, TheStore().m_activeProperties)) return Found::Properties;
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
    }
    return Found::Damage;
}

void ReadFiles() {
    const SaveFile format = CurrentFormat();
    const Found primary = ReadCopy(format, FileType::Primary);
    if (primary == Found::Properties) return;
    const Found backup = ReadCopy(format, FileType::Backup);
    if (backup != Found::Properties) TheStore().m_activeProperties.Clear();
    if (primary == Found::Nothing && backup == Found::Nothing) return; // a new player
    PQOutput::LogError(Format(backup == Found::Properties
                                  ? "The save {0} cannot be read; its backup is loaded"
                                  : "Neither the save {0} nor its backup can be read; the game begins anew",
                              PQPropertyStore::GetFilePath(FileType::Primary)));
}

} // namespace

void PQPropertyStore::SetKey(std::string_view passPhrase) { TheStore().m_key = passPhrase; }
void PQPropertyStore::SetFileName(std::string_view fileName) { TheStore().m_fileName = fileName; }
void PQPropertyStore::SetSaveVersion(uint8_t saveVersion) { TheStore().m_saveVersion = saveVersion; }
void PQPropertyStore::SetClientVersion(int32_t clientVersion) { TheStore().m_clientVersion = clientVersion; }

void PQPropertyStore::Save() {
    Store& store = TheStore();
    if (!CanSave()) return;
    store.m_currentState = State::Saving;
    store.m_activeProperties.Clear();
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, store.m_activeProperties);
    const std::string bytes = CurrentFormat().Write(store.m_activeProperties);
    if (WritePrimary(bytes)) WriteBackup(bytes);
    store.m_currentState = State::None;
}

void PQPropertyStore::Load() {
    Store& store = TheStore();
    if (!CanSave()) return;
    store.m_currentState = State::Loading;
    store.m_fixedPath = PrimaryPath();
    ReadFiles();
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, store.m_activeProperties);
    store.m_hasLoaded = true;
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
void PQPropertyStore::ResetState() { TheStore().m_currentState = State::None; }
bool PQPropertyStore::HasLoaded() { return TheStore().m_hasLoaded; }
const PQPropertyList& PQPropertyStore::ActiveProperties() { return TheStore().m_activeProperties; }

std::string PQPropertyStore::GetFilePath(FileType fileType) {
    return fileType == FileType::Backup ? PrimaryPath() + "-backup" : PrimaryPath();
}

void PQPropertyStore::SetAccountSource(std::function<std::string()> openId) {
    TheStore().m_openId = std::move(openId);
}

void PQPropertyStore::DebugWipeSaveFile() {
    Files::Delete(GetFilePath(FileType::Primary));
    Files::Delete(GetFilePath(FileType::Backup));
}

std::optional<std::string> PQPropertyStore::GetSaveFileAsWholeString() {
    try {
        return Files::ReadWhole(GetFilePath(FileType::Primary));
    } catch (const FileError&) {
        return {};
    }
}

} // namespace Zephrun
