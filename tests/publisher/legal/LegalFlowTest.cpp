#include "core/events/PQEventDispatch.h"
#include "platform/files/Files.h"
#include "platform/json/RecordJson.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/legal/AgeLimitManager.h"
#include "publisher/legal/LegalModule.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

// Records the order in which access is granted and revoked.
class AccessLog : public Component {
    REFLECTED
public:
    std::string Events;

protected:
    void OnCreate() override {
        PQEventDispatch::RegisterInterest(EventNames::LegalAccessGranted, this);
        PQEventDispatch::RegisterInterest(EventNames::LegalAccessRevoked, this);
    }

private:
    void Event_LegalAccessGranted() { Events += "granted "; }
    void Event_LegalAccessRevoked() { Events += "revoked "; }
};
DESCRIBE(AccessLog, Component, Event_LegalAccessGranted, Event_LegalAccessRevoked)

// Plays in one country, whose rules each test chooses.
class LegalFlow : public GameTest {
protected:
    // Call this before Start(). The age of consent is 13.
    void SetRules(std::string_view type, int overAge = -1) {
        ReplaceData("Legals/CountryRegulationIndex.json", R"({"countries":[{"id":"gb","age":13,"type":")" +
                                                              std::string(type) + R"(","overAge":)" +
                                                              ToText(overAge) + "}]}");
    }
    std::string RecordPath() const { return DataFolder() / "LegalPluginData.json"; }
    Corvane::RequestAccessData Record() const {
        Corvane::RequestAccessData record;
        EXPECT_TRUE(ReadJson(Files::ReadText(RecordPath()).value_or(""), record));
        return record;
    }
    static ZephrunLegalPlugin& Plugin() { return *ZephrunLegalPlugin::Instance(); }
    static Corvane::LegalModule& Module() { return *Plugin().LegalModuleInstance(); }
    static void EnterAge(int age) {
        PlayerStateWriter writer("The test's age");
        writer.PlayerState.SetPlayersAge(age);
        PQEventDispatch::GenerateEvent(EventNames::PlayersAgeSet, writer);
        writer.Dispose();
    }
    void WaitForAccess() {
        RunUntil([] { return Plugin().AccessGranted(); });
        WaitForPages();
    }
    void WaitForDialog(DialogPageIdentifier page) {
        RunUntil([=] {
            return DialogSystem::Instance()->CurrentPage() && DialogSystem::Instance()->IsPageOpen(page);
        });
        WaitForPages();
    }
};

struct Player {
    const char* Rules;
    int OverAge;
    int Age;
    int ConsentedAge; // 0 if no consent is recorded
    AdType Adverts;
    bool IsRestricted;
};

class LegalFlowWithoutQuestions : public LegalFlow, public testing::WithParamInterface<Player> {};

TEST_P(LegalFlowWithoutQuestions, GrantsAccessWithTheSameAnswersAtEachStart) {
    const Player& player = GetParam();
    SetRules(player.Rules, player.OverAge);
    Corvane::RequestAccessData known;
    known.m_playerAge = player.Age;
    Files::WriteWhole(RecordPath(), ToJson(known));
    Start();
    for (const bool isRestarted : {false, true}) {
        if (isRestarted) Restart();
        WaitForAccess();
        const Corvane::RequestAccessData record = Record();
        EXPECT_EQ(record.m_playerAge, player.Age);
        EXPECT_EQ(record.m_lastConsentedAge, player.ConsentedAge);
        EXPECT_EQ(record.m_lastConsentedCountryCode, player.ConsentedAge ? "gb" : "");
        EXPECT_EQ(record.m_adType, player.Adverts);
        EXPECT_EQ(Plugin().RestrictedAgeMode(), player.IsRestricted);
        EXPECT_EQ(Plugin().ConsentedBehaviouralAds(), player.Adverts == AdType::Behavioural);
        EXPECT_TRUE(DialogSystem::Instance()->Empty());
    }
}

INSTANTIATE_TEST_SUITE_P(AllRules, LegalFlowWithoutQuestions,
                         testing::Values(Player{"consent", -1, 18, 18, AdType::Behavioural, false},
                                         Player{"consent", -1, 12, 12, AdType::Generic, true},
                                         Player{"ccpa", 16, 16, 16, AdType::Behavioural, false},
                                         Player{"ccpa", 16, 12, 12, AdType::Generic, true},
                                         Player{"coppa", 16, 13, 13, AdType::Behavioural, false},
                                         Player{"coppa", -1, 12, 12, AdType::Generic, true},
                                         Player{"none", -1, 13, 0, AdType::Behavioural, false},
                                         Player{"none", -1, 12, 0, AdType::Generic, true}),
                         [](const auto& info) { return info.param.Rules + ToText(info.param.Age); });

TEST_F(LegalFlow, AsksBetweenTheTwoAgesForAConfirmation) {
    SetRules("ccpa", 16);
    Corvane::RequestAccessData known;
    known.m_playerAge = 14;
    Files::WriteWhole(RecordPath(), ToJson(known));
    Start();
    WaitForDialog(DialogPageIdentifier::player_consent);
    EXPECT_TRUE(IsVisible("confirmationTitle"));
    EXPECT_FALSE(Plugin().AccessGranted());
    Photograph("build/consent_confirmation.png");

    // The step before it does not ask, so going back leads to the same question.
    Back();
    RunFor(0.1);
    Photograph("build/consent_slide.png");
    RunFor(1);
    EXPECT_TRUE(IsVisible("confirmationTitle"));
    Tap("submitConfirmation");
    WaitForAccess();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_TRUE(Plugin().ConsentedBehaviouralAds());

    Restart();
    WaitForAccess();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_TRUE(Plugin().ConsentedBehaviouralAds());
}

TEST_F(LegalFlow, ARefusalOfPersonalisedAdvertsOutlivesKillsAndAgeChanges) {
    SetRules("none");
    Start();
    WaitForAccess();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::settings);
    WaitForPages();
    Tap("help");
    auto& log = Object::Make("log").Add<AccessLog>();
    Tap("adverts");
    EXPECT_FALSE(IsVisible("adverts"));
    WaitForAccess();
    EXPECT_TRUE(IsVisible("advertsOff"));
    EXPECT_EQ(log.Events, "revoked granted ");
    EXPECT_FALSE(Plugin().ConsentedBehaviouralAds());
    EXPECT_FALSE(Module().CanShowOptOutAdsButton());
    RestartAfterKill();
    WaitForAccess();
    EXPECT_FALSE(Plugin().ConsentedBehaviouralAds());
    EnterAge(30);
    RestartAfterKill();
    WaitForAccess();
    EXPECT_EQ(Record().m_playerAge, 30);
    EXPECT_FALSE(Plugin().ConsentedBehaviouralAds());
}

TEST_F(LegalFlow, AsksForTheTypeOfAdvertsAfterARefusal) {
    SetRules("consent");
    Start();
    WaitForAccess();
    Module().OptOutAds();
    WaitForDialog(DialogPageIdentifier::player_consent_optout);
    Photograph("build/consent_ad_type.png");
    Tap("submitAdType");                                      // the refusal is selected
    WaitForDialog(DialogPageIdentifier::general_information); // it applies after a restart
    EXPECT_FALSE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::player_consent_optout));
    TapAndWait("confirm");
    EXPECT_FALSE(Plugin().ConsentedBehaviouralAds());
    Restart();
    WaitForAccess();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_FALSE(Plugin().ConsentedBehaviouralAds());

    // The player changes their mind.
    Module().OptOutAds();
    WaitForDialog(DialogPageIdentifier::player_consent_optout);
    Tap("personalisedAds");
    Tap("submitAdType");
    WaitForDialog(DialogPageIdentifier::general_information);
    TapAndWait("confirm");
    EXPECT_TRUE(Plugin().ConsentedBehaviouralAds());
    Restart();
    WaitForAccess();
    EXPECT_TRUE(Plugin().ConsentedBehaviouralAds());
}

TEST_F(LegalFlow, AnAgeFromTheSettingsRestrictsTheNextStarts) {
    using Feature = AgeLimitManager::FeatureAgeRangeGated;
    std::string scene = Files::ReadText("data/scenes/s_common.xml").value();
    const std::string_view without = "<AgeLimitFeatureRestriction/>";
    ASSERT_TRUE(scene.find(without) != std::string::npos);
    scene.replace(scene.find(without), without.size(),
                  "<AgeLimitFeatureRestriction><m_featureRestrictionOverrideList>"
                  "<item m_feature='Social' m_defaultBlockValue='true'/>"
                  "<item m_feature='Notifications' m_defaultBlockValue='true' m_enableRestriction='false'/>"
                  "</m_featureRestrictionOverrideList></AgeLimitFeatureRestriction>"
                  "<object name='social'><AgeLimit m_featureAgeRangeGated='Social'/></object>");
    ReplaceData("scenes/s_common.xml", scene);
    Start();
    WaitForAccess();
    EXPECT_TRUE(AgeLimitManager::IsFeatureBlocked(Feature::Social)); // without an age range

    // Only in the settings can the player keep their age.
    for (const bool isFromSettings : {false, true}) {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::age_gate, Value::Of(isFromSettings));
        WaitForPages();
        BackAndWait();
        EXPECT_EQ(DialogSystem::Instance()->Empty(), isFromSettings);
        DialogSystem::Instance()->CloseAllPages();
        WaitForPages();
    }

    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::age_gate, Value::Of(true));
    WaitForPages();
    EXPECT_EQ(CountAllocations(0.5), 0);
    Photograph("build/age_gate_empty.png");
    Tap("digit0"); // no age starts with it
    Tap("confirm");
    EXPECT_TRUE(IsVisible("digit1"));
    for (const char* key : {"digit2", "clear", "digit1", "digit2", "digit3"}) Tap(key);
    Photograph("build/age_gate.png");
    TapAndWait("confirm");
    EXPECT_EQ(PlayerState::Instance()->PlayersAge, 12);
    EXPECT_TRUE(ScreenText().find("重新启动") != std::string::npos);
    TapAndWait("confirm");

    // Also if the record of the legal flow is damaged, or if the age was entered on another device.
    const std::string records[] = {
        Files::ReadText(RecordPath()).value(), "{\"m_playerAge\":",
        R"({"m_playerAge":18,"m_lastConsentedAdAge":18,"m_lastConsentedCountryCode":"gb","m_adType":2})"};
    for (const std::string& record : records) {
        Files::WriteWhole(RecordPath(), record);
        Restart();
        WaitForAccess();
        EXPECT_EQ(TakeErrors().size(), record == records[1] ? 1u : 0u);
        EXPECT_EQ(Record().m_playerAge, 12);
        EXPECT_TRUE(Plugin().RestrictedAgeMode());
        EXPECT_FALSE(Plugin().ConsentedBehaviouralAds());
        EXPECT_TRUE(AgeLimitManager::IsFeatureBlocked(Feature::Social));
        EXPECT_FALSE(AgeLimitManager::IsFeatureBlocked(Feature::Notifications));
    }

    EnterAge(40);
    Restart();
    WaitForAccess();
    EXPECT_FALSE(AgeLimitManager::IsFeatureBlocked(Feature::Social));
    const Object& social = *Scenes::FindObject("AgeLimits")->FindDescendant("social");
    EXPECT_FALSE(social.IsActive());
    PlayerStateWriter writer("The test's range");
    PQEventDispatch::GenerateEvent(EventNames::PlayersAgeRangeSet, writer);
    EXPECT_TRUE(social.IsActive());
}

TEST_F(LegalFlow, ACorrectedAgeBringsItsOwnAdverts) {
    Start();
    WaitForAccess();
    for (const char* rules : {"none", "consent", "coppa"}) {
        SetRules(rules);
        Files::Delete(DataFolder() / "legalCache.json");
        for (const int age : {8, 30}) {
            EnterAge(age);
            Restart();
            WaitForAccess();
            const bool isAdult = age == 30;
            EXPECT_EQ(Module().GetCountryConsentType(), rules);
            EXPECT_EQ(Record().m_adType, isAdult ? AdType::Behavioural : AdType::Generic) << rules << age;
            EXPECT_EQ(Plugin().ConsentedBehaviouralAds(), isAdult) << rules << age;
        }
    }
}

TEST_F(LegalFlow, StoresTheChosenAgeRange) {
    Start();
    WaitForAccess();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::age_range_gate);
    WaitForPages();
    EXPECT_EQ(CountAllocations(0.5), 0);
    Photograph("build/age_range_gate_empty.png");
    Tap("confirm"); // does nothing without a choice
    BackAndWait();
    Tap("range5");
    Tap("range3");
    Tap("range3"); // stays on
    RunFor(0.3);
    Photograph("build/age_range_gate.png");
    TapAndWait("confirm");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(PlayerState::Instance()->PlayersAgeRangeMin, 16);
    EXPECT_EQ(PlayerState::Instance()->PlayersAgeRangeMax, 25);

    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::phone_permission_required);
    WaitForPages();
    Photograph("build/phone_permission.png");
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(LegalFlow, ReplacesADamagedOrOlderCacheOfTheRules) {
    SetRules("consent");
    const std::string countries = R"("m_countryIndex":{"countries":[{"id":"gb","age":13,"type":"coppa"}]}})";
    const std::pair<std::string, const char*> cases[] = {
        {"{", "consent"},
        {R"({"m_versionData":{}})", "consent"},
        {R"({"m_versionData":{"L":9,"C":9},"m_countryIndex":{}})", "consent"},
        {R"({"m_versionData":{"L":1,"C":0},)" + countries, "consent"},
        {R"({"m_versionData":{"L":1,"C":1},)" + countries, "coppa"}};
    for (const auto& [cache, type] : cases) {
        Files::WriteWhole(DataFolder() / "legalCache.json", cache);
        if (ZephrunLegalPlugin::IsNull())
            Start();
        else
            Restart();
        WaitForAccess();
        EXPECT_EQ(Module().GetCountryConsentType(), type) << cache;
    }
}

TEST_F(LegalFlow, WithDamagedRulesTheGameStartsWithoutAccess) {
    ReplaceData("Legals/CountryRegulationIndex.json", "{");
    Start();
    RunFor(1);
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_FALSE(Plugin().AccessGranted());
    TapAndWait("start");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

// Only the confirmation and the type of adverts are asked for in this edition, so the test asks for the
// others.
TEST_F(LegalFlow, EachAnswerOfTheConsentPagesReachesItsCaller) {
    SetRules("consent");
    Start();
    WaitForAccess();
    std::string answers;
    const auto answer = [&](const char* name) { return [&answers, name] { answers += name; }; };
    Plugin().RequestConsent(false, answer("consent "));
    WaitForDialog(DialogPageIdentifier::player_consent);
    EXPECT_FALSE(IsVisible("noConnection"));
    Photograph("build/consent_terms.png");
    EXPECT_EQ(CountAllocations(0.5), 0);
    BackAndWait(); // there is no way back from the first page
    Tap("termsOfUse");
    RunUntil([] { return IsVisible("noConnection"); });
    Photograph("build/consent_no_connection.png");
    Tap("agree");
    Plugin().RequestAdImprovementConsent(answer("yes "), answer("no "));
    RunFor(1);
    Photograph("build/consent_improvement.png");
    Tap("reject");
    Tap("accept"); // nobody waits for a second answer
    Plugin().RequestAdType(
        [&](AdType type) { answers += type == AdType::Generic ? "generic " : "personalised "; },
        answer("back "));
    RunFor(1);
    Tap("personalisedAds");
    Back();
    Plugin().RequestAdImprovementConsent(answer("yes "), answer("no "));
    RunFor(1);
    Tap("accept");
    EXPECT_EQ(answers, "consent no back yes ");
    PQEventDispatch::GenerateEvent(EventNames::LegalAccessGranted);
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

// The next question may come while the last one slides in, or while another dialog covers the page.
TEST_F(LegalFlow, ShowsOnlyTheQuestionThatWaitsForAnAnswer) {
    SetRules("consent");
    Start();
    WaitForAccess();
    std::string answers;
    const auto answer = [&](const char* name) { return [&answers, name] { answers += name; }; };
    const auto shown = [] {
        std::string pages;
        for (const char* page : {"privacyTerms", "improveExperience", "adTypeSelection", "confirmation"}) {
            if (IsVisible(page + std::string("Title"))) pages += page;
        }
        return pages;
    };
    DialogSystem& dialogs = *DialogSystem::Instance();
    Plugin().RequestConsent(false, answer("consent "));
    WaitForDialog(DialogPageIdentifier::player_consent);
    Plugin().RequestAdImprovementConsent(answer("yes "), answer("no "));
    RunFor(0.1);
    Plugin().RequestAdImprovementConfirmation(answer("confirmed "), answer("back "));
    RunFor(1);
    EXPECT_EQ(shown(), "confirmation");

    dialogs.ShowPage(DialogPageIdentifier::network);
    WaitForPages();
    dialogs.CloseCurrentPage();
    WaitForPages();
    EXPECT_EQ(shown(), "confirmation");

    dialogs.ShowPage(DialogPageIdentifier::network);
    WaitForPages();
    Plugin().RequestAdImprovementConsent(answer("yes "), answer("no "));
    WaitForPages();
    if (dialogs.CurrentPageID() == DialogPageIdentifier::network) dialogs.CloseCurrentPage();
    WaitForPages();
    EXPECT_EQ(shown(), "improveExperience");
    Tap("accept");
    EXPECT_EQ(answers, "yes ");
}

} // namespace
