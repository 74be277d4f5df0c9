#include "platform/interface/Layout.h"

#include "platform/objects/Engine.h"

namespace platform {

DESCRIBE(Layout, Component, LayOutNow)

namespace {

struct LayoutList {
    std::vector<Layout*> Layouts; // that are on
};

} // namespace

void Layout::LayOutNow() {
    std::vector<Layout*> below = Owner().GetAllInSubtree<Layout>();
    std::ranges::stable_sort(below, std::greater(), &Layout::Level);
    for (Layout* layout : below) layout->LayOut();
}

void Layout::LayOutAll() {
    std::vector<Layout*>& layouts = Engine::State<LayoutList>().Layouts;
    std::ranges::sort(layouts, std::greater(), &Layout::Level);
    for (Layout* layout : layouts) layout->LayOut();
}

void Layout::OnEnable() { Engine::State<LayoutList>().Layouts.push_back(this); }
void Layout::OnDisable() { std::erase(Engine::State<LayoutList>().Layouts, this); }

int Layout::Level() const {
    int level = 0;
    for (const Object* object = &Owner(); object; object = object->Parent()) ++level;
    return level;
}

} // namespace platform
