#pragma once

#include "core/events/FastAction.h"
#include "core/values/Wrapping.h"
#include "platform/Errors.h"

#include <any>
#include <map>
#include <optional>
#include <ranges>
#include <vector>

namespace Zephrun {

// Names one layer of the settings.
class SettingsHandle {
public:
    friend bool operator==(const SettingsHandle&, const SettingsHandle&) = default;

private:
    friend class ConfigurableSettings;
    int m_number = 0;
};

// Settings of any type by number, in layers that lie on one another. A read takes the newest value, or joins
// those of all layers, and remembers the result until somebody writes. Values of another type than the one
// that is asked for do not count.
class ConfigurableSettings {
public:
    enum class RetrievalOperation : int32_t {
        Base = 0, // the oldest value
        Latest = 1,
        LogicalAnd = 2,
        LogicalOr = 3,
        Multiply = 4,
        Addition = 5
    };

    ConfigurableSettings() { CreateOverride(); }

    // --- Writing ---

    // The lowest layer, which stays for good.
    template <class T>
    void SetBaseValue(int32_t id, T value) {
        AddOverride(m_layers.front().Handle, id, std::move(value));
    }
    template <class T>
    void SetBaseValue(int32_t id, T value, RetrievalOperation retrievalOperation) {
        SetBaseValue(id, std::move(value));
        SetRetrievalOperation<T>(id, retrievalOperation);
    }
    // A new layer on top.
    SettingsHandle CreateOverride();
    template <class T>
    SettingsHandle AddOverride(int32_t id, T value) {
        const SettingsHandle handle = CreateOverride();
        AddOverride(handle, id, std::move(value));
        return handle;
    }
    // Into a layer, which keeps its place: newer ones still cover it.
    template <class T>
    void AddOverride(const SettingsHandle& handle, int32_t id, T value) {
        Write(handle, id, std::any(std::move(value)));
    }
    // The first one keeps the empty layer in its place.
    void ClearOverrides(const SettingsHandle& handle);
    void RemoveOverrides(const SettingsHandle& handle);

    // How the id's values are joined from now on; Latest counts where nobody says so. An id that was never
    // read has the default value until a read updates it.
    template <class T>
    void SetRetrievalOperation(int32_t id, RetrievalOperation retrievalOperation, T defaultValue = {});

    // Gets the id after every write, also when the value is the old one.
    FastAction<int32_t> OnSettingUpdated;

    // --- Reading ---

    bool HasSetting(int32_t id) const;
    // What was found last is good enough unless the caller wants it updated. None when there is no value.
    template <class T>
    std::optional<T> TryGet(int32_t id, bool updateCacheIfDirty);
    template <class T>
    T Get(int32_t id, bool updateCacheIfDirty, T defaultOutput = {}) {
        return TryGet<T>(id, updateCacheIfDirty).value_or(std::move(defaultOutput));
    }
    // The values of all layers, the lowest first.
    template <class T>
    std::vector<T> GetStack(int32_t id) const;

    // --- Joining ---

    enum class OperationAction : int32_t { Continue = 0, EarlyExit = 1 };
    // Joins the value of the next lower layer to what the ones above it gave, which is none at first.
    template <class T>
    using Operation = OperationAction (*)(const T& setting, std::optional<T>& carrier);
    // For a type that cannot be joined yet, or in another way. None leaves an operation as it is.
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
    static TypeOperations<T> UsualOperations();
    template <class T>
    static Operation<T> OperationFor(RetrievalOperation retrievalOperation);
    template <class T>
    std::optional<T> Resolve(int32_t id, RetrievalOperation retrievalOperation) const;

    std::vector<Layer>::iterator FindLayer(const SettingsHandle& handle);
    void Write(const SettingsHandle& handle, int32_t id, std::any value);
    void TellChanged(int32_t id);

    template <class T>
    static inline TypeOperations<T> s_operations = UsualOperations<T>();
    static inline int s_lastHandle = 0; // of all settings, so that none takes another's handle for its own

    std::vector<Layer> m_layers; // the lowest first
    std::map<int32_t, CachedSetting> m_cachedSettings;
};

template <class T>
void ConfigurableSettings::SetRetrievalOperation(int32_t id, RetrievalOperation retrievalOperation,
                                                 T defaultValue) {
    const auto [cached, isNew] = m_cachedSettings.try_emplace(id);
    if (!isNew && cached->second.Operation == retrievalOperation) return;
    if (isNew) cached->second.Value = std::move(defaultValue);
    cached->second.Operation = retrievalOperation;
    TellChanged(id);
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
std::vector<T> ConfigurableSettings::GetStack(int32_t id) const {
    std::vector<T> values;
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
ConfigurableSettings::TypeOperations<T> ConfigurableSettings::UsualOperations() {
    using enum OperationAction;
    TypeOperations<T> usual;
    if constexpr (std::is_same_v<T, bool>) {
        usual.LogicalAnd = [](const bool& setting, std::optional<bool>& carrier) {
            carrier = carrier.value_or(true) && setting;
            return *carrier ? Continue : EarlyExit;
        };
        usual.LogicalOr = [](const bool& setting, std::optional<bool>& carrier) {
            carrier = carrier.value_or(false) || setting;
            return Continue;
        };
    } else if constexpr (std::is_same_v<T, float>) {
        usual.Multiply = [](const float& setting, std::optional<float>& carrier) {
            carrier = carrier.value_or(1) * setting;
            return *carrier == 0 ? EarlyExit : Continue;
        };
        usual.Addition = [](const float& setting, std::optional<float>& carrier) {
            carrier = carrier.value_or(0) + setting;
            return Continue;
        };
    } else if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, int64_t>) {
        usual.Multiply = [](const T& setting, std::optional<T>& carrier) {
            carrier = WrappingMultiply(carrier.value_or(1), setting);
            return *carrier == 0 ? EarlyExit : Continue;
        };
        usual.Addition = [](const T& setting, std::optional<T>& carrier) {
            carrier = WrappingAdd(carrier.value_or(0), setting);
            return Continue;
        };
    }
    return usual;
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
