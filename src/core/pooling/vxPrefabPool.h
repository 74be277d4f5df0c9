#pragma once

#include "core/Platform.h"
#include "platform/objects/Object.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Zephrun {

// Named pools of reusable objects. Free instances are children of this component's object. A caller looks up
// its pool once, spawns and positions an instance, and later despawns it instead of destroying it.
class vxPrefabPool : public Component {
    REFLECTED
public:
    // The most seconds that one frame can contribute to a real-time delay.
    static constexpr float MaximumDelta = 1;

    struct PoolProperties {
        REFLECTED_RECORD

        enum class Source : int32_t { Prefab = 0, Resource = 1 };
        enum class Behaviour : int32_t {
            CycleUsed = 1,          // a full pool reuses the oldest spawned instance
            ExternalOwnership = 2,  // a despawned instance keeps its current parent
            ExpandIfFull = 4,       // the pool may grow beyond its maximum size
            UnloadAssets = 8,       // a reset unloads unused resources
            AutomaticCulling = 16,  // every despawn may trigger a cull
            Expanded = 32,          // not used
            IgnoreTimeScale = 64,   // delays count real time
            ActiveForOneFrame = 128 // activates the initial instances once to run their creation hooks
        };

        std::string m_poolName;
        Source m_poolSource = Source::Prefab;
        std::string m_resourceName;
        Ref<Object> m_prefab;
        int32_t m_initialSize = 0;
        int32_t m_maximumSize = 0;
        Behaviour m_behaviour{};
        int32_t m_cullSize = 0;
        float m_cullDelay = 0;
        bool m_keepObjectsEnabled = false; // instances stay active while they are free
    };

    enum class InitialisationPoint : int32_t { SceneLoaded = 0, OnFirstUse = 1, OnDemand = 2 };
    enum class SpawnState : int32_t { Spawned = 0, Despawned = 1, Unknown = 2 };

    // A handle to a pool. It stays valid while the pool exists, even if other pools are deleted.
    class PoolIdentifier {
    public:
        int32_t Index() const { return m_index ? *m_index : -1; }
        explicit operator bool() const { return Index() >= 0; }

    private:
        friend class vxPrefabPool;
        std::shared_ptr<int32_t> m_index;
    };

    // The properties of all pools, in index order.
    const std::vector<PoolProperties>& Pools() const { return m_poolProperties; }
    bool InitialisesAutomatically() const { return m_initialisationPoint != InitialisationPoint::OnDemand; }

    // Returns the first pool with this name, ignoring case.
    PoolIdentifier GetPool(std::string_view poolName) const;

    // Returns the free instance that was created first, or a new one if the pool may grow, or, with
    // `CycleUsed`, the instance that was spawned longest ago. Returns null if none is available or the pool
    // is not prepared.
    Object* Spawn(const PoolIdentifier& pool);
    // Despawns immediately or after `despawnDelay` seconds. A delayed despawn is cancelled if the instance is
    // despawned or spawned again first. Returns false if this component or pool does not own the instance.
    bool Despawn(Object* instance, float despawnDelay = 0);
    bool Despawn(const PoolIdentifier& pool, Object* instance, float despawnDelay = 0);
    SpawnState GetState(const Object* instance) const;
    SpawnState GetState(const PoolIdentifier& pool, const Object* instance) const;

    PoolIdentifier AddPool(PoolProperties properties);
    void DeletePool(const PoolIdentifier& pool);

    void InitialisePool();
    void InitialisePool(const PoolIdentifier& pool);
    bool AreAllPrefabPoolsPrepared();
    // Returns a pool to its uninitialised state, unless one of its instances is spawned.
    void ResetPool();
    void ResetPool(const PoolIdentifier& pool);
    void CullPool();
    void CullPool(const PoolIdentifier& pool);
    void DespawnPool();
    void DespawnPool(const PoolIdentifier& pool);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct Instance {
        Ref<Object> Target;
        std::uint64_t Key; // key in m_objectLookup
        std::uint64_t LastSpawn = 0;
        bool IsSpawned = false;
    };
    struct PoolContent {
        PoolIdentifier m_identifier;
        std::vector<Instance> m_instances;
        std::vector<int32_t> m_free; // min-heap of free positions
        // For a full pool with CycleUsed: (spawn number, position) pairs, oldest last. An entry is skipped if
        // its instance has been spawned again since.
        std::vector<std::pair<std::uint64_t, int32_t>> m_cycle;
        bool m_isInitialised = false;
        bool m_isCulling = false; // a delayed cull is pending
    };
    struct InstanceLocation {
        PoolContent* Pool;
        int32_t Position;
        Instance& Get() const { return Pool->m_instances[Position]; }
    };

    void AddMissingContents();
    PoolContent* ContentOf(const PoolIdentifier& pool) const;
    PoolProperties& PropertiesOf(const PoolContent& pool) {
        return m_poolProperties[pool.m_identifier.Index()];
    }
    bool Has(const PoolContent& pool, PoolProperties::Behaviour behaviour) const;
    std::optional<InstanceLocation> Find(const Object* instance) const;
    float DeltaOf(const PoolContent& pool) const;

    void InitialisePoolContent(PoolContent& pool);
    bool IsPrefabPoolPrepared(PoolContent& pool);
    void AddInstanceToPool(PoolContent& pool);
    void MakeInstance(PoolContent& pool, int32_t position);

    static int32_t TakeOldestPosition(PoolContent& pool);
    Object* SpawnInstance(PoolContent& pool, int32_t position);
    bool Despawn(const InstanceLocation& location, float despawnDelay);
    void DespawnInstance(InstanceLocation location);
    void DespawnInstances(PoolContent& pool);

    bool IsInstanceCullingRequired(const PoolContent& pool) const;
    void CullExcessiveInstances(PoolContent& pool);
    void RemoveFreeInstances(PoolContent& pool, int32_t sizeToKeep);

    Routine DelayInstanceDespawn(Ref<Object> instance, std::uint64_t spawn, float delay);
    Routine DelayInstanceCulling(PoolIdentifier identifier);
    Routine DisableInstancesNextFrame(PoolIdentifier identifier);

    std::vector<PoolProperties> m_poolProperties;
    InitialisationPoint m_initialisationPoint = InitialisationPoint::SceneLoaded;

    std::vector<std::unique_ptr<PoolContent>> m_poolContent; // parallel to m_poolProperties
    // Keyed by CreationIndex(), which is unique.
    std::unordered_map<std::uint64_t, InstanceLocation> m_objectLookup;
    std::uint64_t m_spawns = 0;
};

} // namespace Zephrun

template <>
inline constexpr bool platform::isFlagSet<Zephrun::vxPrefabPool::PoolProperties::Behaviour> = true;
