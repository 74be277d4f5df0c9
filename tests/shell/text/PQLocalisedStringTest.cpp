#include "shell/text/PQLocalisedString.h"

#include "platform/interface/Text.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLocalisedMultiString.h"
#include "tests/shell/text/LanguageTest.h"

namespace Zephrun {
namespace {

using Id = LanguageStringIdentifier;

class Labels : public LanguageTest {
protected:
    template <class T>
    T& AddLabel() {
        Object& object = Object::Make("label");
        m_label = &object.Add<platform::Text>();
        return object.Add<T>();
    }
    const std::string& Shown() const { return m_label->text; }

    platform::Text* m_label = nullptr;
};

TEST_F(Labels, UpdateWhenTheirIdentifierChanges) {
    Start("Small");
    auto& label = AddLabel<PQLocalisedString>();
    label.SetStringID(Id::ACTION_YES);
    EXPECT_EQ(Shown(), "");
    RunFrames(1);
    EXPECT_EQ(Shown(), "是");
    label.UpdateString();
    EXPECT_EQ(Shown(), "");
}

TEST_F(Labels, ApplyFormatArgumentsOnceOrToEveryText) {
    Start("Small");
    auto& label = AddLabel<PQLocalisedString>();
    label.SetStringID(Id::LABEL_TIME_LEFT);
    RunFrames(1);
    label.FormatString(1, 2, 3);
    RunFrames(2);
    EXPECT_EQ(Shown(), "1:2:3");

    label.FormatStringOnStart(4, std::string("5"), 6);
    label.UpdateString(Id::LABEL_1DAY_LEFT);
    EXPECT_EQ(Shown(), "1天 4:5:6");
    label.UpdateString(Id::LABEL_TIME_LEFT);
    EXPECT_EQ(Shown(), "4:5:6");
}

TEST_F(Labels, PickARandomTextOnceTheTableIsLoaded) {
    auto& label = AddLabel<PQLocalisedMultiString>();
    Set(label, "m_stringIDs", std::vector{Id::ACTION_YES, Id::LABEL_LEVELUP});
    RunFrames(2);
    EXPECT_EQ(Shown(), "");
    Random::Queue({0.9f, 0.1f});
    Start("Small");
    RunFrames(3);
    EXPECT_EQ(Shown(), "升级");
}

} // namespace
} // namespace Zephrun
