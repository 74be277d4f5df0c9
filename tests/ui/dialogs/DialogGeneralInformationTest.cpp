#include "ui/dialogs/DialogGeneralInformationHelper.h"

#include "platform/interface/Button.h"
#include "tests/ui/PageTest.h"
#include "ui/binding/PropertyReference.h"
#include "ui/dialogs/ConfirmationButton.h"

namespace {

using namespace Zephrun;

class GeneralInformation : public PageTest {
protected:
    GeneralInformation() {
        WriteScene("s_dialog_general_information", R"(
            <page kind="Dialog" id="general_information">
              <DialogGeneralInformation m_confirmationContent="extra"/>
              <object><object name="extra"/></object>
            </page>)");
    }
    DialogGeneralInformation* Content() const {
        const DialogPage* page = DialogSystem::Instance()->CurrentPage();
        return page ? page->Get<DialogGeneralInformation>() : nullptr;
    }
    template <class T>
    T Read(std::string_view member) const {
        return *PropertyReference(Content(), member).Get().As<T>();
    }
};

TEST_F(GeneralInformation, ShowsItsPropertiesAndRunsTheCallbackOfTheButton) {
    std::string calls;
    DialogGeneralInformation::DisplayProperties question;
    question.m_negativeButtonEnabled = false;
    question.m_confirmationCallback = [&] { calls += "yes"; };
    question.m_declineCallback = [&] { calls += "no"; };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(question, false);
    Settle();
    EXPECT_FALSE(Read<bool>("m_negativeButtonEnabled"));
    EXPECT_TRUE(Read<bool>("m_closeButtonEnabled"));
    EXPECT_FALSE(Scenes::FindObject("extra")->IsActive());
    Content()->Confirm();
    Content()->Decline();
    EXPECT_EQ(calls, "yesno");
}

TEST_F(GeneralInformation, ConfirmationButtonDefersTheClickUntilConfirmed) {
    struct Counter {
        void Count() { ++Clicks; }
        int Clicks = 0;
    } counter;
    Object& object = Object::Make("button");
    auto& button = object.Add<Button>();
    button.onClick.Add(&counter, &Counter::Count);
    object.Add<ConfirmationButton>();
    RunFrames(1);
    button.onClick.Raise();
    Settle();
    EXPECT_EQ(counter.Clicks, 0);
    Content()->Confirm();
    EXPECT_EQ(counter.Clicks, 1);
}

} // namespace
