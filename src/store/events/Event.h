#pragma once

#include <string>

namespace Zephrun {

// The server's description of a live event.
// PENDING: EventDefinition. Placeholder: it holds only the boss and reads no server data.
class EventDefinition {
public:
    explicit EventDefinition(std::string specialBoss = {}) : m_specialBoss(std::move(specialBoss)) {}
    // The boss of the event's runs; empty when there is no boss.
    const std::string& SpecialBoss() const { return m_specialBoss; }

private:
    std::string m_specialBoss;
};

// One live event, with the player's progress in it.
// PENDING: Event. Placeholder: it holds only its definition.
class Event {
public:
    explicit Event(EventDefinition definition) : m_definition(std::move(definition)) {}
    const EventDefinition& Def() const { return m_definition; }

private:
    EventDefinition m_definition;
};

} // namespace Zephrun
