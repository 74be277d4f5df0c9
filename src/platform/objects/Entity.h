#pragma once

#include "platform/reflection/ClassInfo.h"

#include <cstdint>
#include <type_traits>

namespace platform {

// What scenes are made of, objects and components: lives in memory until the end of the frame in which it
// goes, and can be referred to by a Ref.
class Entity {
public:
    // Where references look. A slot outlives its entity and serves others after it, under another generation.
    struct Slot {
        Entity* Occupant = nullptr;
        std::uint32_t Generation = 1;
    };

    Entity();
    virtual ~Entity();
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;

    virtual const ClassInfo& Class() const = 0;

    // Rises with every entity of the program: the older one comes first where orders are equal.
    std::uint64_t CreationIndex() const { return m_creationIndex; }
    // Marked for destruction; from then on it gets no calls, though it is still found and counted.
    bool IsMarkedForDestruction() const { return m_isMarkedForDestruction; }

protected:
    // From here on references read none.
    void InvalidateRefs();

    bool m_isMarkedForDestruction = false;

private:
    template <class T>
    friend class Ref;

    Slot* m_slot;
    std::uint64_t m_creationIndex;
};

// A reference for fields and closures: two words, copied freely, reads as none once its entity is gone.
// Parameters and locals are plain pointers.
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

// From the originals of a copied tree to their copies.
class CopyMap {
public:
    void Add(const Entity& original, Entity& copy) { m_copies.emplace_back(&original, &copy); }
    void Sort();
    // The entity itself where it has no copy.
    Entity* CopyOf(Entity* entity) const;
    // Turns every reference inside a value.
    void RemapReferences(const ValueType& type, void* value) const;

private:
    std::vector<std::pair<const Entity*, Entity*>> m_copies; // sorted by Close()
};

} // namespace platform
