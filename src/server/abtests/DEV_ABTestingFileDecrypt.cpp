/*
 * Exposes the parser's decryption to a developer tool as plain text, with a failure shown as empty
 * text.
 */
#include "server/abtests/DEV_ABTestingFileDecrypt.h"

#include "server/abtests/ABFileParser.h"

namespace Zephrun {

DESCRIBE(DEV_ABTestingFileDecrypt, Component, Decrypt)

std::string DEV_ABTestingFileDecrypt::Decrypt(const std::string& bytes) {
    return ABFileParser::DecryptABTest(bytes).value_or("");
}

} // namespace Zephrun
