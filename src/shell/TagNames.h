/*
 * Collects the tag strings by which scene objects are found, so that callers share one spelling.
 * Unlike the layer names, the tags have no numbers and their order has no meaning. SpriteDefines
 * takes three of its constants from here, so a change to one of those values reaches its users
 * too.
 */
#pragma once

#include <string_view>

namespace Zephrun {

// Tags for finding objects in a scene.
class TagNames {
public:
    static constexpr std::string_view Untagged = "Untagged";
    static constexpr std::string_view Respawn = "Respawn";
    static constexpr std::string_view Finish = "Finish";
    static constexpr std::string_view EditorOnly = "EditorOnly";
    static constexpr std::string_view MainCamera = "MainCamera";
    static constexpr std::string_view Player = "Player";
    static constexpr std::string_view GameController = "GameController";
    // Some tags contain spaces and others do not: compare this one with MainCamera, or EventBanner
    // with InboxBanner. String views compare exactly, so a tag with the wrong spacing does not
    // match.
    static constexpr std::string_view MenuCamera = "Menu Camera";
    static constexpr std::string_view MenuRoot = "Menu Root";
    static constexpr std::string_view DialogRoot = "Dialog Root";
    static constexpr std::string_view OverlayRoot = "Overlay Root";
    static constexpr std::string_view BackgroundCamera = "Background Camera";
    static constexpr std::string_view DialogCamera = "Dialog Camera";
    static constexpr std::string_view CharacterRoot = "CharacterRoot";
    static constexpr std::string_view SpriteRoot = "SpriteRoot";
    static constexpr std::string_view RankingLeaderboardEntry = "Ranking Leaderboard Entry";
    static constexpr std::string_view RankingPrizeBoxEntry = "Ranking Prize Box Entry";
    static constexpr std::string_view EventBanner = "Event Banner";
    static constexpr std::string_view InboxBanner = "InboxBanner";
    static constexpr std::string_view SpriteDatabase = "SpriteDatabase";
    static constexpr std::string_view SpritePacks = "SpritePacks";
    static constexpr std::string_view AchievementMenuEntry = "Achievement Menu Entry";
    static constexpr std::string_view SpriteInventory = "SpriteInventory";
    static constexpr std::string_view Boss = "Boss";
};

} // namespace Zephrun
