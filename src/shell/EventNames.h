#pragma once

#include "core/events/BusEvent.h"
#include "platform/text/DateTime.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include <glm/mat4x4.hpp>

namespace Zephrun {

// Argument types of the events. An enumeration that belongs to a class is declared at namespace scope so that
// it can be forward-declared here; the class has an alias for it.
class Enemy;
class MenuPage;
class Mission;
class PlayerState;
class PlayerStateWriter;
class PQPropertyList;
struct BXSocialUser;
struct CheckNameResponse;
struct CustomFriendResponse;
struct EventDataResponse;
struct GetFriendLeaderboardResponse;
struct TimeCorrection;
enum class AdType : int32_t; // LegalModule::AdType
enum class BXSocialNetworkType : int32_t;
enum class CameraTransitions : int32_t; // CameraStateMachine::Transitions
enum class MagneticObject : int32_t;    // Magnetizer::MagneticObject
enum class PaymentErrorCode : int32_t;
enum class ProvideContentSource : int32_t;

// One typed constant for each event of the bus, generated from EventNames.inc.
class EventNames {
    enum class Row {
#define BUS_EVENT(name, ...) name,
#include "shell/EventNames.inc"
#undef BUS_EVENT
        Count
    };

public:
#define BUS_EVENT(name, ...) static constexpr BusEvent<__VA_ARGS__> name{#name, static_cast<int>(Row::name)};
#include "shell/EventNames.inc"
#undef BUS_EVENT

    static constexpr int Count = static_cast<int>(Row::Count);
    // All events, ordered by their index.
    static constexpr std::array<BusEventInfo, Count> All{
#define BUS_EVENT(name, ...) name,
#include "shell/EventNames.inc"
#undef BUS_EVENT
    };
};

} // namespace Zephrun
