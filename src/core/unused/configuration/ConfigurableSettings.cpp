#include "core/unused/configuration/ConfigurableSettings.h"

#include "core/log/PQOutput.h"

namespace Zephrun {

SettingsHandle ConfigurableSettings::CreateOverride() {
    SettingsHandle handle;
    handle.m_number = ++s_lastHandle;
    m_layers.push_back({handle, {}});
    return handle;
}

void ConfigurableSettings::Write(const SettingsHandle& handle, int32_t id, std::any value) {
    const auto layer = FindLayer(handle);
    if (layer == m_layers.end())
        return PQOutput::LogError("Attempting to update settings that have not been created yet");
    layer->Values.insert_or_assign(id, std::move(value));
    NotifyChanged(id);
}

void ConfigurableSettings::ClearOverrides(const SettingsHandle& handle) {
    const auto layer = FindLayer(handle);
    if (layer == m_layers.end())
        return PQOutput::LogError("Attempting to clear settings that have not been created yet");
    for (const auto& [id, value] : std::exchange(layer->Values, {})) NotifyChanged(id);
}

void ConfigurableSettings::RemoveOverrides(const SettingsHandle& handle) {
    const auto layer = FindLayer(handle);
    if (layer == m_layers.end()) return;
    const Settings removed = std::move(layer->Values);
    m_layers.erase(layer);
    for (const auto& [id, value] : removed) NotifyChanged(id);
}

bool ConfigurableSettings::HasSetting(int32_t id) const {
    return std::ranges::any_of(m_layers, [&](const Layer& layer) { return layer.Values.contains(id); });
}

std::vector<ConfigurableSettings::Layer>::iterator
ConfigurableSettings::FindLayer(const SettingsHandle& handle) {
    return std::ranges::find(m_layers, handle, &Layer::Handle);
}

void ConfigurableSettings::NotifyChanged(int32_t id) {
    const auto cached = m_cachedSettings.find(id);
    if (cached != m_cachedSettings.end()) cached->second.IsDirty = true;
    OnSettingUpdated.Invoke(id);
}

} // namespace Zephrun
