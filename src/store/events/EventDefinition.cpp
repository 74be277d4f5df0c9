#include "store/events/EventDefinition.h"

#include "core/save/PQPropertyList.h"
#include "core/time/PQTime.h"
#include "platform/text/Unicode.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/missions/MissionManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"
#include "store/events/EventsController.h"

DESCRIBE_ENUM(Zephrun::EventDefinition::Classification, Progress, Ranking, Daily, Global)
DESCRIBE_ENUM(Zephrun::EventDefinition::State, Inactive, Open, Closed)

namespace Zephrun {
namespace {

using TextId = LanguageStringIdentifier;

constexpr std::string_view spriteBoxProduct = "SpriteBox";

// Only an exact name counts. Any other text is the member 0.
template <class T>
T MemberNamed(std::string_view name) {
    return ParseEnum<T>(name).value_or(T{});
}

EventDefinition::LineUp ParseLineUp(std::string_view names) {
    std::vector<CharacterDefines::Type> characters;
    while (!names.empty()) {
        const std::size_t end = std::min(names.find(','), names.size());
        characters.push_back(MemberNamed<CharacterDefines::Type>(names.substr(0, end)));
        names.remove_prefix(std::min(end + 1, names.size()));
    }
    EventDefinition::LineUp lineUp{};
    if (characters.size() >= 3) {
        std::copy_n(characters.begin(), lineUp.size(), lineUp.begin());
    } else { // the first runs, and the second is on the left
        if (!characters.empty()) lineUp[1] = characters[0];
        if (characters.size() == 2) lineUp[0] = characters[1];
    }
    return lineUp;
}

// The text that the language table has under this name, or else the text itself.
std::string Localised(const std::string& text) {
    return ParseEnum<TextId>(text) ? PQLanguage::GetTextByName(text) : text;
}

TextId DefaultTitle(EventDefinition::Classification classification) {
    switch (classification) {
        using enum EventDefinition::Classification;
    case Progress:
        return TextId::LABEL_PROGRESS_EVENT;
    case Ranking:
        return TextId::LABEL_RANKING_EVENT;
    case Daily:
        return TextId::LABEL_DAILY_EVENT;
    case Global:
        return TextId::LABEL_GLOBAL_EVENT;
    }
    return TextId::None;
}

EventRewards CreateRewards(const std::vector<EventRewardDef>& data) {
    EventRewards rewards;
    std::ranges::transform(data, std::back_inserter(rewards), EventReward::CreateFromServerData);
    EventDefinition::SortRewards(rewards);
    return rewards;
}

void SaveRewards(const EventRewards& rewards, PQPropertyList& propertyList, std::string_view prefix,
                 std::string_view kind) {
    propertyList.AddProperty(Format("{0}Event_Num{1}Rewards", prefix, kind), rewards.size());
    for (std::size_t i = 0; i < rewards.size(); ++i)
        rewards[i].OnPropertyStoreSave(propertyList, Format("{0}{1}Reward_{2}", prefix, kind, i));
}

EventRewards LoadRewards(const PQPropertyList& propertyList, std::string_view prefix, std::string_view kind) {
    EventRewards rewards;
    const int32_t count = propertyList.AsInt(Format("{0}Event_Num{1}Rewards", prefix, kind));
    for (int32_t i = 0; i < count; ++i) {
        const std::string key = Format("{0}{1}Reward_{2}", prefix, kind, i);
        if (!propertyList.PropertyValid(key + "Reward_Threshold")) break; // the count is damaged
        rewards.push_back(EventReward::OnPropertyStoreLoad(propertyList, key));
    }
    return rewards;
}

} // namespace

// --- The server's data ---

void EventDefinition::CreateFromServerData(const EventDef& serverData) {
    m_criteria.reset();
    if (const MissionManager* missions = MissionManager::Instance()) {
        if (const MissionCriteria* known = missions->FindMissionCriteria(serverData.m_scoringStat))
            m_criteria = *known;
    }
    if (serverData.m_type >= 0 && serverData.m_type <= EventDef::Global)
        m_classification = static_cast<Classification>(serverData.m_type);
    m_requiredCharacter = MemberNamed<CharacterDefines::Type>(serverData.m_requiredCharacter);
    m_specialLineUp = ParseLineUp(serverData.m_specialLineUp);
    m_title = serverData.m_title;
    m_cachedTitle.clear();
    m_info = serverData.m_info;
    m_cost = serverData.m_cost;
    m_eventId = serverData.m_eventId;
    m_displaySlot = serverData.m_displaySlot;
    m_requiredXP = serverData.m_requiredXP;

    m_startTime = DateTime::FromUnixMilliseconds(serverData.m_startTimeUTC);
    m_expiry = DateTime::FromUnixMilliseconds(serverData.m_endTimeUTC);
    if (m_classification == Classification::Daily) {
        // The server's day begins at midnight UTC, and the player's at midnight on the device.
        m_startTime = m_startTime - DateTime::LocalOffset(m_startTime);
        m_expiry = m_startTime + std::chrono::days(1);
    }
    if (serverData.m_state >= 0 && serverData.m_state <= EventDef::Closed)
        m_state = static_cast<State>(serverData.m_state);

    m_progressRewards = CreateRewards(serverData.m_progressRewards);
    m_rankingRewards = CreateRewards(serverData.m_rewards);
    if (SpritesIncludedInRewards(m_progressRewards) || SpritesIncludedInRewards(m_rankingRewards)) {
        const int32_t level = FeatureUnlockManager::FeatureUnlockedLevel(TextId::FEATURE_UNLOCK_SPRITES);
        // Without that feature the level is the largest integer.
        m_requiredXP = std::max(m_requiredXP, level + (level < std::numeric_limits<int32_t>::max() ? 1 : 0));
    }
    m_bannerImage = serverData.m_bannerImage;
    Parameters parameters;
    for (const EventParamPair& pair : serverData.m_params) parameters[pair.m_key] = pair.m_value;
    SetParameters(std::move(parameters));
    BringIntoRange();
}

// The server or a damaged save can hold any number.
void EventDefinition::BringIntoRange() {
    constexpr std::size_t maxTiers = 100; // a page makes an object for each
    m_cost = std::max(m_cost, 0);
    for (EventRewards* const tiers : {&m_progressRewards, &m_rankingRewards}) {
        if (tiers->size() > maxTiers) tiers->resize(maxTiers);
        for (EventReward& tier : *tiers) tier.BringIntoRange();
    }
}

void EventDefinition::SetParameters(Parameters parameters) {
    m_parameters = std::move(parameters);
    m_updateScoreNotAdd = StringToBool(GetRawParameter("updatescorenotadd"));
}

void EventDefinition::SortRewards(EventRewards& rewards) {
    std::ranges::stable_sort(rewards, {}, &EventReward::Threshold);
}

bool EventDefinition::SpritesIncludedInRewards(const EventRewards& rewards) {
    return std::ranges::any_of(rewards, [](const EventReward& r) { return r.Includes(spriteBoxProduct); });
}

const std::string& EventDefinition::GetRawParameter(std::string_view key) const {
    static const std::string missing;
    const auto found = m_parameters.find(key);
    return found == m_parameters.end() ? missing : found->second;
}

int32_t EventDefinition::StringToInt(std::string_view text) {
    constexpr int32_t invalid = -1;
    text = Trim(text);
    const bool isNegative = text.starts_with('(') && text.ends_with(')');
    if (isNegative) text = text.substr(1, text.size() - 2);
    std::string digits;
    for (const char letter : text) {
        if (letter != ',') digits += letter;
    }
    constexpr std::string_view currency = "¤";
    if (const std::size_t sign = digits.find(currency); sign != std::string::npos)
        digits.erase(sign, currency.size());
    const std::optional<double> number = ParseNumber<double>(digits);
    if (!number || *number != std::trunc(*number) || std::abs(*number) > std::numeric_limits<int32_t>::max())
        return invalid;
    return static_cast<int32_t>(isNegative ? -*number : *number);
}

// --- Times ---

TimeSpan EventDefinition::Duration() const {
    return m_classification == Classification::Daily ? std::chrono::days(1) : m_expiry - m_startTime;
}

TimeSpan EventDefinition::TimeUntilStart() const { return m_startTime - PQTime::Now(); }

bool EventDefinition::IsMiniProgress() const {
    return m_classification == Classification::Progress &&
           std::chrono::duration<float, std::ratio<3600>>(Duration()).count() <
               EventsController::MiniProgressEventThresholdTimeInHours();
}

// --- Texts ---

const std::string& EventDefinition::Title() const {
    if (m_cachedTitle.empty() && PQLanguageStrings::IsLoaded()) {
        m_cachedTitle = m_title.empty() ? PQLanguage::GetText(DefaultTitle(m_classification))
                                        : Format(Localised(m_title), Target());
    }
    return m_cachedTitle;
}

std::string EventDefinition::InfoFormat() const {
    if (!PQLanguageStrings::IsLoaded()) return m_info;
    if (!m_info.empty()) return Localised(m_info);
    // The criterion's text would ask the player for 0.
    if (m_classification == Classification::Ranking && Target() == 0)
        return PQLanguage::GetText(TextId::LABEL_RANKING_SCORE_DESCRIPTION);
    return m_criteria ? m_criteria->InfoText() : std::string();
}

// --- Saving ---

void EventDefinition::OnPropertyStoreSave(PQPropertyList& propertyList, std::string_view prefix) const {
    const auto add = [&](std::string_view name, const auto& value) {
        propertyList.AddProperty(Format("{0}Event_{1}", prefix, name), value);
    };
    add("Id", m_eventId);
    if (m_criteria) add("Criteria", m_criteria->Key());
    add("DisplaySlot", m_displaySlot);
    add("Classification", m_classification);
    add("RequiredXP", m_requiredXP);
    add("Character", m_requiredCharacter);
    for (std::size_t i = 0; i < m_specialLineUp.size(); ++i)
        add(Format("SpecialLineUp[{0}]", i), m_specialLineUp[i]);
    add("Title", m_title);
    add("Info", m_info);
    add("BannerImage", m_bannerImage);
    add("Cost", m_cost);
    add("Start", m_startTime.ToText());
    add("Expiry", m_expiry.ToText());
    add("State", m_state);
    int32_t index = 0;
    for (const auto& [key, value] : m_parameters) {
        propertyList.AddProperty(Format("{0}EventParamKey_{1}", prefix, index), key);
        propertyList.AddProperty(Format("{0}EventParamVal_{1}", prefix, index++), value);
    }
    SaveRewards(m_progressRewards, propertyList, prefix, "Progress");
    SaveRewards(m_rankingRewards, propertyList, prefix, "Ranking");
}

void EventDefinition::OnPropertyStoreLoad(const PQPropertyList& propertyList, std::string_view prefix) {
    const auto key = [&](std::string_view name) { return Format("{0}Event_{1}", prefix, name); };
    const auto text = [&](std::string_view name, std::string_view missing = {}) {
        return propertyList.AsString(key(name), missing);
    };
    const auto date = [&](std::string_view name) {
        const DateTime parsed = DateTime::Parse(text(name)).value_or(DateTime());
        return DateTime(parsed.SinceYearOne(), DateTime::Kind::Utc);
    };
    m_eventId = propertyList.AsInt(key("Id"), m_eventId);
    if (const MissionManager* missions = MissionManager::Instance()) {
        if (const MissionCriteria* known = missions->FindMissionCriteria(text("Criteria")))
            m_criteria = *known;
    }
    m_displaySlot = propertyList.AsInt(key("DisplaySlot"), m_displaySlot);
    m_classification = MemberNamed<Classification>(text("Classification"));
    m_requiredXP = propertyList.AsInt(key("RequiredXP"), m_requiredXP);
    m_requiredCharacter = MemberNamed<CharacterDefines::Type>(text("Character"));
    for (std::size_t i = 0; i < m_specialLineUp.size(); ++i)
        m_specialLineUp[i] = MemberNamed<CharacterDefines::Type>(text(Format("SpecialLineUp[{0}]", i)));
    m_title = text("Title", m_title);
    m_cachedTitle.clear();
    m_info = text("Info", m_info);
    m_bannerImage = text("BannerImage");
    m_cost = propertyList.AsInt(key("Cost"), m_cost);
    m_startTime = date("Start");
    m_expiry = date("Expiry");
    m_state = MemberNamed<State>(text("State"));

    Parameters parameters;
    for (int32_t i = 0;; ++i) {
        const std::string name = Format("{0}EventParamKey_{1}", prefix, i);
        if (!propertyList.PropertyValid(name)) break;
        parameters[propertyList.AsString(name)] =
            propertyList.AsString(Format("{0}EventParamVal_{1}", prefix, i));
    }
    SetParameters(std::move(parameters));
    m_progressRewards = LoadRewards(propertyList, prefix, "Progress");
    m_rankingRewards = LoadRewards(propertyList, prefix, "Ranking");
    BringIntoRange();
}

} // namespace Zephrun
