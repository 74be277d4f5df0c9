/*
 * Maintains the tree of objects and runs the component hooks that its changes cause. Attaching,
 * reparenting and SetActive() end in RefreshActivity(), which first updates the flags of the
 * subtree and collects its components on the shared stack s_batches, then runs the hooks, so that
 * these may change the tree themselves. Ownership moves between sibling lists through Detach() and
 * Link(). Destroy() only marks an entity for the engine, while DestroyNow() runs the destroy hooks
 * at once and hands the memory to the engine, which keeps it until the end of the frame.
 */
#include "platform/objects/Object.h"

#include "platform/Errors.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Layers.h"

#include <algorithm>

namespace platform {

DESCRIBE_ROWS(Object, IsActive, SetActive, Name, SetName, LocalPosition, SetLocalPosition, LocalRotation,
              SetLocalRotation, LocalScale, SetLocalScale)
const ClassInfo Object::s_class("Object", {}, nullptr, Described::rows);

namespace {

// A stack of batches: the components affected by a change or a message, in hierarchy order. A hook may cause
// another change, whose batch is then pushed on top of the current one.
std::vector<Component*> s_batches;

void Deliver(Component& receiver, std::string_view operation, std::span<const Argument> arguments) {
    // Tested at delivery and not only at collection, because an earlier receiver may have
    // deactivated this object.
    if (!receiver.Owner().IsActiveInHierarchy()) return;
    const Member* member = receiver.Class().FindOperation(operation, arguments.size());
    // A component without an operation of this name and argument count is skipped silently; only
    // wrong argument types are an error.
    if (!member) return;
    if (!member->Operation->Accepts(arguments)) {
        throw TypeMismatchError(std::string(receiver.Class().Name())
                                    .append(".")
                                    .append(operation)
                                    .append(" does not accept the arguments that were sent to \"")
                                    .append(receiver.Name())
                                    .append("\""));
    }
    member->Operation->Call(&receiver, member->Pointer, arguments.data(), nullptr);
}

} // namespace

Object& Object::Make(std::string_view name, Object* parent) { return MakeIn(Scenes::Active(), name, parent); }

Object& Object::MakeIn(Scene& scene, std::string_view name, Object* parent) {
    return Attach(std::unique_ptr<Object>(new Object(name)), parent, scene);
}

void Object::SetLayer(int layer) {
    // Valid layers are 0 to 31; a rejected value leaves the old layer in place.
    if (layer < 0 || layer >= Layers::Count)
        throw OutOfRangeError("\"" + m_name + "\" cannot be put on layer " + std::to_string(layer));
    m_layer = layer;
}

// --- Activation ---

void Object::SetActive(bool active) {
    if (active == m_isActive) return;
    m_isActive = active;
    RefreshActivity();
}

void Object::RefreshActivity() {
    if (!m_scene) return; // already destroyed
    const std::size_t start = s_batches.size();
    // A root takes its state from its scene, so objects in a scene that is not activated stay
    // inactive and run no creation hooks.
    CollectChanged(m_parent ? m_parent->m_isActiveInHierarchy : m_scene->m_isActivated);
    RunBatch(start);
}

void Object::CollectChanged(bool parentActive) {
    const bool active = m_isActive && parentActive;
    // If the effective state of this object stays the same, so does that of its descendants.
    // Setting a child active under an inactive parent therefore ends here.
    if (active == m_isActiveInHierarchy) return;
    m_isActiveInHierarchy = active;
    for (const auto& component : m_components) s_batches.push_back(component.get());
    for (const auto& child : m_children) child->CollectChanged(active);
}

// All OnCreate() hooks of the batch run before the first OnEnable().
void Object::RunBatch(std::size_t start) {
    // Nested batches are pushed above this end and popped again before their hook returns. The
    // loops use indices because such a push may reallocate the stack.
    const std::size_t end = s_batches.size();
    for (std::size_t i = start; i < end; ++i) {
        // Reads the current flag, since an earlier hook in this batch may have changed it after
        // the collection.
        if (s_batches[i]->Owner().m_isActiveInHierarchy)
            s_batches[i]->RunCreationHook();
        else
            s_batches[i]->StopRoutines();
    }
    for (std::size_t i = start; i < end; ++i) s_batches[i]->Refresh();
    s_batches.resize(start);
}

void Scene::Activate() {
    // Set before any hook runs, so that roots created by hooks become active too.
    m_isActivated = true;
    const std::size_t start = s_batches.size();
    // This loop changes only flags and the batch. Hooks may add roots, so they wait until the
    // iteration is over.
    for (const auto& root : m_roots) root->CollectChanged(true);
    Object::RunBatch(start);
}

// --- The tree ---

std::vector<std::unique_ptr<Object>>& Object::Siblings() const {
    // Needs a parent or a scene. A destroyed root has neither, which is why the index methods
    // return early for destroyed objects.
    return m_parent ? m_parent->m_children : m_scene->m_roots;
}

Object& Object::Attach(std::unique_ptr<Object> object, Object* parent, Scene& scene) {
    Object& attached = Link(std::move(object), parent, scene);
    // Comes after linking, so that creation hooks already see the final parent and scene.
    attached.RefreshActivity();
    return attached;
}

Object& Object::Link(std::unique_ptr<Object> object, Object* parent, Scene& scene) {
    Object& linked = *object;
    linked.m_parent = parent;
    // An object put under a destroyed parent still joins its children, which keeps the returned
    // reference usable for now, but it gets the same state as the rest of that subtree: marked,
    // without a scene and with null Refs.
    if (parent && parent->IsDestroyed()) {
        linked.MarkForDestruction();
        linked.LeaveScene();
    } else {
        linked.EnterScene(parent ? *parent->m_scene : scene);
    }
    // Siblings() reads the parent and scene, so both must be settled before this line.
    linked.Siblings().push_back(std::move(object));
    // It may have been marked through its former parent, whose destruction no longer reaches it.
    if (linked.m_isMarkedForDestruction) Engine::Get().m_marked.push_back(&linked);
    linked.InvalidateWorldMatrix();
    linked.NotifyParentChanged();
    return linked;
}

// Transfers ownership to the caller. The scene pointer stays set, and SetParent() passes it on to
// Link(). The object must not be destroyed yet, because IndexInParent() would then return 0
// whatever its real place.
std::unique_ptr<Object> Object::Detach() {
    auto& siblings = Siblings();
    const auto position = siblings.begin() + IndexInParent();
    std::unique_ptr<Object> self = std::move(*position);
    siblings.erase(position);
    m_parent = nullptr;
    return self;
}

void Object::EnterScene(Scene& scene) {
    // A subtree shares one scene, so if this object is already in it, its descendants are too.
    if (m_scene == &scene) return;
    m_scene = &scene;
    for (const auto& child : m_children) child->EnterScene(scene);
}

void Object::SetParent(Object* parent, Keep keep) {
    if (parent == m_parent || m_isBeingDestroyed) return;
    // Joining a destroyed parent means sharing its fate, with destroy hooks run first.
    if (parent && parent->IsDestroyed()) return DestroyNow(this);
    // An object counts as part of its own subtree, so this also stops it from becoming its own
    // parent.
    if (parent && parent->IsInSubtreeOf(*this)) {
        throw InvalidOperationError("\"" + m_name + "\" cannot become a child of \"" + parent->m_name +
                                    "\", which is in its own subtree");
    }
    // The world pose depends on the ancestors, so it must be read before the parent changes.
    const glm::vec3 position = Position();
    const glm::quat rotation = Rotation();
    const glm::vec3 scale = Scale();
    Link(Detach(), parent, *m_scene);
    // Under a parent with zero scale, no local pose can preserve the world pose.
    const glm::vec3 parentScale = parent ? parent->Scale() : glm::vec3(1);
    if (keep == Keep::WorldPose && parentScale.x != 0 && parentScale.y != 0 && parentScale.z != 0) {
        // A world scale of 6 under a parent scale of 2 becomes a local scale of 3. Written
        // directly, because SetPose() invalidates the matrix afterwards.
        m_localScale = scale / parentScale;
        SetPose(position, rotation);
    }
    // Last, so that activation hooks see the restored pose.
    RefreshActivity();
}

void Object::NotifyParentChanged() {
    // Indices and a fresh size keep the loop valid if a hook adds components.
    for (std::size_t i = 0; i < m_components.size(); ++i) m_components[i]->OnParentChanged();
    for (std::size_t i = 0; i < m_children.size(); ++i) m_children[i]->NotifyParentChanged();
}

int Object::IndexInParent() const {
    if (IsDestroyed()) return 0;
    const auto& siblings = Siblings();
    return static_cast<int>(std::ranges::find(siblings, this, &std::unique_ptr<Object>::get) -
                            siblings.begin());
}

void Object::SetIndexInParent(int index) {
    if (IsDestroyed()) return;
    auto& siblings = Siblings();
    const int from = IndexInParent();
    // With 4 siblings, an index of 9 becomes 3 and a negative one becomes 0.
    const int to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    const auto first = siblings.begin();
    // Rotating keeps the order of the other siblings. In A B C D, moving B from 1 to 3 gives A C D
    // B; moving D from 3 to 1 gives A D B C.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
}

bool Object::IsInSubtreeOf(const Object& other) const {
    const Object* object = this;
    while (object && object != &other) object = object->m_parent;
    return object != nullptr;
}

Object& Object::Root() {
    Object* object = this;
    while (object->m_parent) object = object->m_parent;
    return *object;
}

Object* Object::FindChild(std::string_view path) const {
    // For "a/b" this is "a", and "b" is left for the recursive call. Without a slash it is the
    // whole path, which the size comparison below detects.
    const std::string_view name = path.substr(0, path.find('/'));
    for (const auto& child : m_children) {
        if (child->m_name != name) continue;
        if (name.size() == path.size()) return child.get();
        // Siblings may share a name, so a failed branch does not end the search; the next child
        // with this name is tried.
        if (Object* found = child->FindChild(path.substr(name.size() + 1))) return found;
    }
    return nullptr;
}

// Searches depth first: a match deep under the first child wins over a later direct child.
Object* Object::FindDescendant(std::string_view name) const {
    for (const auto& child : m_children) {
        if (child->m_name == name) return child.get();
        if (Object* found = child->FindDescendant(name)) return found;
    }
    return nullptr;
}

// --- Components ---

Component& Object::Add(const ClassInfo& component) {
    if (!component.Factories().MakeComponent) {
        throw InvalidArgumentError("\"" + std::string(component.Name()) + "\" cannot be added to \"" +
                                   m_name + "\": it is abstract or not a component");
    }
    // The component lives on the heap, so this reference stays valid when a hook adds more
    // components and the vector grows.
    Component& added = *m_components.emplace_back(component.Factories().MakeComponent());
    added.m_owner = this;
    added.OnParentChanged();
    // The owner's Refs are already null, so those to its new component must be as well.
    if (IsDestroyed()) added.InvalidateRefs();
    // On an inactive object these hooks wait for the batch that activates it.
    if (m_isActiveInHierarchy) {
        added.RunCreationHook();
        added.Refresh();
    }
    return added;
}

Component* Object::Get(const ClassInfo& component) const {
    for (const auto& candidate : m_components) {
        if (candidate->Class().IsA(component)) return candidate.get();
    }
    return nullptr;
}

Component* Object::GetInSubtree(const ClassInfo& component, Include include) const {
    // Nothing below an inactive object is active, so the whole branch can be skipped.
    if (include == Include::Active && !m_isActiveInHierarchy) return nullptr;
    if (Component* found = Get(component)) return found;
    for (const auto& child : m_children) {
        if (Component* found = child->GetInSubtree(component, include)) return found;
    }
    return nullptr;
}

Component* Object::GetInAncestors(const ClassInfo& component, Include include) const {
    for (const Object* object = this; object; object = object->m_parent) {
        // Unlike in the downward search, the walk goes on: an ancestor of an inactive object may
        // be active.
        if (include == Include::Active && !object->m_isActiveInHierarchy) continue;
        if (Component* found = object->Get(component)) return found;
    }
    return nullptr;
}

void Object::Collect(const ClassInfo& component, Include, std::vector<Component*>& found) const {
    for (const auto& candidate : m_components) {
        if (candidate->Class().IsA(component)) found.push_back(candidate.get());
    }
}

void Object::CollectInSubtree(const ClassInfo& component, Include include,
                              std::vector<Component*>& found) const {
    if (include == Include::Active && !m_isActiveInHierarchy) return;
    // Results are appended without clearing the vector, which lets SendArgumentsToSubtree()
    // collect on top of batches still in progress.
    Collect(component, include, found);
    for (const auto& child : m_children) child->CollectInSubtree(component, include, found);
}

void Object::PrepareSubtree() {
    for (Component* component : GetAllInSubtree<Component>(Include::Inactive)) component->OnPrepare();
}

// --- Messages ---

void Object::SendArguments(std::string_view operation, std::span<const Argument> arguments) {
    for (std::size_t i = 0; i < m_components.size(); ++i) Deliver(*m_components[i], operation, arguments);
}

// Iterates over a snapshot, because a receiver may remove objects from the tree.
void Object::SendArgumentsToSubtree(std::string_view operation, std::span<const Argument> arguments) {
    // Restores the stack on every way out, including when a receiver throws.
    struct Batch {
        const std::size_t Start = s_batches.size();
        ~Batch() { s_batches.resize(Start); }
    } const batch;
    CollectInSubtree(Component::s_class, Include::Active, s_batches);
    // Fixed here, because a receiver may push batches of its own above it.
    const std::size_t end = s_batches.size();
    for (std::size_t i = batch.Start; i < end; ++i) Deliver(*s_batches[i], operation, arguments);
}

// --- Copies ---

Object& Object::Copy(Object* parent) const {
    // References are redirected in a second pass, because a field may point to an entity that is
    // copied later. This happens before Attach(), so creation hooks find references that already
    // lead into the copy.
    CopyMap copies;
    std::unique_ptr<Object> copy = CopyTree(copies);
    copies.Sort();
    copy->RemapReferences(copies);
    return Attach(std::move(copy), parent, Scenes::Active());
}

std::unique_ptr<Object> Object::CopyTree(CopyMap& copies) const {
    std::unique_ptr<Object> copy(new Object(m_name));
    copies.Add(*this, *copy);
    copy->m_tag = m_tag;
    copy->m_layer = m_layer;
    copy->m_isActive = m_isActive;
    copy->m_localPosition = m_localPosition;
    copy->m_localRotation = m_localRotation;
    copy->m_localScale = m_localScale;
    for (const auto& component : m_components) {
        // The copy is not active yet, so OnCreate() waits until it is attached with its fields
        // filled. OnParentChanged() does run here, before the fields are copied.
        Component& clone = copy->Add(component->Class());
        copies.Add(*component, clone);
        clone.m_isEnabled = component->m_isEnabled;
        component->Class().CopyFields(component.get(), &clone);
    }
    for (const auto& child : m_children) {
        std::unique_ptr<Object> clone = child->CopyTree(copies);
        // Linked by hand, without a scene or notifications; Attach() on the topmost copy reaches
        // the whole tree with both.
        clone->m_parent = copy.get();
        copy->m_children.push_back(std::move(clone));
    }
    return copy;
}

void Object::RemapReferences(const CopyMap& copies) {
    for (const auto& component : m_components) {
        for (const ClassInfo* info = &component->Class(); info; info = info->Base()) {
            for (const Member& member : info->Members()) {
                // A static field is shared with the originals, so redirecting it would change them
                // too.
                if (member.Field && !member.IsStatic)
                    copies.RemapReferences(*member.Field, member.FieldOf(component.get()));
            }
        }
    }
    for (const auto& child : m_children) child->RemapReferences(copies);
}

// --- Destruction ---

void Object::Destroy(Entity* entity) {
    // An entity that is already marked is not queued again.
    if (!entity || entity->IsMarkedForDestruction()) return;
    // An entity is either an object or a component, so comparing the class descriptor is enough to
    // choose the cast.
    if (&entity->Class() == &s_class)
        static_cast<Object*>(entity)->MarkForDestruction();
    else
        static_cast<Component*>(entity)->MarkForDestruction();
    Engine::Get().m_marked.push_back(entity);
}

void Object::Destroy(Object* object, float seconds) {
    // The delay counts in scaled time. The target is held as a Ref, so destroying it earlier
    // leaves a null entry instead of a dangling pointer.
    if (object) Engine::Get().m_delayedDestructions.push_back({Time::Scaled() + seconds, object});
}

// Marks the whole subtree, while Destroy() queues only its top entity.
void Object::MarkForDestruction() {
    m_isMarkedForDestruction = true;
    for (const auto& component : m_components) component->MarkForDestruction();
    for (const auto& child : m_children) child->MarkForDestruction();
}

void Object::DestroyNow(Object* object) {
    // The flag stops a destroy hook from starting the destruction of the same object again.
    if (object && !object->m_isBeingDestroyed) object->FinishDestruction();
}

// Repeats marking, collecting and running hooks until a pass finds no component with m_isCreated
// set. The loop therefore depends on RunDestroyHooks() clearing that flag.
void Object::FinishDestruction() {
    const std::size_t start = s_batches.size();
    // The destroy hooks may create new descendants, which must be destroyed too.
    while (MarkForDestruction(), CollectForDestruction(), s_batches.size() > start) {
        const std::size_t end = s_batches.size();
        for (std::size_t i = start; i < end; ++i) s_batches[i]->RunDestroyHooks();
        s_batches.resize(start);
    }
    if (IsDestroyed()) return; // a hook has destroyed an ancestor
    // Must come before LeaveScene(): finding the siblings of a root needs the scene pointer that
    // it clears.
    std::unique_ptr<Object> self = Detach();
    LeaveScene();
    Engine::Get().m_destroyed.push_back(std::move(self));
}

void Object::CollectForDestruction() {
    // Set before the hooks run, so that SetParent() and DestroyNow() ignore the objects of this
    // subtree from then on.
    m_isBeingDestroyed = true;
    for (const auto& component : m_components) {
        // Components that were never created get no destroy hooks.
        if (component->m_isCreated) s_batches.push_back(component.get());
    }
    for (const auto& child : m_children) child->CollectForDestruction();
}

void Object::LeaveScene() {
    m_scene = nullptr;
    m_isBeingDestroyed = true;
    // Cleared directly rather than through RefreshActivity(), so no batch of hooks runs for it.
    m_isActiveInHierarchy = false;
    InvalidateRefs();
    for (const auto& component : m_components) component->InvalidateRefs();
    for (const auto& child : m_children) child->LeaveScene();
}

void Object::RemoveNow(Component* component) {
    component->RunDestroyHooks();
    auto& siblings = component->m_owner->m_components;
    // Looked up after the hooks, which may have added components and moved the vector's elements.
    const auto position = std::ranges::find(siblings, component, &std::unique_ptr<Component>::get);
    component->InvalidateRefs();
    // Ownership moves to the engine first, so erasing the emptied entry frees nothing while the
    // component's code may still be running.
    Engine::Get().m_destroyed.push_back(std::move(*position));
    siblings.erase(position);
}

} // namespace platform
