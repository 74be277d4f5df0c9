#include "core/unused/configuration/SystemConfiguration.h"

#include "core/log/PQOutput.h"
#include "core/systems/ProcessManager.h"
#include "core/text/PQCRC32.h"
#include "core/unused/configuration/RuntimeConfiguration.h"
#include "platform/data/Resources.h"

namespace Zephrun {

SystemConfiguration& SystemConfiguration::Get() {
    if (ProcessManager::IsSystemNull<SystemConfiguration>())
        ProcessManager::RegisterSystem<SystemConfiguration>().Get()->InitialiseRuntimeConfiguration();
    return *ProcessManager::GetSystem<SystemConfiguration>();
}

void SystemConfiguration::InitialiseRuntimeConfiguration() {
    const auto active = Resources::Load<ActiveRuntimeConfiguration>(ActiveRuntimeConfiguration::FileName);
    if (!active || !active->ActiveConfig) return;
    for (const auto& asset : active->ActiveConfig->Assets()) {
        if (asset)
            AddConfig(asset);
        else
            PQOutput::LogError(
                "Null config asset in ActiveRuntimeConfiguration, please update or remove this entry.");
    }
}

SettingsHandle SystemConfiguration::AddConfig(std::shared_ptr<SystemConfigurationAsset> configuration,
                                              std::optional<int32_t> crc) {
    const int32_t id = crc.value_or(PQCRC32::GenerateInt(configuration->Class().Name()));
    return Get().m_configuration.AddOverride(id, std::move(configuration));
}

std::shared_ptr<SystemConfigurationAsset> SystemConfiguration::GetConfig(const ClassInfo& type) {
    using Asset = std::shared_ptr<SystemConfigurationAsset>;
    const int32_t id = PQCRC32::GenerateInt(type.Name());
    if (const std::optional<Asset> known = Get().m_configuration.TryGet<Asset>(id, true)) return *known;
    const Asset created = std::static_pointer_cast<SystemConfigurationAsset>(type.Factories().MakeAsset());
    AddConfig(created);
    return created;
}

} // namespace Zephrun
