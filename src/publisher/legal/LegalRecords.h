#pragma once

#include "platform/reflection/Describe.h"

namespace Zephrun {
enum class AdType : int32_t { None = 0, Generic = 1, Behavioural = 2 };
}

// The records of the legal flow, which are stored and downloaded as JSON.
namespace Corvane {

// What the player has agreed to. A number is 0 and a text is empty until it is recorded.
struct RequestAccessData {
    REFLECTED_RECORD
    int32_t m_playerAge = 0;
    int32_t m_lastConsentedAge = 0;
    int32_t m_lastConsentedTargetAge = 0; // the country's age of consent
    int32_t m_lastConsentedLegalVersion = 0;
    int32_t m_lastConsentedCountryVersion = 0;
    int32_t m_lastConsentedAdAge = 0;
    int32_t m_lastConsentedTargetAdAge = 0;
    std::string m_lastConsentedCountryCode;
    std::string m_lastConsentedAppVersion;
    Zephrun::AdType m_adType = Zephrun::AdType::None;
    bool m_initialBoot = false; // the legal flow runs as part of the start
};

struct VersionAPI {
    REFLECTED_RECORD
    int32_t L = 0; // of the legal texts
    int32_t C = 0; // of the country index
};

struct CountryRegulationIndexAPI {
    struct Country {
        REFLECTED_RECORD
        friend bool operator==(const Country&, const Country&) = default;

        std::string id; // the ISO code
        int32_t age = 0;
        std::string type; // "consent", "ccpa", "coppa" or "none"
        int32_t overAge =
            -1; // from this age on, the player is an adult; -1 if the country has no age in between
    };

    REFLECTED_RECORD
    std::vector<Country> countries;
};

struct LegalModuleCacheAPI {
    REFLECTED_RECORD
    VersionAPI m_versionData;
    CountryRegulationIndexAPI m_countryIndex;
};

struct LegalDocumentsAPI {
    REFLECTED_RECORD
    std::string PP;  // the address of the privacy policy
    std::string TOU; // the address of the terms of use
};

} // namespace Corvane
