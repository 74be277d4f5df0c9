#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Text.h"
#include "tests/AllocationCount.h"
#include "tests/ui/PageTest.h"
#include "ui/dialogs/DialogGeneralInformation.h"
#include "ui/pages/PageIdentifiers.h"

namespace {

using namespace Zephrun;

class Meter : public Component {
    REFLECTED
public:
    int m_number = 0;
};
DESCRIBE(Meter, Component, m_number)

class PageElement : public PageTest {
protected:
    // Loads this layout as the dialog "tickets".
    void Load(const std::string& page) {
        WriteScene("s_dialog_tickets", page);
        Scenes::Load("s_dialog_tickets");
        RunFrames(1);
    }
};

TEST_F(PageElement, IsHiddenUntilShown) {
    Load(R"(<page kind="Dialog" id="tickets"><text text="{ACTION_YES}"/><object/></page>)");
    const auto& page = *GuiPageRegistry::Instance()->GetGuiPageIfLoaded(DialogPageIdentifier::tickets);
    EXPECT_EQ(page.Name(), "tickets");
    EXPECT_EQ(page.PageCanvasGroup()->alpha, 0);
    EXPECT_FALSE(CanvasModifier::TakesInput(page.Owner()));
    EXPECT_EQ(page.ShowDuration(), -1);
    for (const auto& child : page.Owner().Children()) EXPECT_FALSE(child->IsActive());
}

TEST_F(PageElement, APartOfItTakesInputUntilThatPartIsHidden) {
    Load(
        R"(<page kind="Dialog" id="tickets"><group name="part"><GuiGroup/><button name="inner"/></group></page>)");
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::tickets);
    Settle();
    const Object& button = *Scenes::FindObject("inner");
    auto& part = *Scenes::FindObject("part")->Get<GuiGroup>();
    EXPECT_TRUE(CanvasModifier::TakesInput(button));
    part.Hide();
    EXPECT_FALSE(CanvasModifier::TakesInput(button));
    part.Show({});
    EXPECT_TRUE(CanvasModifier::TakesInput(button));
}

TEST_F(PageElement, AllocatesNothingWhileItsBindingsAreUnchanged) {
    Load(R"(<page kind="Dialog" id="tickets"><DialogGeneralInformation/><object><Meter m_number="1234567"/>
              <text text="{page.m_informationLabel}"/><text text="{object.m_number}"/>
              <text active="{page.m_buttonsEnabled}"/></object></page>)");
    DialogGeneralInformation::DisplayProperties properties;
    // An unknown id, which produces a long "not found" text.
    properties.m_informationLabelID = LanguageStringIdentifier{42};
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::tickets, Value::Of(properties));
    Settle();
    const AllocationCount allocations;
    RunFrames(50);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(PageElement, RejectsEachKindOfMistakeWithFileAndLine) {
    const auto inPage = [](const std::string& content) {
        return "<page kind='Dialog' id='tickets'>\n" + content + "</page>";
    };
    const std::pair<std::string, const char*> cases[] = {
        {"<page kind='Dialogue' id='tickets'/>", ":1: <page> of kind \"Dialogue\" is neither"},
        {"<page kind='Dialog' id='ticket'/>",
         ":1: PageIdentifiers.cpp lists no page \"ticket\" of this kind"},
        {"<page kind='Menu' id='tickets'/>",
         ":1: PageIdentifiers.cpp lists no page \"tickets\" of this kind"},
        {"<page kind='Dialog' id='revive'/>", ":1: this page's file must be named s_dialog_revive.xml"},
        {"<page kind='Dialog' id='tickets' class='LandingPage'/>", ":1: \"LandingPage\" is not a subclass"},
        {"<page kind='Dialog' id='tickets' active='false'/>", ":1: a page's root must be active"},
        {inPage("<TicketDialog/>"), ":2: <TicketDialog> is neither a component class nor"},
        {inPage("<text size='big'/>"), ":2: \"big\" is not a number"},
        {inPage("<text hue='#FFFFFF'/>"), ":2: no component of <text> has a member \"hue\""},
        {inPage("<text text='{page.Title}'/>"), ":2: \"page.Title\": no component of \"tickets\" has"},
        {inPage("<text text='{ACTION_YEAH}'/>"), ":2: {ACTION_YEAH} is neither {object.Member} nor a text"},
        {inPage("<button onClick='page.ClosePage()'/>"), ":2: \"page.ClosePage\": no component of"},
        {inPage("<button onClick='panel.SetActive(true)'/>"), ":2: there is no object \"panel\""},
        {inPage("<ref name='banner'/>"), ":2: there is no object \"banner\""},
        {inPage("<image sprite='no_such_picture'/>"), ":2: \"no_such_picture\" is not the path of a Picture"},
        {inPage("<object active='false' name='late'/>"), ":1: \"late\" is activated with its page"},
        {inPage("<DialogGeneralInformation/><text active='{page.m_buttonsEnabled}'/>"),
         ":2: \"text\" is activated with its page"},
    };
    for (const auto& [page, error] : cases) {
        Load(page);
        const std::vector<std::string> errors = TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << page;
        EXPECT_NE(errors[0].find("s_dialog_tickets.xml" + std::string(error)), std::string::npos)
            << errors[0];
    }
}

} // namespace
