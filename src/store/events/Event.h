#pragma once

#include <string>

namespace Zephrun {

// What the server says of a live event. It will read all of the server's parameters; so far only the boss
// that the event's runs bring, or an empty text.
class EventDefinition {
public:
    explicit EventDefinition(std::string specialBoss = {}) : m_specialBoss(std::move(specialBoss)) {}
    const std::string& SpecialBoss() const { return m_specialBoss; }

private:
    std::string m_specialBoss;
};

// One live event as the player experiences it. It will keep the player's progress in it.
class Event {
public:
    explicit Event(EventDefinition definition) : m_definition(std::move(definition)) {}
    const EventDefinition& Def() const { return m_definition; }

private:
    EventDefinition m_definition;
};

} // namespace Zephrun
