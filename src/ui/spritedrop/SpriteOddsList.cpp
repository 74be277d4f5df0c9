#include "ui/spritedrop/SpriteOddsList.h"

#include "content/sprites/SpriteDatabase.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/SpriteInventory.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(SpriteOddsRow, Component, m_picture, m_name, m_chance)
DESCRIBE(SpriteOddsList, Component, m_row, m_durableSprites, m_durableLevels, m_consumableSprites,
         m_durableChance, m_consumableChance)

std::string SpriteOddsRow::ToPercentage(float chance) { return Format("{0:n2}%", chance * 100); }

void SpriteOddsRow::Fill(std::shared_ptr<Picture> picture, const std::string& name, float chance) {
    if (picture) m_picture->sprite = std::move(picture);
    m_name->text = name;
    m_chance->text = ToPercentage(chance);
}

void SpriteOddsList::OnCreate() {
    Component::OnCreate();
    const auto add = [&](Object& list, std::shared_ptr<Picture> picture, const std::string& name,
                         float chance) {
        Object& row = m_row->Owner().Copy(&list);
        row.Get<SpriteOddsRow>()->Fill(std::move(picture), name, chance);
        row.SetActive(true);
        list.SetActive(true);
    };

    float durableChance = 0;
    float consumableChance = 0;
    std::vector<SpriteInventory::Chance> chances = SpriteInventory::GetRandomSpriteChances();
    std::ranges::stable_sort(chances, std::greater(), &SpriteInventory::Chance::Share);
    for (const auto& [definition, share] : chances) {
        const auto sprite = SpriteInventory::CreateSpriteInstance(definition);
        if (!sprite) continue;
        const bool isDurable = definition.Type == SpriteDefines::SpriteType::Durable;
        (isDurable ? durableChance : consumableChance) += share;
        add(isDurable ? *m_durableSprites : *m_consumableSprites, sprite->DisplayImage(),
            PQLanguage::GetText(sprite->Parent().NameStringIdentifier), share);
    }
    m_durableChance->text = SpriteOddsRow::ToPercentage(durableChance);
    m_consumableChance->text = SpriteOddsRow::ToPercentage(consumableChance);

    // If all durable sprites begin at the same level, there is nothing to list.
    const std::string level = PQLanguage::GetText(LanguageStringIdentifier::LABEL_SPRITE_LEVEL);
    const std::vector<float> levels = SpriteInventory::GetRandomDurableLevelChances();
    for (std::size_t i = 0; i < levels.size(); ++i) {
        if (levels[i] > 0 && levels[i] < 1)
            add(*m_durableLevels, nullptr, Format("{0} {1}", level, i + 1), levels[i]);
    }
}

} // namespace Zephrun
