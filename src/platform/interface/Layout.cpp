/*
 * Enabled layouts enter themselves in a list in the engine's state and leave it when disabled.
 * Both entry points run layouts deepest first, so a parent that measures its children sees the
 * sizes their own layouts gave them.
 */
#include "platform/interface/Layout.h"

#include "platform/objects/Engine.h"

namespace platform {

DESCRIBE(Layout, Component, LayOutNow)

namespace {

struct LayoutList {
    std::vector<Layout*> Layouts; // the enabled ones
};

} // namespace

void Layout::LayOutNow() {
    std::vector<Layout*> layouts = Owner().GetAllInSubtree<Layout>();
    // Stable, so layouts of equal depth keep their order from the subtree.
    std::ranges::stable_sort(layouts, std::greater(), &Layout::Depth);
    for (Layout* layout : layouts) layout->LayOut();
}

void Layout::LayOutAll() {
    std::vector<Layout*>& layouts = Engine::State<LayoutList>().Layouts;
    std::ranges::sort(layouts, std::greater(), &Layout::Depth);
    for (Layout* layout : layouts) layout->LayOut();
}

void Layout::OnEnable() { Engine::State<LayoutList>().Layouts.push_back(this); }
void Layout::OnDisable() { std::erase(Engine::State<LayoutList>().Layouts, this); }

// Counts the object itself: a root has depth 1, its child 2.
int Layout::Depth() const {
    int depth = 0;
    for (const Object* object = &Owner(); object; object = object->Parent()) ++depth;
    return depth;
}

} // namespace platform
