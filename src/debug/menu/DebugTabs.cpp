/*
 * Keeps the position of the chosen tab in state held by the engine, which outlives the page, and
 * selects that tab when the page starts.
 */
#include "debug/menu/DebugTabs.h"

#include "platform/interface/Toggle.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE(DebugTabs, Component)

namespace {

struct LastTab {
    std::size_t Index = 0;
};

} // namespace

void DebugTabs::OnStart() {
    Component::OnStart();
    const auto tabs = Owner().GetAllInSubtree<Toggle>();
    for (Toggle* tab : tabs) tab->onClick.Add(this, &DebugTabs::Remember);
    tabs.at(Engine::State<LastTab>().Index)->SetIsOn(true);
}

void DebugTabs::Remember() {
    const auto tabs = Owner().GetAllInSubtree<Toggle>();
    const auto selected = std::ranges::find_if(tabs, &Toggle::isOn);
    // The position counts in GetAllInSubtree order, the same list OnStart indexes.
    Engine::State<LastTab>().Index = static_cast<std::size_t>(selected - tabs.begin());
}

} // namespace Zephrun
