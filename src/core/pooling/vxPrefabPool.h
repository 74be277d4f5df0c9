#pragma once

#include "core/Platform.h"
#include "platform/objects/Object.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Zephrun {

// Named pools of objects that are used again and again. Free instances stand below the component's object.
// A caller looks its pool up once, spawns an instance, places it, and gives it back instead of destroying it.
class vxPrefabPool : public Component {
    REFLECTED
public:
    // The most that one frame counts for in delays of real time.
    static constexpr float MaximumDelta = 1;

    struct PoolProperties {
        REFLECTED_RECORD

        enum class Source : int32_t { Prefab = 0, Resource = 1 };
        enum class Behaviour : int32_t {
            CycleUsed = 1,          // a full pool hands the oldest spawned instance out again
            ExternalOwnership = 2,  // what is given back stays below its last parent
            ExpandIfFull = 4,       // the maximum size does not hold
            UnloadAssets = 8,       // with a reset, loaded data that nobody uses may go
            AutomaticCulling = 16,  // every despawn may cull
            Expanded = 32,          // not used
            IgnoreTimeScale = 64,   // delays count real time
            ActiveForOneFrame = 128 // each first instance is active once, so that its creation hooks are over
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

    // Names one pool for as long as it exists, also when others before it are deleted.
    class PoolIdentifier {
    public:
        int32_t Index() const { return m_index ? *m_index : -1; }
        explicit operator bool() const { return Index() >= 0; }

    private:
        friend class vxPrefabPool;
        std::shared_ptr<int32_t> m_index;
    };

    // Of all its pools, in their order.
    const std::vector<PoolProperties>& Pools() const { return m_poolProperties; }
    bool FillsItself() const { return m_initialisationPoint != InitialisationPoint::OnDemand; }

    // Letter case does not count; the first pool of the name is found.
    PoolIdentifier GetPool(std::string_view poolName) const;

    // The free instance that was made first, else a new one while the pool may grow, else with `CycleUsed`
    // the one that was spawned longest ago. None when there is none, or the pool is not prepared.
    Object* Spawn(const PoolIdentifier& pool);
    // At once, or after so many seconds, unless it was given back or spawned again since. False for what this
    // component did not make, or not for this pool.
    bool Despawn(Object* instance, float despawnDelay = 0);
    bool Despawn(const PoolIdentifier& pool, Object* instance, float despawnDelay = 0);
    SpawnState GetState(const Object* instance) const;
    SpawnState GetState(const PoolIdentifier& pool, const Object* instance) const;

    PoolIdentifier AddPool(PoolProperties properties);
    void DeletePool(const PoolIdentifier& pool);

    void InitialisePool();
    void InitialisePool(const PoolIdentifier& pool);
    bool AreAllPrefabPoolsPrepared();
    // Back to where nothing is initialised, unless an instance is in use.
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
        std::uint64_t Key; // in the lookup
        std::uint64_t LastSpawn = 0;
        bool IsSpawned = false;
    };
    struct PoolContent {
        PoolIdentifier m_identifier;
        std::vector<Instance> m_instances;
        std::vector<int32_t> m_free; // positions in a heap, the lowest on top
        // Of a full pool that cycles: spawns with their positions, the oldest last. What has been spawned
        // again since is passed over.
        std::vector<std::pair<std::uint64_t, int32_t>> m_cycle;
        bool m_isInitialised = false;
        bool m_isCulling = false; // a delayed cull is on its way
    };
    struct Place {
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
    std::optional<Place> Find(const Object* instance) const;
    float DeltaOf(const PoolContent& pool) const;

    void InitialisePoolContent(PoolContent& pool);
    bool IsPrefabPoolPrepared(PoolContent& pool);
    void AddInstanceToPool(PoolContent& pool);
    void MakeInstance(PoolContent& pool, int32_t position);

    static int32_t TakeOldestPosition(PoolContent& pool);
    Object* SpawnInstance(PoolContent& pool, int32_t position);
    bool Despawn(const Place& place, float despawnDelay);
    void DespawnInstance(Place place);
    void DespawnInstances(PoolContent& pool);

    bool IsInstanceCullingRequired(const PoolContent& pool) const;
    void CullExcessiveInstances(PoolContent& pool);
    void RemoveFreeInstances(PoolContent& pool, int32_t sizeToKeep);

    Routine DelayInstanceDespawn(Ref<Object> instance, std::uint64_t spawn, float delay);
    Routine DelayInstanceCulling(PoolIdentifier identifier);
    Routine DisableInstancesNextFrame(PoolIdentifier identifier);

    std::vector<PoolProperties> m_poolProperties;
    InitialisationPoint m_initialisationPoint = InitialisationPoint::SceneLoaded;

    std::vector<std::unique_ptr<PoolContent>> m_poolContent; // in the order of the properties
    std::unordered_map<std::uint64_t, Place> m_objectLookup; // by the age of the object, which no other has
    std::uint64_t m_spawns = 0;
};

} // namespace Zephrun

template <>
inline constexpr bool platform::isFlagSet<Zephrun::vxPrefabPool::PoolProperties::Behaviour> = true;
