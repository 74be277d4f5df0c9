/*
 * Lists the values of AdType and the fields of the legal records for reflection. The names match
 * the JSON keys that LegalModule requires, such as L, C and m_versionData, so a rename has to be
 * made in both places.
 */
#include "publisher/legal/LegalRecords.h"

DESCRIBE_ENUM(Zephrun::AdType, None, Generic, Behavioural)

namespace Corvane {

DESCRIBE_RECORD(RequestAccessData, m_playerAge, m_lastConsentedAge, m_lastConsentedTargetAge,
                m_lastConsentedLegalVersion, m_lastConsentedCountryVersion, m_lastConsentedAdAge,
                m_lastConsentedTargetAdAge, m_lastConsentedCountryCode, m_lastConsentedAppVersion, m_adType,
                m_initialBoot)
DESCRIBE_RECORD(VersionAPI, L, C)
DESCRIBE_RECORD(CountryRegulationIndexAPI::Country, id, age, type, overAge)
DESCRIBE_RECORD(CountryRegulationIndexAPI, countries)
DESCRIBE_RECORD(LegalModuleCacheAPI, m_versionData, m_countryIndex)
DESCRIBE_RECORD(LegalDocumentsAPI, PP, TOU)

} // namespace Corvane
