/*
 * Keeps the rules for a player's consent current and answers questions about them. Creation checks
 * the settings, takes the rules from the cache file or the packaged texts, looks up the player's
 * country and starts a version download, which fetches the country index only if its version
 * differs. The downloads are coroutines that wait frame by frame and write their results to
 * m_cache; m_currentCountry is a copy of one entry. The queries compare the player's record with
 * that country and the legal version. A plug-in has to be registered before a document address is
 * requested.
 */
#include "publisher/legal/LegalModule.h"

#include "core/routines/CoroutineUtils.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/json/RecordJson.h"
#include "platform/net/HttpRequest.h"
#include "platform/text/Unicode.h"

namespace Corvane {

using Zephrun::CoroutineUtils;

namespace {

constexpr int LegalUrlsTimeout = 3; // seconds
constexpr int VersionTimeout = 4;
constexpr int CountryTimeout = 5;

// For a device whose country is not in the index.
const CountryRegulationIndexAPI::Country defaultCountry{.id = "default", .age = 13, .type = "coppa"};

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return ToLower(a) == ToLower(b); }

// Returns nothing unless the text is an object with these keys.
template <class Record>
std::optional<Record> Parse(std::string_view text, std::initializer_list<std::string_view> keys) {
    const std::optional<JsonTree> json = JsonTree::Parse(text);
    // Only the named keys are required. The fields inside a country entry are not checked here.
    if (!json || !std::ranges::all_of(keys, [&](std::string_view key) { return json->Find(key); })) return {};
    Record record;
    ReadRecord(*json, valueType<Record>, &record);
    return record;
}

std::optional<VersionAPI> ParseVersion(std::string_view text) { return Parse<VersionAPI>(text, {"L", "C"}); }
std::optional<CountryRegulationIndexAPI> ParseCountries(std::string_view text) {
    return Parse<CountryRegulationIndexAPI>(text, {"countries"});
}

} // namespace

// --- Creation ---

std::unique_ptr<LegalModule> LegalModule::CreateAndInitialise(InitialisationData settings,
                                                              OutputAction onOutput) {
    std::unique_ptr<LegalModule> module(new LegalModule(std::move(settings)));
    // An empty function is left out, since calling one throws. The action is added before
    // Initialise so that file errors during the start reach it.
    if (onOutput) module->OnOutput.push_back(std::move(onOutput));
    module->Initialise();
    return module;
}

LegalModule::LegalModule(InitialisationData settings)
    : m_settings(std::move(settings)), m_currentCountry(defaultCountry) {
    const auto require = [](const std::string& setting, std::string_view name) {
        if (setting.empty()) throw InvalidArgumentError(std::string(name) + " is null or empty.");
    };
    // The checks read m_settings, because the parameter has been moved from. The country code is
    // not checked, as FindCountry falls back to defaultCountry for an unknown one.
    require(m_settings.m_countryRegulationIndexFileURL, "m_countryRegulationIndexFileURL");
    require(m_settings.m_packageCountryRegulationIndexJSON, "m_packageCountryRegulationIndexJSON");
    require(m_settings.m_packagedVersionJSON, "m_packagedVersionJSON");
    require(m_settings.m_versionFileURL, "m_versionFileURL");
    require(m_settings.m_cacheFileName, "m_cacheFilePath");
}

void LegalModule::Initialise() {
    std::optional<LegalModuleCacheAPI> cache;
    try {
        const std::string path = Files::DataFolder() + "/" + m_settings.m_cacheFileName;
        cache = Parse<LegalModuleCacheAPI>(Files::ReadText(path).value_or(""),
                                           {"m_versionData", "m_countryIndex"});
    } catch (const FileError& error) {
        Log(error.what());
    }
    const bool isValid = cache && !cache->m_countryIndex.countries.empty();
    // An update of the game may contain newer rules.
    const auto packaged = isValid ? ParseVersion(m_settings.m_packagedVersionJSON) : std::nullopt;
    // One higher number in the packaged version is enough to replace the cache and require consent
    // again: a cache with L 3 and C 7 gives way to a package with L 4 and C 7. If the packaged
    // version cannot be read, a valid cache is kept.
    m_requireReconsent =
        packaged && (packaged->L > cache->m_versionData.L || packaged->C > cache->m_versionData.C);
    if (isValid && !m_requireReconsent)
        m_cache = *std::move(cache);
    else
        ReadPackagedData();
    m_currentCountry = FindCountry(m_settings.m_isoCountryCode);
    m_download = CoroutineUtils::RunCoroutine(StartVersionFileDownload());
}

void LegalModule::ReadPackagedData() {
    m_state = UpdateState::UpdateFailed;
    // Both texts are parsed before m_cache changes, so a damaged one throws without leaving a
    // half-filled cache.
    const auto version = ParseVersion(m_settings.m_packagedVersionJSON);
    if (!version) throw FormatError("String passed into m_packagedVersionJSON must be valid JSON");
    const auto countries = ParseCountries(m_settings.m_packageCountryRegulationIndexJSON);
    if (!countries)
        throw FormatError("String passed into m_packageCountryRegulationIndexJSON must be valid JSON");
    m_state = UpdateState::CheckingForUpdates;
    m_cache = {*version, *countries};
    SaveCache();
}

void LegalModule::SaveCache() const {
    try {
        Files::WriteWhole(Files::DataFolder() + "/" + m_settings.m_cacheFileName,
                          std::string(Files::ByteOrderMark) + ToJson(m_cache));
    } catch (const FileError& error) { // the next start then reads the packaged texts
        Log(error.what());
    }
}

void LegalModule::ClearCache() {
    try {
        Files::Delete(Files::DataFolder() + "/" + m_settings.m_cacheFileName);
    } catch (const FileError& error) {
        Log(error.what());
    }
    m_cache = {};
}

void LegalModule::Dispose() {
    OnOutput.clear();
    m_legalFlowState = LegalFlowState::None;
    // The coroutines use this object's members, so they have to stop before it is destroyed. The
    // destructor relies on this.
    for (RoutineHandle* routine : {&m_download, &m_documentDownload, &m_flow}) routine->Stop();
}

void LegalModule::Log(std::string_view message) const {
    for (const OutputAction& output : OnOutput) output("[Legal] " + std::string(message));
}

void LegalModule::RequirePlugin(std::string_view operation) const {
    if (!m_plugin)
        throw InvalidOperationError("No plugin as been registered, call RegisterPlugin before " +
                                    std::string(operation));
}

// --- Updates ---

Routine LegalModule::StartVersionFileDownload() {
    HttpRequest request = HttpRequest::Get(m_settings.m_versionFileURL);
    request.SetTimeout(VersionTimeout);
    request.Send();
    while (!request.IsFinished()) co_await NextFrame();
    const auto version = request.StatusCode() == 0 ? std::nullopt : ParseVersion(request.Body());
    if (!version) {
        m_state = UpdateState::UpdateFailed;
        co_return;
    }
    // The legal version is saved at once, even if the country index then fails to load. With L 2
    // and C 5 cached and L 3 and C 6 downloaded, L becomes 3 here, while C stays 5 until the new
    // index has arrived, so a later start can try again.
    if (version->L != m_cache.m_versionData.L) {
        m_cache.m_versionData.L = version->L;
        m_requireReconsent = true;
        SaveCache();
    }
    if (version->C == m_cache.m_versionData.C) {
        m_state = UpdateState::UpToDate;
        co_return;
    }
    Routine countries = StartCountryFileDownload(version->C);
    co_await countries;
}

Routine LegalModule::StartCountryFileDownload(int32_t version) {
    HttpRequest request = HttpRequest::Get(m_settings.m_countryRegulationIndexFileURL);
    request.SetTimeout(CountryTimeout);
    request.Send();
    while (!request.IsFinished()) co_await NextFrame();
    auto countries = request.StatusCode() == 0 ? std::nullopt : ParseCountries(request.Body());
    if (!countries) {
        m_state = UpdateState::UpdateFailed;
        co_return;
    }
    // The version and the index change together, and only after the index has been parsed. A new
    // number beside an old index would keep later starts from fetching the right one.
    m_cache.m_versionData.C = version;
    m_cache.m_countryIndex = *std::move(countries);
    SaveCache();
    // The lookup follows the assignment, because the reference points into the list that was just
    // replaced. The comparison covers all fields, so a country whose age rises from 13 to 16
    // requires consent again although its type is the same.
    const Country& country = FindCountry(m_settings.m_isoCountryCode);
    if (country != m_currentCountry) {
        m_requireReconsent = true;
        m_currentCountry = country;
    }
    m_state = UpdateState::UpToDate;
}

void LegalModule::RetrieveLegalDocumentURL(LegalDocumentType type,
                                           std::function<void(bool isOk, const std::string& url)> callback) {
    RequirePlugin("RequestAccess");
    m_documentDownload = CoroutineUtils::RunCoroutine(DownloadLegalDocuments(type, std::move(callback)));
}

// Calls the callback with an empty address on failure. The callback is taken by value, because the
// coroutine can outlive the caller's arguments.
Routine LegalModule::DownloadLegalDocuments(LegalDocumentType type,
                                            std::function<void(bool isOk, const std::string& url)> callback) {
    HttpRequest request = HttpRequest::Get(m_plugin->GetLegalDocumentsFileURL());
    request.SetTimeout(LegalUrlsTimeout);
    request.Send();
    while (!request.IsFinished()) co_await NextFrame();
    const std::string_view key = type == LegalDocumentType::TermsOfUse ? "TOU" : "PP";
    // Only the requested key has to be present, so a file without PP still serves the terms of
    // use.
    const auto documents =
        request.StatusCode() == 0 ? std::nullopt : Parse<LegalDocumentsAPI>(request.Body(), {key});
    if (!documents)
        callback(false, "");
    else
        callback(true, type == LegalDocumentType::TermsOfUse ? documents->TOU : documents->PP);
}

// --- The country ---

const CountryRegulationIndexAPI::Country& LegalModule::FindCountry(std::string_view isoCountryCode) const {
    // The result refers into m_cache or to defaultCountry. Replacing the index invalidates it,
    // which is why m_currentCountry is a copy.
    const std::vector<Country>& countries = m_cache.m_countryIndex.countries;
    const auto country = std::ranges::find_if(
        countries, [&](const Country& entry) { return EqualsIgnoringCase(entry.id, isoCountryCode); });
    return country == countries.end() ? defaultCountry : *country;
}

bool LegalModule::HasType(std::string_view type) const {
    return EqualsIgnoringCase(m_currentCountry.type, type);
}

const std::string& LegalModule::GetCountryConsentType() const {
    RequirePlugin("RequestAccess");
    return m_currentCountry.type;
}

// --- Queries about the player ---

LegalModule::AgeType LegalModule::GetAgeType() const {
    // Without a record the age counts as 0. With a country age of 13 and an overAge of 16, a
    // player of 12 is Under, 13 to 15 is Mid and 16 is Over. With an overAge of -1 there is no
    // Mid.
    const int32_t age = m_requestAccessData ? m_requestAccessData->m_playerAge : 0;
    if (m_currentCountry.overAge == -1)
        return age == -1 || age >= m_currentCountry.age ? AgeType::Over : AgeType::Under;
    if (age >= m_currentCountry.overAge) return AgeType::Over;
    return age < m_currentCountry.age ? AgeType::Under : AgeType::Mid;
}

bool LegalModule::CanShowOptOutAdsButton() const {
    return m_requestAccessData && CountryRequiresAdConsent() &&
           m_requestAccessData->m_playerAge >= m_currentCountry.age &&
           m_requestAccessData->m_playerAge == m_requestAccessData->m_lastConsentedAdAge;
}

bool LegalModule::ConsentIsValid(const RequestAccessData& data) const {
    // An age of 0 means that no consent was recorded. Consent given at 14 to version 3 lapses when
    // the player's age becomes 15 or the legal version becomes 4.
    return data.m_lastConsentedAge != 0 && data.m_lastConsentedLegalVersion >= m_cache.m_versionData.L &&
           data.m_lastConsentedAge == data.m_playerAge;
}

bool LegalModule::AdConsentIsValid(const RequestAccessData& data) const {
    // Advert consent is tied to the age but not to the legal version, so a new legal text alone
    // does not end it.
    return data.m_lastConsentedAdAge != 0 && data.m_lastConsentedAdAge == data.m_playerAge &&
           m_requestAccessData && m_requestAccessData->m_adType != AdType::None;
}

} // namespace Corvane
