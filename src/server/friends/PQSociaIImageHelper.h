#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace platform {
class Picture;
}

namespace Zephrun {

// Turns an image that native code has placed in memory into a picture. Nothing in this edition uses it.
class PQSociaIImageHelper {
public:
    static constexpr int ImageWidth = 128;
    static constexpr int ImageHeight = 128;
    static constexpr std::size_t BufferSize = ImageWidth * ImageHeight * 4;

    // Returns the token for the image: RGBA pixels, from the bottom row up. The memory must stay valid while
    // the token is used.
    static std::string RegisterBuffer(std::span<const std::byte, BufferSize> buffer);
    // Returns the default image for an unknown token.
    static std::shared_ptr<platform::Picture> getImage(std::string_view addressToken,
                                                       std::shared_ptr<platform::Picture> defaultImage);
};

} // namespace Zephrun
