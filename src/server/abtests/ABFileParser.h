#pragma once

#include "server/abtests/ABTesting.h"

namespace Zephrun {

// Reads the file with the overrides of an A/B test: JSON that is encrypted with the setting abTest.key.
//
//     {"Rivals": {"scores": {
//         "component_type": "FakeFriendsInfo", "component_index": 0,
//         "m_fakeFriendsList[0].m_score": {
//             "value": "2500", "endTime": "31/12/2027 18:00", "expiredValue": "1000"}}}}
//
// The outer name is the object's identifier, and the name of the component's entry has no meaning.
class ABFileParser {
public:
    static constexpr std::string_view EndTimeFormat = "dd/MM/yyyy HH:mm";

    // Without a key there are no A/B tests.
    static bool HasKey();

    // These return nullopt if any part of the file is invalid.
    static std::optional<ABTesting::Overrides> ParseABTestFile(std::string_view bytes);
    static std::optional<ABTesting::Overrides> ParseUnencryptedABTestFile(std::string_view text);

    // The text ends with the zero bytes that padded it.
    static std::optional<std::string> DecryptABTest(std::string_view bytes);
    static std::string EncryptABTest(std::string_view text);
};

} // namespace Zephrun
