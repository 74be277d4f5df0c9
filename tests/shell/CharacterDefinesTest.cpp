#include "shell/CharacterDefines.h"

namespace Zephrun {
namespace {

using Type = CharacterDefines::Type;

TEST(CharacterDefines, TurnsNamesIntoTypesAndBack) {
    EXPECT_EQ(CharacterDefines::GetCharacterTypeFromString("Crocan"), Type::Crocan);
    EXPECT_EQ(CharacterDefines::GetCharacterID(Type::Crocan), 6);
    for (std::string_view unknown : {"None", "crocan", "Crocan ", "", "Vorbek"}) {
        EXPECT_EQ(CharacterDefines::GetCharacterTypeFromString(unknown), Type::None) << unknown;
    }
    EXPECT_EQ(CharacterDefines::GetProductName(Type::Brakka), "CharacterBrakka");
    EXPECT_EQ(CharacterDefines::GetSceneName(Type::Brakka), "s_character_brakka");
    for (Type nobody : {Type::None, Type{-5}, Type{8}}) {
        EXPECT_EQ(CharacterDefines::GetProductName(nobody) + CharacterDefines::GetSceneName(nobody), "");
    }
}

} // namespace
} // namespace Zephrun
