#pragma once

#include "platform/reflection/ClassInfo.h"

#include <cstdint>
#include <type_traits>

namespace platform {

// The base class of objects and components; a Ref can point to it. A destroyed entity stays in memory until
// the end of the frame.
class Entity {
public:
    // The indirection that a Ref points to. A slot outlives its entity and is reused with a new generation.
    struct Slot {
        Entity* Occupant = nullptr;
        std::uint32_t Generation = 1;
    };

    Entity();
    virtual ~Entity();
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;

    virtual const ClassInfo& Class() const = 0;

    // Unique and increasing. Breaks ties in execution order: the older entity comes first.
    std::uint64_t CreationIndex() const { return m_creationIndex; }
    // A marked entity gets no more per-frame calls, but searches still find it.
    bool IsMarkedForDestruction() const { return m_isMarkedForDestruction; }

protected:
    // Makes every Ref to this entity null.
    void InvalidateRefs();

    bool m_isMarkedForDestruction = false;

private:
    template <class T>
    friend class Ref;

    Slot* m_slot;
    std::uint64_t m_creationIndex;
};

// A weak reference for fields and closures. It is two words, cheap to copy, and becomes null when its entity
// is destroyed. Parameters and locals use plain pointers.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target) return;
        const Entity* entity = target;
        m_slot = entity->m_slot;
        m_generation = m_slot ? m_slot->Generation : 0;
    }

    T* Get() const {
        if (!m_slot || m_slot->Generation != m_generation) return nullptr;
        return static_cast<T*>(m_slot->Occupant);
    }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    const Entity::Slot* m_slot = nullptr;
    std::uint32_t m_generation = 0;
};

// Maps the entities of a copied tree to their copies.
class CopyMap {
public:
    void Add(const Entity& original, Entity& copy) { m_copies.emplace_back(&original, &copy); }
    // Call this after the last Add(), before any lookup.
    void Sort();
    // Returns the entity itself if it has no copy.
    Entity* CopyOf(Entity* entity) const;
    // Redirects every reference inside a value to its copy.
    void RemapReferences(const ValueType& type, void* value) const;

private:
    std::vector<std::pair<const Entity*, Entity*>> m_copies; // sorted by Sort()
};

} // namespace platform
