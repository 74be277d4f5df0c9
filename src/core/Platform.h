#pragma once

#include "core/events/HandlerRule.h"
#include "platform/objects/Component.h"

// Every game header includes this one, so that game code can use the engine's classes without a prefix.
namespace Zephrun {
using namespace platform;
}

// Holds the studio library's classes that have the same name as a class of the game.
namespace Corvane {
using namespace platform;
}
