#pragma once

#include "core/events/FastAction.h"
#include "core/systems/ISystem.h"
#include "core/unused/save/IPQSaveMethod.h"

#include <algorithm>
#include <mutex>

namespace Corvane {

using Zephrun::PQPropertyList;

// A list of handlers that any thread may change.
template <class Result, class... A>
class HandlerList {
public:
    using Listener = Zephrun::BoundMethod<Result, A...>;

    void operator+=(const Listener& handler) {
        const std::lock_guard lock(m_mutex);
        m_handlers.push_back(handler);
    }
    void operator-=(const Listener& handler) {
        const std::lock_guard lock(m_mutex);
        const auto found = std::ranges::find(m_handlers, handler);
        if (found != m_handlers.end()) m_handlers.erase(found);
    }
    void Clear() {
        const std::lock_guard lock(m_mutex);
        m_handlers.clear();
    }
    // Call the handlers of a copy, because a handler may change the list.
    std::vector<Listener> Copy() const {
        const std::lock_guard lock(m_mutex);
        return m_handlers;
    }
    bool IsEmpty() const { return Copy().empty(); }

private:
    mutable std::mutex m_mutex;
    std::vector<Listener> m_handlers;
};

// A save store that holds several saves, each under an identifier. One of them is active. Handlers add
// properties to a save, may modify it before it is written, and receive it after a load. The static methods
// use the store that was created last. The game's own save store is Zephrun::PQPropertyStore.
class PQPropertyStore : public Zephrun::ISystem {
public:
    using SaveHandlers = HandlerList<void, PQPropertyList&>;
    // A handler returns whether there is a conflict. The last handler's answers count.
    using ModifySaveHandlers = HandlerList<bool, PQPropertyList&, bool& /*conflictsResolved*/>;
    using ResolveConflictHandlers =
        HandlerList<void, PQPropertyList&, bool /*overrideData*/, bool& /*changesApplied*/>;
    using LoadHandlers = HandlerList<void, PQPropertyList&, bool /*isNewFile*/>;

    // Identifies the save that is active initially.
    static constexpr std::string_view DefaultSaveIdentifier = "";
    static constexpr std::string_view DefaultPropertyValue = "";
    // No file has this version, because all files of this store are encrypted.
    static constexpr int32_t UnencryptedSaveVersion = 2;

    // The key under which a save stores the property of this name.
    static uint32_t GetCRC(std::string_view value) { return PQPropertyList::KeyOf(value); }

    // The pass phrase needs at least 10 bytes. Files of another client version are treated as damaged.
    PQPropertyStore(std::string_view key, int32_t clientVersion, std::string outputFileName);
    ~PQPropertyStore() override;

    // --- The active save ---

    // Writes nothing until a load has finished. With `canResolveConflicts`, the file is written but the
    // result is false unless a handler resolved a conflict or applied changes.
    static bool Save(bool canResolveConflicts);
    static void Load();
    void LoadFromIdentifier(const std::string& id);
    void ClearSaveIdentifier() { LoadFromIdentifier(std::string(DefaultSaveIdentifier)); }
    const std::string& GetSaveIdentifier() const { return m_activeSaveIdentifier; }
    // Calls the load handlers with an empty list. The files are not changed.
    void Reset();
    std::string GetPropertyValue(std::string_view key) const {
        return m_activeProperties.AsString(key, DefaultPropertyValue);
    }
    bool CanSave() const { return m_currentState == State::None; }
    bool IsLoaded() const { return m_isLoaded; }

    // --- Any save; these methods call no handlers ---

    std::vector<std::string> GetAllSaveIdentifiers() const { return m_storage->GetAllSaveIdentifiers(); }
    PQPropertyList GetPropertyListFromSave(const std::string& saveIdentifier) const;
    std::string GetPropertyValueFromSave(const std::string& saveIdentifier, std::string_view key) const {
        return GetPropertyListFromSave(saveIdentifier).AsString(key, DefaultPropertyValue);
    }
    template <class T>
    bool TrySetPropertyValueOnSave(const std::string& saveIdentifier, std::string_view key, const T& value) {
        if (IsActive(saveIdentifier)) {
            m_activeProperties.AddProperty(key, value);
            return Write(m_activeProperties, saveIdentifier);
        }
        PQPropertyList properties = GetPropertyListFromSave(saveIdentifier);
        properties.AddProperty(key, value);
        return Write(properties, saveIdentifier);
    }
    // Returns the number that the save stores under its own identifier, or else the time of its last write.
    std::optional<int64_t> TryGetSaveVersion(const std::string& saveIdentifier) const;
    // Returns the identifier of the save with the highest version.
    std::string GetLastSaveIdentifier() const { return GetLastSaveIdentifier(GetAllSaveIdentifiers()); }
    std::string GetLastSaveIdentifier(const std::vector<std::string>& saveIdentifiers) const;
    void WipeSaveFile() { WipeSaveFile(m_activeSaveIdentifier); }
    void WipeSaveFile(const std::string& saveIdentifier) { m_storage->WipeSaveFile(saveIdentifier); }
    void WipeAllSaveFiles() { m_storage->WipeAllSaveFiles(); }

    // --- Handlers; they are shared by all stores and removed at application shutdown ---

    static void AddSaveHandler(const SaveHandlers::Listener& handler) { s_saveHandlers += handler; }
    static void RemoveSaveHandler(const SaveHandlers::Listener& handler) { s_saveHandlers -= handler; }
    static void AddModifySaveHandler(const ModifySaveHandlers::Listener& handler) {
        s_modifySaveHandlers += handler;
    }
    static void RemoveModifySaveHandler(const ModifySaveHandlers::Listener& handler) {
        s_modifySaveHandlers -= handler;
    }
    static void AddResolveConflictHandler(const ResolveConflictHandlers::Listener& handler) {
        s_resolveConflictHandlers += handler;
    }
    static void RemoveResolveConflictHandler(const ResolveConflictHandlers::Listener& handler) {
        s_resolveConflictHandlers -= handler;
    }
    static void AddSaveSuccessHandler(const SaveHandlers::Listener& handler) {
        s_saveSuccessHandlers += handler;
    }
    static void RemoveSaveSuccessHandler(const SaveHandlers::Listener& handler) {
        s_saveSuccessHandlers -= handler;
    }
    // With `callIfLoaded`, the handler is called immediately if a save is already loaded.
    static void AddLoadHandler(const LoadHandlers::Listener& handler, bool callIfLoaded);
    static void RemoveLoadHandler(const LoadHandlers::Listener& handler) { s_loadHandlers -= handler; }
    void TriggerImmediateLoad(const LoadHandlers::Listener& handler);

    static bool IsThereAnySaveHandler() { return !s_saveHandlers.IsEmpty(); }
    static bool IsThereAnyModifySaveHandler() { return !s_modifySaveHandlers.IsEmpty(); }
    static bool IsThereAnyResolveConflictHandler() { return !s_resolveConflictHandlers.IsEmpty(); }
    static bool IsThereAnySaveSuccessHandler() { return !s_saveSuccessHandlers.IsEmpty(); }
    static bool IsThereAnyLoadHandler() { return !s_loadHandlers.IsEmpty(); }

    void ProcessSystemAction(Zephrun::SystemAction action, Zephrun::ISystemActionContext* context) override;

private:
    using State = Zephrun::PQPropertyStore::State;

    bool IsActive(const std::string& saveIdentifier) const {
        return m_isLoaded && saveIdentifier == m_activeSaveIdentifier;
    }
    bool SaveActive(bool canResolveConflicts);
    // Returns false and empties the list if neither the save nor its backup can be read.
    bool Read(const std::string& saveIdentifier, PQPropertyList& properties) const;
    bool Write(const PQPropertyList& properties, const std::string& saveIdentifier);

    static inline PQPropertyStore* s_internalInstance = nullptr;
    static inline SaveHandlers s_saveHandlers;
    static inline ModifySaveHandlers s_modifySaveHandlers;
    static inline ResolveConflictHandlers s_resolveConflictHandlers;
    static inline SaveHandlers s_saveSuccessHandlers;
    static inline LoadHandlers s_loadHandlers;

    std::unique_ptr<IPQSaveMethod> m_storage;
    int32_t m_clientVersion;
    PQPropertyList m_activeProperties;
    std::string m_activeSaveIdentifier{DefaultSaveIdentifier};
    State m_currentState = State::None;
    bool m_isLoaded = false;
};

} // namespace Corvane
