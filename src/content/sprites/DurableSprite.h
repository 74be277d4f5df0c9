#pragma once

#include "content/sprites/Sprite.h"

namespace Zephrun {

// One place in a recipe. It takes another owned sprite of this type and of at least this level or rank.
struct SpriteEvolveIngredient {
    REFLECTED_RECORD
    SpriteDefines::SpriteType m_type = SpriteDefines::SpriteType::None;
    int32_t m_level = 0;

    SpriteDefines::SpriteType RequiredType() const { return m_type; }
    int32_t RequiredLevel() const { return m_level; }
    void Set(SpriteDefines::SpriteType type, int32_t level) { *this = {type, level}; }
};

// A sprite that stays with the player and grows through three phases of five levels: child, teen and adult.
class DurableSprite : public Sprite {
    REFLECTED
public:
    // clang-format off
    enum class Level : int32_t {
        Level1, Level2, Level3, Level4, Level5,
        Level6, Level7, Level8, Level9, Level10,
        Level11, Level12, Level13, Level14, Level15,
        LevelMax, // the number of levels; no sprite reaches it
        LevelTeenStart = Level6,
        LevelAdultStart = Level11,
    };
    // clang-format on
    using Recipe = std::vector<SpriteEvolveIngredient>;

    static constexpr Level TeenLevelStart = Level::LevelTeenStart;
    static constexpr Level AdultLevelStart = Level::LevelAdultStart;
    // The step out of these levels is an evolution.
    static constexpr Level EvolveToTeenLevel = Level::Level5;
    static constexpr Level EvolveToAdultLevel = Level::Level10;

    // Returns the reachable level that is nearest to this zero-based number.
    static constexpr Level ClampLevel(int32_t level) {
        return std::clamp(static_cast<Level>(level), Level::Level1, Level::Level15);
    }
    // Returns the level's entry in a table with one entry per level, or `fallback` if it has none.
    template <class T>
    static T EntryAt(const std::vector<T>& table, Level level, T fallback = {}) {
        const auto index = static_cast<std::size_t>(level);
        return index < table.size() ? table[index] : fallback;
    }

    const std::shared_ptr<Picture>& DisplayImage(Level level) const;
    const std::shared_ptr<Picture>& DisplayImageChild() const { return m_displayImageChild; }
    const std::shared_ptr<Picture>& DisplayImageTeen() const { return m_displayImageTeen; }
    const std::shared_ptr<Picture>& DisplayImageAdult() const { return m_displayImageAdult; }
    const std::shared_ptr<Picture>& ButtonImage(Level level) const;
    const std::shared_ptr<Picture>& ButtonImageChild() const { return m_buttonImageChild; }
    const std::shared_ptr<Picture>& ButtonImageTeen() const { return m_buttonImageTeen; }
    const std::shared_ptr<Picture>& ButtonImageAdult() const { return m_buttonImageAdult; }

    const Recipe& GetTeenEvolveRecipe() const { return m_teenEvolveRecipe; }
    const Recipe& GetAdultEvolveRecipe() const { return m_adultEvolveRecipe; }
    int32_t FirstEvolveAwardedXP() const { return m_firstEvolveAwardedXP; }
    int32_t SecondEvolveAwardedXP() const { return m_secondEvolveAwardedXP; }
    int32_t MaxLevelAwardedXP() const { return m_maxLevelAwardedXP; }

private:
    using SpriteType = SpriteDefines::SpriteType;

    std::shared_ptr<Picture> m_displayImageChild;
    std::shared_ptr<Picture> m_displayImageTeen;
    std::shared_ptr<Picture> m_displayImageAdult;
    std::shared_ptr<Picture> m_buttonImageChild;
    std::shared_ptr<Picture> m_buttonImageTeen;
    std::shared_ptr<Picture> m_buttonImageAdult;
    int32_t m_firstEvolveAwardedXP = 0;
    int32_t m_secondEvolveAwardedXP = 0;
    int32_t m_maxLevelAwardedXP = 0;
    Recipe m_teenEvolveRecipe{{SpriteType::None, 0}, {SpriteType::Durable, 1}};
    Recipe m_adultEvolveRecipe{
        {SpriteType::Consumable, 0}, {SpriteType::Durable, 1}, {SpriteType::Durable, 5}};
};

} // namespace Zephrun
