#include "ui/dialogs/CharacterInfoDialog.h"

#include "tests/ui/PageTest.h"

namespace {

using namespace Zephrun;
using Type = CharacterDefines::Type;

class CharacterDialogs : public PageTest {};

TEST_F(CharacterDialogs, TheCharactersEventShowsItsContent) {
    WritePage(Dialog::turbo_charger,
              "class='CharacterInfoDialog' m_onVelkoDialog='Velko.SetActive(true)'"
              " m_onFenloDialog='Fenlo.SetActive(true)' m_onBrakkaDialog='Brakka.SetActive(true)'"
              " m_onPellaDialog='Pella.SetActive(true)' m_onWyndieDialog='Wyndie.SetActive(true)'",
              "<group name='content'><group name='Velko' active='false'/><group name='Fenlo' active='false'/>"
              "<group name='Brakka' active='false'/><group name='Pella' active='false'/>"
              "<group name='Wyndie' active='false'/></group>");
    m_dialogs.ShowPage(Dialog::turbo_charger);
    Settle();
    auto& dialog = *m_registry.GetGuiPageIfLoaded<CharacterInfoDialog>(Dialog::turbo_charger);
    const auto shown = [&] {
        std::string names;
        for (const auto& content : dialog.Owner().FindDescendant("content")->Children()) {
            if (content->IsActive()) names += content->Name() + " ";
            content->SetActive(false);
        }
        return names;
    };
    for (const auto& [character, names] : {std::pair(Type::Velko, "Velko "),
                                           {Type::Fenlo, "Fenlo "},
                                           {Type::Brakka, "Brakka "},
                                           {Type::Pella, "Pella "},
                                           {Type::Wyndie, "Wyndie "},
                                           {Type::Umbrik, ""}}) {
        dialog.SetUpDialog(character);
        EXPECT_EQ(shown(), names);
    }
}

} // namespace
