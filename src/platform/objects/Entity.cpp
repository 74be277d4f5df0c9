/*
 * Gives each entity a slot through which weak references find it, and redirects references when a
 * tree is copied. The constructor takes a freed slot or adds one; InvalidateRefs() raises the
 * slot's generation and frees it, so older Refs read as null. A CopyMap is filled, sorted once and
 * then searched by address while RemapReferences() walks nested values.
 */
#include "platform/objects/Entity.h"

#include <algorithm>
#include <deque>

namespace platform {
namespace {

// A deque, because growing it at the end leaves existing slots at their addresses, which entities
// and Refs hold.
std::deque<Entity::Slot>& Slots() {
    static auto* slots = new std::deque<Entity::Slot>(); // never freed: Refs are read during exit
    return *slots;
}

std::vector<Entity::Slot*>& FreeSlots() {
    static auto* slots = new std::vector<Entity::Slot*>();
    return *slots;
}

std::uint64_t s_lastCreationIndex = 0;

} // namespace

Entity::Entity() : m_creationIndex(++s_lastCreationIndex) {
    std::vector<Slot*>& free = FreeSlots();
    if (free.empty()) {
        m_slot = &Slots().emplace_back();
    } else {
        // The generation was raised when the slot was freed, so Refs to the former occupant do not
        // match the new one.
        m_slot = free.back();
        free.pop_back();
    }
    m_slot->Occupant = this;
}

Entity::~Entity() { InvalidateRefs(); }

void Entity::InvalidateRefs() {
    // The destructor calls this again for entities already invalidated; freeing a slot twice would
    // give it to two entities.
    if (!m_slot) return;
    ++m_slot->Generation;
    m_slot->Occupant = nullptr;
    FreeSlots().push_back(m_slot);
    m_slot = nullptr;
}

void CopyMap::Sort() { std::ranges::sort(m_copies); }

// A binary search, so it is valid only after Sort(). Null has no entry and comes back as null.
Entity* CopyMap::CopyOf(Entity* entity) const {
    const auto found = std::ranges::lower_bound(m_copies, static_cast<const Entity*>(entity), {},
                                                [](const auto& pair) { return pair.first; });
    return found != m_copies.end() && found->first == entity ? found->second : entity;
}

void CopyMap::RemapReferences(const ValueType& type, void* value) const {
    switch (type.ValueKind) {
    case ValueType::Kind::Reference:
        if (Entity* target = type.GetReference(value)) type.SetReference(value, CopyOf(target));
        break;
    case ValueType::Kind::List:
        for (std::size_t i = 0; i < type.List->Size(value); ++i)
            RemapReferences(*type.List->Element, type.List->At(value, i));
        break;
    case ValueType::Kind::Record:
        for (const Member& member : type.Class().Members()) {
            if (member.Field) RemapReferences(*member.Field, member.FieldOf(value));
        }
        break;
    default:
        if (type.RemapReferences) type.RemapReferences(value, *this);
    }
}

} // namespace platform
