#pragma once

#include <string_view>

namespace Zephrun {

// One constant for each scene name, generated from SceneNames.inc.
class SceneNames {
public:
#define SCENE(name) static constexpr std::string_view name = #name;
#include "shell/SceneNames.inc"
#undef SCENE
};

} // namespace Zephrun
