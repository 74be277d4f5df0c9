/*
 * Checks how CharacterDefines converts between names, types and IDs, and which product, scene and
 * text belongs to a type. The conversions need no engine. The texts come from a
 * CharacterInformationController, so the second test looks one up before that component exists and
 * the others after it.
 */
#include "shell/CharacterDefines.h"
#include "app/GameHost.h"

#include "platform/data/Resources.h"
#include "runner/character/CharacterInformationController.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

using Type = CharacterDefines::Type;

TEST(CharacterDefines, ConvertsBetweenNamesAndTypes) {
    EXPECT_EQ(CharacterDefines::GetCharacterTypeFromString("Crocan"), Type::Crocan);
    EXPECT_EQ(CharacterDefines::GetCharacterID(Type::Crocan), 6);
    // Names must match exactly: a different case or a trailing space already gives None.
    for (std::string_view unknown : {"None", "crocan", "Crocan ", "", "Vorbek"}) {
        EXPECT_EQ(CharacterDefines::GetCharacterTypeFromString(unknown), Type::None) << unknown;
    }
    EXPECT_EQ(CharacterDefines::GetProductName(Type::Brakka), "CharacterBrakka");
    EXPECT_EQ(CharacterDefines::GetSceneName(Type::Brakka), "s_character_brakka");
    for (Type invalid : {Type::None, Type{-5}, Type{8}}) {
        // The joined string is empty only if both functions return an empty one.
        EXPECT_EQ(CharacterDefines::GetProductName(invalid) + CharacterDefines::GetSceneName(invalid), "");
    }
}

using CharacterTexts = EngineTest;

TEST_F(CharacterTexts, AreNoneWithoutInformationAndPreferTheShortDescription) {
    using Id = LanguageStringIdentifier;
    EXPECT_EQ(CharacterDefines::GetLocalisedName(Type::Velko), Id::None);

    GameHost::AddDataFolders();
    Object::Make("information").Add<CharacterInformationController>();
    Resources::Reset();
    EXPECT_EQ(CharacterDefines::GetLocalisedSignatureAbility(Type::Velko, false, false),
              Id::SIGNATURE_ABILITY_VELKO);
    // Both flags are set here and the short text wins. The next check sets only the second flag
    // and gets the long one.
    EXPECT_EQ(CharacterDefines::GetLocalisedSignatureAbility(Type::Velko, true, true),
              Id::SIGNATURE_ABILITY_VELKO_SHORT);
    EXPECT_EQ(CharacterDefines::GetLocalisedScoreBonusDescription(Type::Velko, false, true),
              Id::SCORE_MULTIPLIER_VELKO_LONG);
    for (Type unknown : {Type{8}, Type{-1}}) EXPECT_FALSE(CharacterDefines::GetCharacterInfo(unknown));
}

} // namespace
} // namespace Zephrun
