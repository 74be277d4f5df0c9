#include "platform/interface/PointerSystem.h"

#include "platform/objects/Engine.h"

namespace platform {

DESCRIBE(PointerSystem, Component, dragThreshold)

namespace {

struct PointerSystems {
    std::vector<const PointerSystem*> AreOn;
};

} // namespace

const PointerSystem* PointerSystem::Current() {
    const auto& systems = Engine::State<PointerSystems>().AreOn;
    return systems.empty() ? nullptr : *std::ranges::max_element(systems, {}, &PointerSystem::CreationIndex);
}

void PointerSystem::OnEnable() { Engine::State<PointerSystems>().AreOn.push_back(this); }
void PointerSystem::OnDisable() { std::erase(Engine::State<PointerSystems>().AreOn, this); }

} // namespace platform
