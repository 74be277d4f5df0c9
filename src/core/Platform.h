#pragma once

#include "core/events/HandlerRule.h"
#include "platform/objects/Component.h"

// Every header of the game reaches this one. The game calls the engine's classes by their short names.
namespace Zephrun {
using namespace platform;
}

// The studio library's half of the few classes that share their name with one of the game's.
namespace Corvane {
using namespace platform;
}
