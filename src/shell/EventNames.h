#pragma once

#include <cstdint>
#include <string_view>

namespace Zephrun {

// What the events carry. Enumerations that belong to a class are its aliases of these.
class BXSocialUser;
class CheckNameResponse;
class CustomFriendResponse;
class Enemy;
class EventDataResponse;
class GetFriendLeaderboardResponse;
class MenuPage;
class Mission;
class PlayerState;
class PlayerStateWriter;
class PQPropertyList;
enum class AdType : int32_t; // LegalModule::AdType
enum class BXSocialNetworkType : int32_t;
enum class CameraTransitions : int32_t; // CameraStateMachine::Transitions
enum class MagneticObject : int32_t;    // Magnetizer::MagneticObject
enum class PaymentErrorCode : int32_t;
enum class ProvideContentSource : int32_t;

// One event of the bus. The index counts the rows of the list, from 0.
struct BusEvent {
    std::string_view Name;
    int Index;
};

class EventNames {
    enum class Row {
#define BUS_EVENT(name, ...) name,
#include "shell/EventNames.inc"
#undef BUS_EVENT
        Count
    };

public:
    static constexpr int Count = static_cast<int>(Row::Count);
#define BUS_EVENT(name, ...) static constexpr BusEvent name{#name, static_cast<int>(Row::name)};
#include "shell/EventNames.inc"
#undef BUS_EVENT
};

} // namespace Zephrun
