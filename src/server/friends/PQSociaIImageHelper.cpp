/*
 * Hands images in memory from one side to the other by a text token. RegisterBuffer remembers just
 * the address; getImage copies the pixels when it is called.
 */
#include "server/friends/PQSociaIImageHelper.h"

#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Engine.h"
#include "platform/text/Parse.h"

#include <cstring>

namespace Zephrun {

using namespace platform;

namespace {

struct Buffers {
    std::vector<const std::byte*> Known; // a token is a position, from 1
};

} // namespace

std::string PQSociaIImageHelper::RegisterBuffer(std::span<const std::byte, BufferSize> buffer) {
    std::vector<const std::byte*>& known = Engine::State<Buffers>().Known;
    known.push_back(buffer.data());
    // The size after the insertion is the new position, so the first buffer gets "1".
    return std::to_string(known.size());
}

std::shared_ptr<Picture> PQSociaIImageHelper::getImage(std::string_view addressToken,
                                                       std::shared_ptr<Picture> defaultImage) {
    const std::vector<const std::byte*>& known = Engine::State<Buffers>().Known;
    // Text that is not a number becomes 0, which is no valid token.
    const int64_t token = ParseNumber<int64_t>(addressToken).value_or(0);
    if (token <= 0 || token > std::ssize(known)) return defaultImage;
    Pixels pixels({ImageWidth, ImageHeight});
    std::memcpy(pixels.Data.data(), known[token - 1], BufferSize);
    return Picture::FromPixels(std::move(pixels));
}

} // namespace Zephrun
