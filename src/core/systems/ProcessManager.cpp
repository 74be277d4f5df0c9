#include "core/systems/ProcessManager.h"

#include "platform/objects/Engine.h"

#include <unordered_map>

namespace Zephrun {

namespace {

struct Registry {
    std::vector<std::shared_ptr<SystemInfo>> m_inOrder;
    std::unordered_map<std::string_view, std::shared_ptr<SystemInfo>> m_systemDictionary;
    std::vector<ISystemUpdateable*> m_systemUpdateableList;
};

Registry& Systems() { return Engine::State<Registry>(); }

std::shared_ptr<SystemInfo> Find(std::string_view systemName) {
    const Registry& registry = Systems();
    const auto found = registry.m_systemDictionary.find(systemName);
    return found == registry.m_systemDictionary.end() ? nullptr : found->second;
}

void RemoveSystem(SystemInfo& info) {
    auto& updateables = Systems().m_systemUpdateableList;
    const auto found = std::ranges::find(updateables, dynamic_cast<ISystemUpdateable*>(info.System));
    if (found != updateables.end()) updateables.erase(found);
    info.System = nullptr;
}

} // namespace

std::shared_ptr<SystemInfo> ProcessManager::InfoOf(std::string_view systemName, bool autoRegister) {
    if (auto known = Find(systemName)) return known;
    auto info = std::make_shared<SystemInfo>(std::string(systemName));
    if (autoRegister) {
        Systems().m_systemDictionary.emplace(info->Name, info);
        Systems().m_inOrder.push_back(info);
    }
    return info;
}

std::shared_ptr<SystemInfo> ProcessManager::Register(ISystem* system, std::string_view systemName,
                                                     bool canReplace, bool noException) {
    auto info = InfoOf(systemName, true);
    if (!info->System || canReplace)
        info->System = system;
    else if (info->System != system && !noException)
        throw InvalidOperationError("Trying to register over a system with the same name");
    return info;
}

void ProcessManager::AddToUpdateList(ISystem* system) {
    if (auto* updateable = dynamic_cast<ISystemUpdateable*>(system))
        Systems().m_systemUpdateableList.push_back(updateable);
}

void ProcessManager::TakeOwnership(std::unique_ptr<ISystem> system) {
    Engine::State<std::vector<std::unique_ptr<ISystem>>>().push_back(std::move(system));
}

void ProcessManager::UnregisterSystem(std::string_view systemName) {
    if (const auto info = Find(systemName)) RemoveSystem(*info);
}

void ProcessManager::UnregisterSystem(const ISystem* system) {
    for (const auto& info : Systems().m_inOrder) {
        if (info->System == system) RemoveSystem(*info);
    }
}

bool ProcessManager::IsSystemNull(std::string_view systemName) {
    const auto info = Find(systemName);
    return !info || !info->System;
}

void ProcessManager::ForEachSystem(const std::function<void(ISystem*, const SystemRef<>&)>& callback) {
    // Iterate by index, because the callback may register new names.
    const auto& systems = Systems().m_inOrder;
    for (std::size_t i = 0; i < systems.size(); ++i) callback(systems[i]->System, SystemRef<>(systems[i]));
}

void ProcessManager::ForEachSystemSafe(const std::function<void(ISystem*, const SystemRef<>&)>& callback) {
    ForEachSystem([&](ISystem* system, const SystemRef<>& systemRef) {
        if (system) callback(system, systemRef);
    });
}

void ProcessManager::ProcessSystemAction(SystemAction action, ISystemActionContext* context) {
    ForEachSystemSafe(
        [&](ISystem* system, const SystemRef<>&) { system->ProcessSystemAction(action, context); });
}

void ProcessManager::OnUpdate(float delta) {
    const auto& updateables = Systems().m_systemUpdateableList;
    for (std::size_t i = 0; i < updateables.size(); ++i) updateables[i]->OnUpdate(delta);
}

void ProcessManager::ForceReset() { Systems() = {}; }

} // namespace Zephrun
