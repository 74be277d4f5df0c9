/*
 * Keeps copies of prefabs for reuse: Spawn takes a free instance, adds one or reclaims a used one,
 * and Despawn makes it free again. m_poolProperties and m_poolContent are parallel lists, and a
 * pool's identifier holds the index into both. m_objectLookup leads from an object's creation
 * index back to its pool and position, so it must be updated whenever instances move. A pool has
 * to be initialised, which needs a prefab, before it can spawn. Delays run as routines that look
 * up their pool or instance again after every frame.
 */
#include "core/pooling/vxPrefabPool.h"

#include "platform/data/Resources.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"

#include <algorithm>

DESCRIBE_ENUM(Zephrun::vxPrefabPool::PoolProperties::Source, Prefab, Resource)
DESCRIBE_ENUM(Zephrun::vxPrefabPool::PoolProperties::Behaviour, CycleUsed, ExternalOwnership, ExpandIfFull,
              UnloadAssets, AutomaticCulling, Expanded, IgnoreTimeScale, ActiveForOneFrame)
DESCRIBE_ENUM(Zephrun::vxPrefabPool::InitialisationPoint, SceneLoaded, OnFirstUse, OnDemand)

namespace Zephrun {

DESCRIBE_RECORD(vxPrefabPool::PoolProperties, m_poolName, m_poolSource, m_resourceName, m_prefab,
                m_initialSize, m_maximumSize, m_behaviour, m_cullSize, m_cullDelay, m_keepObjectsEnabled)
DESCRIBE(vxPrefabPool, Component, m_poolProperties, m_initialisationPoint)

using Behaviour = vxPrefabPool::PoolProperties::Behaviour;

// The instances' hooks run inside these methods and may add pools, so a reference into m_poolProperties must
// not be kept across a call that can run a hook.

// --- Pools ---

void vxPrefabPool::OnCreate() { AddMissingContents(); }

void vxPrefabPool::OnStart() {
    // In OnFirstUse mode IsPrefabPoolPrepared fills the pools instead. In OnDemand mode the
    // configured pools wait for a call to InitialisePool.
    if (m_initialisationPoint == InitialisationPoint::SceneLoaded) InitialisePool();
}

// AddPool may be called before OnCreate has run.
void vxPrefabPool::AddMissingContents() {
    while (m_poolContent.size() < m_poolProperties.size()) {
        auto content = std::make_unique<PoolContent>();
        // The index is a shared integer, so that DeletePool can renumber or invalidate the handles
        // that callers already hold.
        content->m_identifier.m_index = std::make_shared<int32_t>(m_poolContent.size());
        m_poolContent.push_back(std::move(content));
    }
}

// The new pool is filled at once, whatever m_initialisationPoint says, provided that its prefab is
// available. The reference `added` survives hooks that add further pools, because the list holds
// pointers and the content itself does not move.
vxPrefabPool::PoolIdentifier vxPrefabPool::AddPool(PoolProperties properties) {
    m_poolProperties.push_back(std::move(properties));
    AddMissingContents();
    PoolContent& added = *m_poolContent.back();
    InitialisePoolContent(added);
    return added.m_identifier;
}

void vxPrefabPool::DeletePool(const PoolIdentifier& pool) {
    PoolContent* content = ContentOf(pool);
    if (!content) return;
    // A prefab that is a child of this object was created for the pool, so it is destroyed with the pool.
    Object* prefab = PropertiesOf(*content).m_prefab.Get();
    if (prefab && prefab->Parent() == &Owner()) Object::Destroy(prefab);
    // Despawning has to come first, because RemoveFreeInstances skips instances that are still
    // spawned.
    DespawnInstances(*content);
    RemoveFreeInstances(*content, 0);

    // Must be read before the integer is set to -1, because the caller's handle shares that
    // integer.
    const int32_t index = pool.Index();
    *content->m_identifier.m_index = -1;
    m_poolProperties.erase(m_poolProperties.begin() + index);
    m_poolContent.erase(m_poolContent.begin() + index);
    // Both lists have closed the gap, so later pools move down by one. If pool 1 of 0, 1 and 2 is
    // deleted, handles to pool 2 now hold 1.
    for (std::size_t i = index; i < m_poolContent.size(); ++i) --*m_poolContent[i]->m_identifier.m_index;
}

// The first match in pool order wins. If there is none, the empty identifier makes the other
// methods treat the pool as absent.
vxPrefabPool::PoolIdentifier vxPrefabPool::GetPool(std::string_view poolName) const {
    for (std::size_t i = 0; i < m_poolContent.size(); ++i) {
        if (EqualsIgnoringCase(m_poolProperties[i].m_poolName, poolName))
            return m_poolContent[i]->m_identifier;
    }
    return {};
}

// Turns a handle into its pool, or null. The shared integers are compared by address and not by
// value, because a handle from another vxPrefabPool may well hold an index that is in range here.
vxPrefabPool::PoolContent* vxPrefabPool::ContentOf(const PoolIdentifier& pool) const {
    if (!pool || pool.Index() >= std::ssize(m_poolContent)) return nullptr;
    PoolContent* const content = m_poolContent[pool.Index()].get();
    return content->m_identifier.m_index == pool.m_index ? content : nullptr; // null for a foreign handle
}

bool vxPrefabPool::Has(const PoolContent& pool, Behaviour behaviour) const {
    return HasFlag(m_poolProperties[pool.m_identifier.Index()].m_behaviour, behaviour);
}

// This is more than a query: in OnFirstUse mode it creates instances. It stops at the first pool
// that cannot be prepared, so later pools may remain unfilled.
bool vxPrefabPool::AreAllPrefabPoolsPrepared() {
    for (std::size_t i = 0; i < m_poolContent.size(); ++i) {
        if (!IsPrefabPoolPrepared(*m_poolContent[i])) return false;
    }
    return true;
}

bool vxPrefabPool::IsPrefabPoolPrepared(PoolContent& pool) {
    if (!pool.m_isInitialised && m_initialisationPoint == InitialisationPoint::OnFirstUse)
        InitialisePoolContent(pool);
    return pool.m_isInitialised;
}

void vxPrefabPool::InitialisePool() {
    // Counts by index, because a hook that calls AddPool may reallocate the list and would
    // invalidate an iterator.
    for (std::size_t i = 0; i < m_poolContent.size(); ++i) InitialisePoolContent(*m_poolContent[i]);
}

void vxPrefabPool::InitialisePool(const PoolIdentifier& pool) {
    if (PoolContent* content = ContentOf(pool)) InitialisePoolContent(*content);
}

void vxPrefabPool::InitialisePoolContent(PoolContent& pool) {
    if (pool.m_isInitialised) return;
    PoolProperties& properties = PropertiesOf(pool);
    if (properties.m_poolSource == PoolProperties::Source::Resource && !properties.m_resourceName.empty())
        properties.m_prefab = Resources::LoadObject(properties.m_resourceName);
    // The pool stays uninitialised without a prefab, so a later call tries again.
    if (!properties.m_prefab) return;
    // Set before any instance is created, so that a hook that uses this pool returns early above
    // and does not fill it a second time.
    pool.m_isInitialised = true;
    for (int32_t i = 0; i < PropertiesOf(pool).m_initialSize; ++i) AddInstanceToPool(pool);
    if (!Has(pool, Behaviour::ActiveForOneFrame)) return;
    // Activates each instance so that it is active for a frame before its first spawn. The routine
    // below then deactivates the unused ones, unless the pool keeps its objects enabled.
    for (std::size_t i = 0; i < pool.m_instances.size(); ++i) {
        if (Object* instance = pool.m_instances[i].Target.Get()) instance->SetActive(true);
    }
    if (!PropertiesOf(pool).m_keepObjectsEnabled) StartRoutine(DisableInstancesNextFrame(pool.m_identifier));
}

// Instances that were spawned in the meantime stay active.
Routine vxPrefabPool::DisableInstancesNextFrame(PoolIdentifier identifier) {
    // The routine carries an identifier and no pointer across the wait, because the pool may be
    // deleted before the next frame.
    co_await NextFrame();
    const PoolContent* pool = ContentOf(identifier);
    if (!pool) co_return;
    for (std::size_t i = 0; i < pool->m_instances.size(); ++i) {
        const Instance& instance = pool->m_instances[i];
        if (instance.Target && !instance.IsSpawned) instance.Target->SetActive(false);
    }
}

// --- Instances ---

void vxPrefabPool::AddInstanceToPool(PoolContent& pool) {
    const auto position = static_cast<int32_t>(pool.m_instances.size());
    pool.m_instances.emplace_back();
    // The position enters m_free only after the object exists, so a hook that spawns during the
    // copy cannot be given an unfinished instance.
    MakeInstance(pool, position);
    pool.m_free.reserve(pool.m_instances.capacity()); // so that a despawn never allocates
    pool.m_free.push_back(position);
    // std::greater makes this a min-heap, so the lowest free position is spawned first. Used
    // instances therefore gather at the front, while culling removes from the back.
    std::ranges::push_heap(pool.m_free, std::greater());
}

void vxPrefabPool::MakeInstance(PoolContent& pool, int32_t position) {
    Object& object = PropertiesOf(pool).m_prefab->Copy(&Owner());
    object.SetActive(PropertiesOf(pool).m_keepObjectsEnabled);
    // A pool named "Ring" on an object named "Pools" gives "Ring (via 'Pools')".
    object.SetName(Format("{0} (via '{1}')", PropertiesOf(pool).m_poolName, Owner().Name()));
    object.PrepareSubtree();
    // The entry is addressed by position only now, because hooks during the copy may have enlarged
    // m_instances and moved its elements.
    pool.m_instances[position] = {&object, object.CreationIndex()};
    m_objectLookup[object.CreationIndex()] = {&pool, position};
}

// Returns a copy of the location, or nothing for null and for objects that no pool here created. A
// cull shifts positions, so look the location up again after any call that may cull.
std::optional<vxPrefabPool::InstanceLocation> vxPrefabPool::Find(const Object* instance) const {
    const auto found = instance ? m_objectLookup.find(instance->CreationIndex()) : m_objectLookup.end();
    return found == m_objectLookup.end() ? std::nullopt : std::optional(found->second);
}

vxPrefabPool::SpawnState vxPrefabPool::GetState(const Object* instance) const {
    const std::optional<InstanceLocation> location = Find(instance);
    if (!location) return SpawnState::Unknown;
    return location->Get().IsSpawned ? SpawnState::Spawned : SpawnState::Despawned;
}

vxPrefabPool::SpawnState vxPrefabPool::GetState(const PoolIdentifier& pool, const Object* instance) const {
    const std::optional<InstanceLocation> location = Find(instance);
    return location && location->Pool == ContentOf(pool) ? GetState(instance) : SpawnState::Unknown;
}

Object* vxPrefabPool::Spawn(const PoolIdentifier& identifier) {
    PoolContent* pool = ContentOf(identifier);
    if (!pool || !IsPrefabPoolPrepared(*pool)) return nullptr;
    const PoolProperties& properties = PropertiesOf(*pool);
    const auto size = static_cast<int32_t>(pool->m_instances.size());
    // With a maximum of 2 and both instances in use, a third spawn adds an instance under
    // ExpandIfFull, reclaims the one spawned longest ago under CycleUsed, and otherwise returns
    // null. ExpandIfFull takes precedence if both are set.
    const bool mayGrow = size < properties.m_maximumSize || Has(*pool, Behaviour::ExpandIfFull);
    if (pool->m_free.empty() && mayGrow && properties.m_prefab) AddInstanceToPool(*pool);
    if (!pool->m_free.empty()) {
        // pop_heap moves the lowest position to the back, from where it can be removed.
        std::ranges::pop_heap(pool->m_free, std::greater());
        const int32_t position = pool->m_free.back();
        pool->m_free.pop_back();
        return SpawnInstance(*pool, position);
    }
    // TakeOldestPosition needs at least one instance to choose from.
    if (size == 0 || !Has(*pool, Behaviour::CycleUsed)) return nullptr;
    return SpawnInstance(*pool, TakeOldestPosition(*pool));
}

// The instances are sorted only once for each full cycle through the pool.
int32_t vxPrefabPool::TakeOldestPosition(PoolContent& pool) {
    while (true) {
        // The list is sorted in descending order, so the oldest spawn is at the back. If positions
        // 0, 1 and 2 have the spawn numbers 4, 6 and 5, they are returned in the order 0, 2, 1.
        if (pool.m_cycle.empty()) {
            for (int32_t i = 0; i < std::ssize(pool.m_instances); ++i)
                pool.m_cycle.emplace_back(pool.m_instances[i].LastSpawn, i);
            std::ranges::sort(pool.m_cycle, std::greater());
        }
        const auto [spawn, position] = pool.m_cycle.back();
        pool.m_cycle.pop_back();
        // An entry whose instance has been spawned again since the sort is out of date and is
        // skipped. A freshly built list always matches, so the loop ends.
        if (pool.m_instances[position].LastSpawn == spawn) return position;
    }
}

Object* vxPrefabPool::SpawnInstance(PoolContent& pool, int32_t position) {
    // The instance may have been destroyed together with a parent that it was left under.
    if (!pool.m_instances[position].Target) {
        if (!PropertiesOf(pool).m_prefab) return nullptr;
        // The replacement object has a new creation index, so the old key would otherwise stay in
        // the lookup.
        m_objectLookup.erase(pool.m_instances[position].Key);
        MakeInstance(pool, position);
    }
    // Taken only after MakeInstance, which may run hooks that move the instances.
    Instance& instance = pool.m_instances[position];
    instance.IsSpawned = true;
    // The new number also cancels delayed despawns of the previous spawn and outdates the
    // instance's entry in m_cycle.
    instance.LastSpawn = ++m_spawns;
    Object* object = instance.Target.Get();
    // Comes last, so that hooks already see the instance as spawned. `instance` is not used
    // afterwards, because those hooks may move the list.
    object->SetActive(true);
    return object;
}

bool vxPrefabPool::Despawn(Object* instance, float despawnDelay) {
    const std::optional<InstanceLocation> location = Find(instance);
    return location && Despawn(*location, despawnDelay);
}

bool vxPrefabPool::Despawn(const PoolIdentifier& identifier, Object* instance, float despawnDelay) {
    PoolContent* pool = ContentOf(identifier);
    if (!pool || !IsPrefabPoolPrepared(*pool)) return false;
    const std::optional<InstanceLocation> location = Find(instance);
    return location && location->Pool == pool && Despawn(*location, despawnDelay);
}

// Returns true once the instance is known, even if the despawn is still to come or the instance
// was already free. A delay of 0 or less takes effect at once.
bool vxPrefabPool::Despawn(const InstanceLocation& location, float despawnDelay) {
    const Instance& instance = location.Get();
    if (despawnDelay > 0)
        StartRoutine(DelayInstanceDespawn(instance.Target, instance.LastSpawn, despawnDelay));
    else
        DespawnInstance(location);
    return true;
}

// Applies to one spawn only: it is cancelled if the instance is despawned or spawned again in the meantime.
Routine vxPrefabPool::DelayInstanceDespawn(Ref<Object> instance, std::uint64_t spawn, float delay) {
    // A delay of 0.05 with frames of 0.02 ends after the third frame, at 0.06.
    for (float elapsed = 0; elapsed < delay;) {
        co_await NextFrame();
        const std::optional<InstanceLocation> location = Find(instance.Get());
        if (!location || !location->Get().IsSpawned || location->Get().LastSpawn != spawn) co_return;
        elapsed += DeltaOf(*location->Pool);
    }
    // The lookup cannot fail here: the delay is above 0, so the loop has run at least once, and
    // nothing has waited since its last check.
    DespawnInstance(*Find(instance.Get()));
}

float vxPrefabPool::DeltaOf(const PoolContent& pool) const {
    // Under IgnoreTimeScale a single long frame counts for no more than MaximumDelta.
    return Has(pool, Behaviour::IgnoreTimeScale) ? std::min(Time::UnscaledDelta(), MaximumDelta)
                                                 : Time::Delta();
}

// The location is passed by value, because hooks and culling can change or erase the lookup entry
// it came from.
void vxPrefabPool::DespawnInstance(InstanceLocation location) {
    PoolContent& pool = *location.Pool;
    Instance& instance = location.Get();
    // Only the first despawn frees the position. Pushing it twice would hand the same instance to
    // two callers.
    if (std::exchange(instance.IsSpawned, false)) {
        pool.m_free.push_back(location.Position);
        std::ranges::push_heap(pool.m_free, std::greater());
    }
    if (Object* object = instance.Target.Get()) {
        if (!PropertiesOf(pool).m_keepObjectsEnabled) object->SetActive(false);
        if (!Has(pool, Behaviour::ExternalOwnership)) object->SetParent(&Owner());
    }
    // m_isCulling is set while a delayed cull is pending, so further despawns do not start a
    // second one.
    if (!Has(pool, Behaviour::AutomaticCulling) || pool.m_isCulling || !IsInstanceCullingRequired(pool))
        return;
    if (PropertiesOf(pool).m_cullDelay != 0)
        StartRoutine(DelayInstanceCulling(pool.m_identifier));
    else
        CullExcessiveInstances(pool);
}

void vxPrefabPool::DespawnPool() {
    for (std::size_t i = 0; i < m_poolContent.size(); ++i) DespawnInstances(*m_poolContent[i]);
}

void vxPrefabPool::DespawnPool(const PoolIdentifier& pool) {
    if (PoolContent* content = ContentOf(pool)) DespawnInstances(*content);
}

// Iterates over keys, because each despawn may cull the pool and shift the remaining instances.
void vxPrefabPool::DespawnInstances(PoolContent& pool) {
    std::vector<std::uint64_t> keys;
    for (const Instance& instance : pool.m_instances) {
        if (instance.IsSpawned) keys.push_back(instance.Key);
    }
    for (const std::uint64_t key : keys) {
        const auto found = m_objectLookup.find(key);
        // The key may be gone, because a hook of an earlier despawn can free this instance and
        // have it culled.
        if (found != m_objectLookup.end()) DespawnInstance(found->second);
    }
}

// --- Culling and resetting ---

bool vxPrefabPool::IsInstanceCullingRequired(const PoolContent& pool) const {
    const std::size_t cullSize = m_poolProperties[pool.m_identifier.Index()].m_cullSize;
    // The difference is the number of used instances. With a cull size of 5 and 8 instances, 6 in
    // use prevent a cull, while 5 in use allow one that removes the 3 free ones.
    return pool.m_instances.size() > cullSize && pool.m_instances.size() - pool.m_free.size() <= cullSize;
}

void vxPrefabPool::CullPool() {
    for (const auto& pool : m_poolContent) CullPool(pool->m_identifier);
}

void vxPrefabPool::CullPool(const PoolIdentifier& pool) {
    PoolContent* content = ContentOf(pool);
    if (content && IsInstanceCullingRequired(*content)) CullExcessiveInstances(*content);
}

void vxPrefabPool::CullExcessiveInstances(PoolContent& pool) {
    pool.m_isCulling = false; // cancels a pending delayed cull
    RemoveFreeInstances(pool, PropertiesOf(pool).m_cullSize);
}

Routine vxPrefabPool::DelayInstanceCulling(PoolIdentifier identifier) {
    ContentOf(identifier)->m_isCulling = true;
    // The delay is read again for each frame, so a change to it applies to a wait that is already
    // running.
    for (float elapsed = 0; elapsed < PropertiesOf(*ContentOf(identifier)).m_cullDelay;) {
        co_await NextFrame();
        const PoolContent* pool = ContentOf(identifier);
        if (!pool || !pool->m_isCulling) co_return; // the pool was deleted or culled in the meantime
        elapsed += DeltaOf(*pool);
    }
    ContentOf(identifier)->m_isCulling = false;
    // CullPool tests the need again, because instances may have been spawned during the delay.
    CullPool(identifier);
}

// Removes from the back. Later instances shift down, so the lookup is updated afterwards.
void vxPrefabPool::RemoveFreeInstances(PoolContent& pool, int32_t sizeToKeep) {
    auto excess = static_cast<int32_t>(pool.m_instances.size()) - sizeToKeep;
    // Going backwards, an erase shifts only positions that were already visited. To keep 5 of 8
    // with only position 5 in use, 7, 6 and 4 are removed and the used instance moves to 4.
    // Spawned instances are kept even if the pool then stays above sizeToKeep.
    for (auto i = static_cast<int32_t>(pool.m_instances.size()) - 1; i >= 0 && excess > 0; --i) {
        if (pool.m_instances[i].IsSpawned) continue;
        m_objectLookup.erase(pool.m_instances[i].Key);
        Object::Destroy(pool.m_instances[i].Target.Get());
        pool.m_instances.erase(pool.m_instances.begin() + i);
        --excess;
    }
    // Both lists hold positions, which the removals have shifted.
    pool.m_cycle.clear();
    pool.m_free.clear();
    for (std::size_t i = 0; i < pool.m_instances.size(); ++i) {
        const auto position = static_cast<int32_t>(i);
        m_objectLookup[pool.m_instances[i].Key].Position = position;
        if (!pool.m_instances[i].IsSpawned) pool.m_free.push_back(position); // sorted, so a valid heap
    }
}

void vxPrefabPool::ResetPool() {
    for (const auto& pool : m_poolContent) ResetPool(pool->m_identifier);
}

void vxPrefabPool::ResetPool(const PoolIdentifier& identifier) {
    PoolContent* pool = ContentOf(identifier);
    // A pool with an instance still in use is left untouched.
    if (!pool || pool->m_free.size() != pool->m_instances.size()) return;
    RemoveFreeInstances(*pool, 0);
    // The pool can now be filled again, by InitialisePool or, in OnFirstUse mode, by its next use.
    pool->m_isInitialised = false;
    if (PropertiesOf(*pool).m_poolSource != PoolProperties::Source::Resource) return;
    // Cleared before ReleaseUnused, so that this pool no longer holds the prefab. The next
    // initialisation loads it again by name.
    PropertiesOf(*pool).m_prefab = nullptr;
    if (Has(*pool, Behaviour::UnloadAssets)) Resources::ReleaseUnused();
}

} // namespace Zephrun
