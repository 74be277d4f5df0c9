#pragma once

#include "core/events/HandlerRule.h"
#include "platform/objects/Component.h"

// Lets game code use the engine's classes without a prefix.
namespace Zephrun {
using namespace platform;
}

// Holds the studio library's classes that have the same name as a class of the game.
namespace Corvane {
using namespace platform;
}
