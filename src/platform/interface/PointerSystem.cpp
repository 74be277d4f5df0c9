/*
 * Enabled pointer systems enter themselves in a list in the engine's state. Current picks the one
 * with the highest creation index, regardless of the order of enabling, or returns null if there
 * is none.
 */
#include "platform/interface/PointerSystem.h"

#include "platform/objects/Engine.h"

namespace platform {

DESCRIBE(PointerSystem, Component, dragThreshold)

namespace {

struct PointerSystems {
    std::vector<const PointerSystem*> Enabled;
};

} // namespace

const PointerSystem* PointerSystem::Current() {
    const auto& systems = Engine::State<PointerSystems>().Enabled;
    return systems.empty() ? nullptr : *std::ranges::max_element(systems, {}, &PointerSystem::CreationIndex);
}

void PointerSystem::OnEnable() { Engine::State<PointerSystems>().Enabled.push_back(this); }
void PointerSystem::OnDisable() { std::erase(Engine::State<PointerSystems>().Enabled, this); }

} // namespace platform
