#pragma once

#include "core/Platform.h"

namespace platform {
class Image;
class Picture;
class Text;
} // namespace platform

namespace Zephrun {

// One line of the list: a picture, a name and a chance.
class SpriteOddsRow : public Component {
    REFLECTED
public:
    // Without a picture, the row keeps its own.
    void Fill(std::shared_ptr<Picture> picture, const std::string& name, float chance);
    // Writes a chance from 0 to 1 as a percentage.
    static std::string ToPercentage(float chance);

private:
    Ref<Image> m_picture;
    Ref<Text> m_name;
    Ref<Text> m_chance;
};

// Lists how likely each companion sprite is in a random draw, the likeliest first.
class SpriteOddsList : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    Ref<SpriteOddsRow> m_row; // copied for each sprite and level
    Ref<Object> m_durableSprites;
    Ref<Object> m_durableLevels;
    Ref<Object> m_consumableSprites;
    Ref<Text> m_durableChance; // of all durable sprites together
    Ref<Text> m_consumableChance;
};

} // namespace Zephrun
