/*
 * Walks the object tree down through Children and up through Parent to find, order, copy or change
 * objects. Two kinds of order are offered: a path of indices that is compared element by element,
 * and a single number that packs the position into fractions. Nothing is cached between calls, so
 * each answer reflects the hierarchy at that moment.
 */
#include "core/objects/ObjectUtils.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Layers.h"
#include "platform/physics/Collider.h"
#include "platform/text/Unicode.h"
#include "platform/world/MeshRenderer.h"

namespace Zephrun {

namespace {

// `text` selects which string is compared, so one search serves both names and tags. An object is
// tested before its children, so the topmost match on a branch wins.
Object* FindDescendant(Object& source, std::string_view sought, const std::string& (Object::*text)() const) {
    if ((source.*text)() == sought) return &source;
    for (const auto& child : source.Children()) {
        if (Object* found = FindDescendant(*child, sought, text)) return found;
    }
    return nullptr;
}

// Returns the object's path as indices: its scene's index, then the sibling indices from the root down.
std::vector<int> IndexPathOf(const Object& object) {
    // Filled from the object upwards and reversed at the end. A scene that is not in Scenes::All()
    // gets the index after the last one, so its objects sort after those of the listed scenes.
    std::vector<int> indices;
    for (const Object* at = &object; at; at = at->Parent()) indices.push_back(at->IndexInParent());
    const auto scene = std::ranges::find(Scenes::All(), object.InScene(), &std::unique_ptr<Scene>::get);
    indices.push_back(static_cast<int>(scene - Scenes::All().begin()));
    std::ranges::reverse(indices);
    return indices;
}

} // namespace

Object* ObjectUtils::FindInChildren(Object& source, std::string_view name) {
    return FindDescendant(source, name, &Object::Name);
}

Object* ObjectUtils::FindTagInChildren(Object& source, std::string_view tag) {
    return FindDescendant(source, tag, &Object::Tag);
}

void ObjectUtils::SetLayerRecursively(Object& object, std::string_view layerName) {
    // The optional is tested, not the number in it, so layer 0 is applied like any other.
    if (const std::optional<int> layer = Layers::Find(layerName)) SetLayerRecursively(object, *layer);
}

std::string ObjectUtils::GetGameObjectPath(const Object& object, std::string_view separator) {
    if (!object.Parent()) return object.Name();
    return GetGameObjectPath(*object.Parent(), separator).append(separator).append(object.Name());
}

void ObjectUtils::SetLayerRecursively(Object& object, int newLayer) {
    object.SetLayer(newLayer);
    for (const auto& child : object.Children()) SetLayerRecursively(*child, newLayer);
}

const Scene& ObjectUtils::Templates() { return Engine::Get().TemplateScene(); }

const Object* ObjectUtils::InterfaceElementOf(const Collider* hit) {
    return hit && hit->Get<Rectangle>() ? &hit->Owner() : nullptr;
}

void ObjectUtils::AddMeshFilterAndRenderer(Object& parent, std::shared_ptr<const Mesh> mesh,
                                           const Material& material, int sortOrder) {
    MeshRenderer& renderer = parent.Add<MeshRenderer>();
    renderer.SetMesh(std::move(mesh));
    renderer.UniqueMaterial() = material;
    renderer.sortingOrder = sortOrder;
}

Object& ObjectUtils::SpawnPrefab(const Object& prefab, glm::vec3 position, glm::quat rotation,
                                 Object* parent) {
    Object& copy = prefab.Copy(parent);
    copy.SetLocalPosition(position);
    copy.SetLocalRotation(rotation);
    return copy;
}

void ObjectUtils::SetChildrenActive(Object& object, bool active) {
    // The size is read again at each step, so the loop stays within the list even if SetActive
    // changes it.
    for (std::size_t i = 0; i < object.Children().size(); ++i) object.Children()[i]->SetActive(active);
}

void ObjectUtils::DestroyChildren(Object& object) {
    for (const auto& child : object.Children()) Object::Destroy(child.get());
}

void ObjectUtils::SortChildrenByName(Object& container) {
    // The pointers are collected first, because SetIndexInParent reorders the list being read.
    // Indices are then assigned in ascending order, so that placing a child does not disturb those
    // placed before it.
    std::vector<std::pair<std::string, Object*>> children;
    for (const auto& child : container.Children()) children.emplace_back(ToLower(child->Name()), child.get());
    std::ranges::stable_sort(children, {}, &std::pair<std::string, Object*>::first);
    for (std::size_t i = 0; i < children.size(); ++i)
        children[i].second->SetIndexInParent(static_cast<int>(i));
}

int ObjectUtils::GetDepthInHierarchy(const Object& object) {
    int depth = 0;
    for (const Object* above = object.Parent(); above; above = above->Parent()) ++depth;
    return depth;
}

double ObjectUtils::GetGlobalHierarchyIndex(const Object& object) {
    const double index = object.IndexInParent();
    const Object* const parent = object.Parent();
    if (!parent) return index;
    // Lies strictly between 0 and 1 and is divided by ten for each level. The second of three
    // children of root 2 gets 2 + 2/4 = 2.5. Its only child adds 1/2 divided by 10, giving 2.55,
    // which is still below the next sibling's 2.75.
    const double part = (index + 1) / static_cast<double>(parent->Children().size() + 1);
    return GetGlobalHierarchyIndex(*parent) +
           part / std::pow(10.0f, static_cast<float>(GetDepthInHierarchy(*parent)));
}

bool ObjectUtils::GameObjectsHierarchySort(const Object& x, const Object& y) {
    // Vectors compare element by element and a prefix comes first, so a parent precedes its
    // descendants: {0, 2} < {0, 2, 1} < {0, 3}.
    return IndexPathOf(x) < IndexPathOf(y);
}

void ObjectUtils::ActionForEachChildAtDepth(Object& parent, const Visit& callback, int targetDepth,
                                            bool ignoreIfParentInactive, int currentDepth) {
    for (const auto& child : parent.Children()) {
        // With the default currentDepth, a targetDepth of 1 visits the grandchildren. The callback
        // also receives inactive objects, because the flag is tested only before descending.
        if (currentDepth == targetDepth)
            callback(*child);
        else if (child->IsActive() || !ignoreIfParentInactive)
            ActionForEachChildAtDepth(*child, callback, targetDepth, ignoreIfParentInactive,
                                      currentDepth + 1);
    }
}

void ObjectUtils::GetAllChildren_LeafFirst(const Object& parent, std::vector<Object*>& list) {
    for (const auto& child : parent.Children()) {
        GetAllChildren_LeafFirst(*child, list);
        list.push_back(child.get());
    }
}

} // namespace Zephrun
