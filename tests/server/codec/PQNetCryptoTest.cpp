/*
 * Checks the encoding of message bodies against the openssl and gzip programs, so that the
 * expected results do not come from the code under test. The fixture sets a known key, and its
 * helpers pipe text through shell commands or hand a body and its mark to the decoder. The tests
 * cover both directions, the rule for when a body is compressed, bodies that must be refused and a
 * key that cannot be used.
 */
#include "server/codec/PQNetCrypto.h"
#include "platform/compression/Gzip.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/text/Format.h"
#include "server/calls/WQNet.h"
#include "server/http/PQNetHTTPResponse.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class BodyCodec : public EngineTest {
protected:
    static constexpr std::string_view key = "MDEyMzQ1Njc4OWFiY2RlZg=="; // "0123456789abcdef"
    // The same key for the openssl program.
    static constexpr std::string_view cipher = "openssl enc -aes-128-ecb -K 30313233343536373839616263646566";

    BodyCodec() { SettingsFile::Override("gameServer.bodyKey", key); }
    ~BodyCodec() override { SettingsFile::Override("gameServer.bodyKey", ""); }

    // Returns what the commands make of the input.
    std::string Run(std::string_view input, std::string_view commands) const {
        // The text travels through files, not the command line, so quotes and binary bytes reach
        // the programs unchanged.
        Files::WriteWhole(m_folder / "in", input);
        const std::string command = Format("({0}) < {1} > {2}", commands, m_folder / "in", m_folder / "out");
        EXPECT_EQ(std::system(command.c_str()), 0) << command;
        return Files::ReadWhole(m_folder / "out").value_or("no output");
    }
    static std::optional<std::string> Decode(std::string body, std::string mark = "") {
        PQNetHTTPResponse response;
        // The mark is the header by which the decoder learns that the body was compressed before
        // it was encrypted.
        response.headers.Set("PQ-Ctrl", std::move(mark));
        response.SetBytes(std::move(body));
        return PQNetCrypto::Decode(response);
    }
    static bool IsCompressed(const std::string& text) {
        bool isCompressed = false;
        EXPECT_TRUE(PQNetCrypto::Encode(text, isCompressed));
        return isCompressed;
    }

    const TestFolder m_folder;
};

TEST_F(BodyCodec, UnderstandsTheOpensslAndGzipPrograms) {
    const std::string json = R"({"name":"é","list":[1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1]})";
    bool isCompressed = false;
    const std::string packed = PQNetCrypto::Encode(json, isCompressed).value();
    EXPECT_TRUE(isCompressed);
    EXPECT_EQ(Run(packed, Format("{0} -d -a -A | gzip -d", cipher)), json);
    WQNet::SetUseClientCompression(false);
    // isCompressed is still true from the first call, so the next check shows that Encode also
    // writes false. The exact text can be compared because ECB uses no random start value: the
    // same key and text give the same output.
    const std::string plain = PQNetCrypto::Encode(json, isCompressed).value();
    EXPECT_FALSE(isCompressed);
    EXPECT_EQ(plain, Run(json, Format("{0} -a -A", cipher)));

    // Without -A openssl breaks its output after 64 characters. The 75 bytes of JSON are padded to
    // 80, which make 108 characters, so there is a break inside the body too.
    EXPECT_EQ(Decode(Run(json, Format("{0} -a", cipher))), json) << "with line breaks";
    EXPECT_EQ(Decode(Run(json, Format("gzip | {0} -a -A", cipher)), "1"), json);
}

TEST_F(BodyCodec, CompressesOnlyWhatShrinksByAFifth) {
    // The two texts differ by one character, which pins the least length for compression at 32.
    EXPECT_FALSE(IsCompressed(std::string(31, 'a')));
    EXPECT_TRUE(IsCompressed(std::string(32, 'a')));
    // Texts of 100 characters that compress better and better.
    std::map<std::size_t, bool> compressed;
    // The first characters vary and the rest stay 'a', so a falling variety gives smaller results.
    // For i = 5 the character is 32 + 175 % 95 = 112, and all of them lie between 32 and 126.
    for (std::size_t variety = 100; variety > 0; --variety) {
        std::string text(100, 'a');
        for (std::size_t i = 0; i < variety; ++i) text[i] = static_cast<char>(' ' + i * i * 7 % 95);
        compressed[Gzip(text).size()] = IsCompressed(text);
    }
    // Without this check a missing size would go unnoticed, because compressed[81] would insert
    // false and pass.
    ASSERT_TRUE(compressed.contains(80) && compressed.contains(81));
    EXPECT_TRUE(compressed[80]);
    EXPECT_FALSE(compressed[81]);
}

TEST_F(BodyCodec, RefusesWhatItCannotDecode) {
    const std::string json(40, 'x');
    const std::string body = Run(json, Format("{0} -a -A", cipher));
    // Shows that the body is good, so the refusals below come from the damage or the mark.
    ASSERT_EQ(Decode(body), json);
    const std::string otherKey = Run(json, "openssl enc -aes-128-ecb -K 00 -a -A 2> /dev/null");
    // "aaaa" holds 3 bytes and the first 44 characters of the body hold 33. Neither is a whole
    // number of 16-byte blocks.
    for (const std::string& damaged :
         {std::string(), std::string("Not Found"), std::string("aaaa"), otherKey, body.substr(0, 44)})
        EXPECT_EQ(Decode(damaged), std::nullopt) << damaged;
    EXPECT_EQ(Decode(body, "40"), std::nullopt) << "marked as compressed";
}

TEST_F(BodyCodec, AnUnusableKeyIsReportedOnceAndNotQuoted) {
    // Eight characters of Base64 hold at most 6 bytes, while AES-128 needs 16. Both calls below
    // fail, yet one error is expected, which names the setting and not its value.
    SettingsFile::Override("gameServer.bodyKey", "c2VjcmV0");
    bool isCompressed = false;
    EXPECT_EQ(PQNetCrypto::Encode("{}", isCompressed), std::nullopt);
    EXPECT_EQ(Decode("aaaa"), std::nullopt);
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 1);
    EXPECT_NE(errors[0].find("gameServer.bodyKey"), std::string::npos);
    EXPECT_EQ(errors[0].find("c2VjcmV0"), std::string::npos);
}

} // namespace
