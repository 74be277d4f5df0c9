#pragma once

#include "core/Platform.h"

namespace Zephrun {

// A developer tool that shows what an A/B-test file contains.
class DEV_ABTestingFileDecrypt : public Component {
    REFLECTED
public:
    // Returns an empty text if the bytes cannot be decrypted.
    static std::string Decrypt(const std::string& bytes);
};

} // namespace Zephrun
