#pragma once

namespace platform {

// The keys that the game uses.
enum class Key { Left, Right, Up, Down, Space, Escape, W, Count };

} // namespace platform
