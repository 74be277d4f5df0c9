/*
 * Gives each layer one spelling, as a constant, and one number, as a position in the All array.
 * Code can turn a number into a name by indexing All, so All[5] is Track and All[19] is Scenery.
 * The order of the array therefore carries meaning: inserting or moving an entry renumbers the
 * layers after it, and a constant left out of the array has no number.
 */
#pragma once

#include <array>
#include <string_view>

namespace Zephrun {

// Names of the layers that cameras and collision tests filter by.
class LayerNames {
public:
    static constexpr std::string_view Default = "Default";
    static constexpr std::string_view TransparentFX = "TransparentFX";
    // The spelling is mixed: this name has a space, ScenicFloor has none and skybox is in lower
    // case. Use the constants instead of retyping the text.
    static constexpr std::string_view IgnoreRaycast = "Ignore Raycast";
    static constexpr std::string_view Water = "Water";
    static constexpr std::string_view UI = "UI";
    static constexpr std::string_view Track = "Track";
    static constexpr std::string_view DebugUI = "Debug UI";
    static constexpr std::string_view MenuUI = "Menu UI";
    static constexpr std::string_view Player = "Player";
    static constexpr std::string_view BackgroundUI = "Background UI";
    static constexpr std::string_view ParticlesUI = "Particles UI";
    static constexpr std::string_view DialogUI = "Dialog UI";
    static constexpr std::string_view Boot = "Boot";
    static constexpr std::string_view Character = "Character";
    static constexpr std::string_view Powerup = "Powerup";
    static constexpr std::string_view ScenicFloor = "ScenicFloor";
    static constexpr std::string_view JunctionTrack = "JunctionTrack";
    static constexpr std::string_view skybox = "skybox";
    static constexpr std::string_view ObjectIgnoreLight = "Object Ignore Light";
    static constexpr std::string_view Scenery = "Scenery";

    // Indexed by layer number.
    static constexpr std::array All{
        Default,       TransparentFX, IgnoreRaycast,     Water,    UI,   Track,     DebugUI, MenuUI,
        Player,        BackgroundUI,  ParticlesUI,       DialogUI, Boot, Character, Powerup, ScenicFloor,
        JunctionTrack, skybox,        ObjectIgnoreLight, Scenery};
};

} // namespace Zephrun
