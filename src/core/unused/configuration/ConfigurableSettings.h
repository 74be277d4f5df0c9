#pragma once

#include "core/events/FastAction.h"
#include "core/values/Wrapping.h"
#include "platform/Errors.h"

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <ranges>
#include <vector>

namespace Zephrun {

// Identifies one layer of a ConfigurableSettings.
class SettingsHandle {
public:
    friend bool operator==(const SettingsHandle&, const SettingsHandle&) = default;

private:
    friend class ConfigurableSettings;
    int m_number = 0;
};

// A stack of layers that hold settings of any type, keyed by id. A read returns the topmost value or combines
// the values of all layers, and caches the result until the next write. Values whose type differs from the
// requested one are ignored.
class ConfigurableSettings {
public:
    enum class RetrievalOperation : int32_t {
        Base = 0, // the value of the lowest layer
        Latest = 1,
        LogicalAnd = 2,
        LogicalOr = 3,
        Multiply = 4,
        Addition = 5
    };

    ConfigurableSettings() { CreateOverride(); }

    // --- Writing ---

    // Writes to the base layer, which is never removed.
    template <class T>
    void SetBaseValue(int32_t id, T value) {
        AddOverride(m_layers.front().Handle, id, std::move(value));
    }
    template <class T>
    void SetBaseValue(int32_t id, T value, RetrievalOperation retrievalOperation) {
        SetBaseValue(id, std::move(value));
        SetRetrievalOperation<T>(id, retrievalOperation);
    }
    // Adds an empty layer on top.
    SettingsHandle CreateOverride();
    template <class T>
    SettingsHandle AddOverride(int32_t id, T value) {
        const SettingsHandle handle = CreateOverride();
        AddOverride(handle, id, std::move(value));
        return handle;
    }
    // Writes to an existing layer. The layer keeps its position, so newer layers still override it.
    template <class T>
    void AddOverride(const SettingsHandle& handle, int32_t id, T value) {
        Write(handle, id, std::any(std::move(value)));
    }
    // ClearOverrides empties the layer but keeps its position; RemoveOverrides deletes it.
    void ClearOverrides(const SettingsHandle& handle);
    void RemoveOverrides(const SettingsHandle& handle);

    // Sets how the values for `id` are combined; the default is Latest. An id that is not cached yet returns
    // `defaultValue` until a read updates the cache.
    template <class T>
    void SetRetrievalOperation(int32_t id, RetrievalOperation retrievalOperation, T defaultValue = {});

    // Invoked with the id after every write, even if the value did not change.
    FastAction<int32_t> OnSettingUpdated;

    // --- Reading ---

    bool HasSetting(int32_t id) const;
    // Returns the cached value, which may be stale unless `updateCacheIfDirty` is set. Returns nullopt if
    // there is no value.
    template <class T>
    std::optional<T> TryGet(int32_t id, bool updateCacheIfDirty);
    template <class T>
    T Get(int32_t id, bool updateCacheIfDirty, T defaultOutput = {}) {
        return TryGet<T>(id, updateCacheIfDirty).value_or(std::move(defaultOutput));
    }
    // Returns the values of all layers, base layer first. Move a list in to reuse its memory.
    template <class T>
    std::vector<T> GetStack(int32_t id, std::vector<T> values = {}) const;
    // Returns what the callback makes of these values.
    template <class T>
    T GetStack(int32_t id, const std::function<T(const std::vector<T>&)>& callback,
               std::vector<T> values = {}) const {
        return callback(GetStack<T>(id, std::move(values)));
    }

    // --- Combining ---

    enum class OperationAction : int32_t { Continue = 0, EarlyExit = 1 };
    // Combines one layer's value into `carrier`, the result of the layers above it. `carrier` starts empty.
    template <class T>
    using Operation = OperationAction (*)(const T& setting, std::optional<T>& carrier);
    // Adds or replaces the operations that combine values of type T.
    // A null argument keeps the current operation.
    template <class T>
    static void RegisterTypeOperations(Operation<T> logicalAnd, Operation<T> logicalOr, Operation<T> multiply,
                                       Operation<T> addition);

private:
    using Settings = std::map<int32_t, std::any>;
    struct Layer {
        SettingsHandle Handle;
        Settings Values;

        template <class T>
        const T* Find(int32_t id) const {
            const auto found = Values.find(id);
            return found == Values.end() ? nullptr : std::any_cast<T>(&found->second);
        }
    };
    struct CachedSetting {
        std::any Value;
        RetrievalOperation Operation = RetrievalOperation::Latest;
        bool IsDirty = false;
    };
    template <class T>
    struct TypeOperations {
        Operation<T> LogicalAnd = nullptr;
        Operation<T> LogicalOr = nullptr;
        Operation<T> Multiply = nullptr;
        Operation<T> Addition = nullptr;
    };

    template <class T>
    static TypeOperations<T> DefaultOperations();
    template <class T>
    static Operation<T> OperationFor(RetrievalOperation retrievalOperation);
    template <class T>
    std::optional<T> Resolve(int32_t id, RetrievalOperation retrievalOperation) const;

    std::vector<Layer>::iterator FindLayer(const SettingsHandle& handle);
    void Write(const SettingsHandle& handle, int32_t id, std::any value);
    void NotifyChanged(int32_t id);

    template <class T>
    static inline TypeOperations<T> s_operations = DefaultOperations<T>();
    static inline int s_lastHandle = 0; // shared, so that handles are unique across all instances

    std::vector<Layer> m_layers; // base layer first
    std::map<int32_t, CachedSetting> m_cachedSettings;
};

template <class T>
void ConfigurableSettings::SetRetrievalOperation(int32_t id, RetrievalOperation retrievalOperation,
                                                 T defaultValue) {
    const auto [cached, isNew] = m_cachedSettings.try_emplace(id);
    if (!isNew && cached->second.Operation == retrievalOperation) return;
    if (isNew) cached->second.Value = std::move(defaultValue);
    cached->second.Operation = retrievalOperation;
    NotifyChanged(id);
}

template <class T>
std::optional<T> ConfigurableSettings::TryGet(int32_t id, bool updateCacheIfDirty) {
    auto cached = m_cachedSettings.find(id);
    const bool isKnown = cached != m_cachedSettings.end();
    if (!updateCacheIfDirty || (isKnown && !cached->second.IsDirty)) {
        const T* known = isKnown ? std::any_cast<T>(&cached->second.Value) : nullptr;
        return known ? std::optional<T>(*known) : std::nullopt;
    }
    const auto operation = isKnown ? cached->second.Operation : RetrievalOperation::Latest;
    std::optional<T> value = Resolve<T>(id, operation);
    if (value) m_cachedSettings[id] = {*value, operation};
    return value;
}

template <class T>
std::vector<T> ConfigurableSettings::GetStack(int32_t id, std::vector<T> values) const {
    values.clear();
    for (const Layer& layer : m_layers) {
        if (const T* value = layer.Find<T>(id)) values.push_back(*value);
    }
    return values;
}

template <class T>
std::optional<T> ConfigurableSettings::Resolve(int32_t id, RetrievalOperation retrievalOperation) const {
    std::optional<T> joined;
    for (const Layer& layer : m_layers | std::views::reverse) {
        const T* value = layer.Find<T>(id);
        if (!value) continue;
        if (retrievalOperation == RetrievalOperation::Latest) return *value;
        if (retrievalOperation == RetrievalOperation::Base)
            joined = *value;
        else if (OperationFor<T>(retrievalOperation)(*value, joined) == OperationAction::EarlyExit)
            break;
    }
    return joined;
}

template <class T>
ConfigurableSettings::Operation<T> ConfigurableSettings::OperationFor(RetrievalOperation retrievalOperation) {
    const auto checked = [](Operation<T> operation, std::string_view name) {
        if (operation) return operation;
        throw NotImplementedError(std::string("No ")
                                      .append(name)
                                      .append(" operation available for type: ")
                                      .append(typeTag<T>.Name));
    };
    switch (retrievalOperation) {
    case RetrievalOperation::LogicalAnd:
        return checked(s_operations<T>.LogicalAnd, "LogicalAnd");
    case RetrievalOperation::LogicalOr:
        return checked(s_operations<T>.LogicalOr, "LogicalOr");
    case RetrievalOperation::Multiply:
        return checked(s_operations<T>.Multiply, "multiplication");
    case RetrievalOperation::Addition:
        return checked(s_operations<T>.Addition, "addition");
    default:
        throw OutOfRangeError("Retrieval operation not supported");
    }
}

template <class T>
ConfigurableSettings::TypeOperations<T> ConfigurableSettings::DefaultOperations() {
    using enum OperationAction;
    TypeOperations<T> defaults;
    if constexpr (std::is_same_v<T, bool>) {
        defaults.LogicalAnd = [](const bool& setting, std::optional<bool>& carrier) {
            carrier = carrier.value_or(true) && setting;
            return *carrier ? Continue : EarlyExit;
        };
        defaults.LogicalOr = [](const bool& setting, std::optional<bool>& carrier) {
            carrier = carrier.value_or(false) || setting;
            return Continue;
        };
    } else if constexpr (std::is_same_v<T, float>) {
        defaults.Multiply = [](const float& setting, std::optional<float>& carrier) {
            carrier = carrier.value_or(1) * setting;
            return *carrier == 0 ? EarlyExit : Continue;
        };
        defaults.Addition = [](const float& setting, std::optional<float>& carrier) {
            carrier = carrier.value_or(0) + setting;
            return Continue;
        };
    } else if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, int64_t>) {
        defaults.Multiply = [](const T& setting, std::optional<T>& carrier) {
            carrier = WrappingMultiply(carrier.value_or(1), setting);
            return *carrier == 0 ? EarlyExit : Continue;
        };
        defaults.Addition = [](const T& setting, std::optional<T>& carrier) {
            carrier = WrappingAdd(carrier.value_or(0), setting);
            return Continue;
        };
    }
    return defaults;
}

template <class T>
void ConfigurableSettings::RegisterTypeOperations(Operation<T> logicalAnd, Operation<T> logicalOr,
                                                  Operation<T> multiply, Operation<T> addition) {
    if (logicalAnd) s_operations<T>.LogicalAnd = logicalAnd;
    if (logicalOr) s_operations<T>.LogicalOr = logicalOr;
    if (multiply) s_operations<T>.Multiply = multiply;
    if (addition) s_operations<T>.Addition = addition;
}

} // namespace Zephrun
