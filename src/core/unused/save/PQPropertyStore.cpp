#include "core/unused/save/PQPropertyStore.h"

#include "core/log/PQOutput.h"
#include "core/save/SaveText.h"
#include "core/unused/save/PQSaveMethodEncrypted.h"
#include "platform/text/Parse.h"

namespace Corvane {

using Zephrun::PQOutput;
using Zephrun::SaveText;

PQPropertyStore::PQPropertyStore(std::string_view key, int32_t clientVersion, std::string outputFileName)
    : m_storage(std::make_unique<PQSaveMethodEncrypted>(key, std::move(outputFileName))),
      m_clientVersion(clientVersion) {
    s_internalInstance = this;
}

PQPropertyStore::~PQPropertyStore() {
    if (s_internalInstance == this) s_internalInstance = nullptr;
}

// --- The active save ---

bool PQPropertyStore::Save(bool canResolveConflicts) {
    return s_internalInstance && s_internalInstance->m_isLoaded &&
           s_internalInstance->SaveActive(canResolveConflicts);
}

bool PQPropertyStore::SaveActive(bool canResolveConflicts) {
    if (!CanSave()) return false;
    m_currentState = State::Saving;
    for (const auto& handler : s_saveHandlers.Copy()) handler(m_activeProperties);

    bool conflictsResolved = false;
    bool changesApplied = false;
    if (canResolveConflicts) {
        bool hasConflict = false;
        for (const auto& handler : s_modifySaveHandlers.Copy())
            hasConflict = handler(m_activeProperties, conflictsResolved);
        if (hasConflict) {
            for (const auto& handler : s_resolveConflictHandlers.Copy())
                handler(m_activeProperties, conflictsResolved, changesApplied);
        }
    }

    const bool isWritten = Write(m_activeProperties, m_activeSaveIdentifier);
    m_currentState = State::None;
    if (!isWritten || (canResolveConflicts && !conflictsResolved && !changesApplied)) return false;
    for (const auto& handler : s_saveSuccessHandlers.Copy()) handler(m_activeProperties);
    return true;
}

void PQPropertyStore::Load() {
    if (s_internalInstance)
        s_internalInstance->LoadFromIdentifier(s_internalInstance->m_activeSaveIdentifier);
}

void PQPropertyStore::LoadFromIdentifier(const std::string& id) {
    // Changing the identifier during a save would write that save to the wrong file.
    if (!CanSave()) return;
    m_currentState = State::Loading;
    m_activeSaveIdentifier = id;
    const bool isNewFile = !Read(id, m_activeProperties);
    for (const auto& handler : s_loadHandlers.Copy()) handler(m_activeProperties, isNewFile);
    m_currentState = State::None;
    m_isLoaded = true;
}

void PQPropertyStore::Reset() {
    if (!CanSave()) return;
    m_isLoaded = false;
    m_currentState = State::Reset;
    m_activeProperties.Clear();
    for (const auto& handler : s_loadHandlers.Copy()) handler(m_activeProperties, true);
    m_currentState = State::None;
}

// --- Any save ---

PQPropertyList PQPropertyStore::GetPropertyListFromSave(const std::string& saveIdentifier) const {
    if (IsActive(saveIdentifier)) return m_activeProperties;
    PQPropertyList properties;
    Read(saveIdentifier, properties);
    return properties;
}

std::optional<int64_t> PQPropertyStore::TryGetSaveVersion(const std::string& saveIdentifier) const {
    const std::string version = GetPropertyValueFromSave(saveIdentifier, saveIdentifier);
    return version == DefaultPropertyValue ? m_storage->TryGetSaveVersion(saveIdentifier)
                                           : ParseNumber<int64_t>(version);
}

std::string PQPropertyStore::GetLastSaveIdentifier(const std::vector<std::string>& saveIdentifiers) const {
    if (saveIdentifiers.empty()) return std::string(DefaultSaveIdentifier);
    return *std::ranges::max_element(saveIdentifiers, {}, [&](const std::string& identifier) {
        return std::max<int64_t>(TryGetSaveVersion(identifier).value_or(0), 0);
    });
}

bool PQPropertyStore::Read(const std::string& saveIdentifier, PQPropertyList& properties) const {
    using FileType = IPQSaveMethod::FileType;
    for (const FileType fileType : {FileType::Primary, FileType::Backup}) {
        const std::optional<std::string> text = m_storage->LoadData(fileType, saveIdentifier);
        if (text && SaveText::Read(*text, m_clientVersion, properties)) return true;
    }
    properties.Clear();
    return false;
}

bool PQPropertyStore::Write(const PQPropertyList& properties, const std::string& saveIdentifier) {
    std::string text;
    SaveText::Append(properties, m_clientVersion, text);
    if (!m_storage->SaveData(IPQSaveMethod::FileType::Primary, text, saveIdentifier)) {
        PQOutput::LogError(
            Format("Unable to save PQPropertyStore data of save identifier '{0}'.", saveIdentifier));
        return false;
    }
    if (!m_storage->BackupData(saveIdentifier)) {
        PQOutput::LogError(
            Format("Unable to backup PQPropertyStore data of save identifier '{0}'.", saveIdentifier));
        return false;
    }
    return true;
}

// --- Handlers ---

void PQPropertyStore::AddLoadHandler(const LoadHandlers::Listener& handler, bool callIfLoaded) {
    s_loadHandlers += handler;
    if (callIfLoaded && s_internalInstance) s_internalInstance->TriggerImmediateLoad(handler);
}

void PQPropertyStore::TriggerImmediateLoad(const LoadHandlers::Listener& handler) {
    if (m_isLoaded) handler(m_activeProperties, false);
}

void PQPropertyStore::ProcessSystemAction(Zephrun::SystemAction action, Zephrun::ISystemActionContext*) {
    if (action != Zephrun::SystemAction::AppShutdown) return;
    s_internalInstance = nullptr;
    s_saveHandlers.Clear();
    s_modifySaveHandlers.Clear();
    s_resolveConflictHandlers.Clear();
    s_saveSuccessHandlers.Clear();
    s_loadHandlers.Clear();
}

} // namespace Corvane
