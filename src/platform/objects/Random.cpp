/*
 * Draws floats, integers and GUID strings from one source in the Engine. Each goes through Draw(),
 * which uses up queued fractions in order before it touches the generator, so a queued value feeds
 * whichever call comes next.
 */
#include "platform/objects/Random.h"

#include "platform/objects/Engine.h"

#include <cmath>
#include <limits>

namespace platform {

// Returns a number from 0 to 1, inclusive.
double Random::Draw() {
    Engine& engine = Engine::Get();
    if (!engine.m_queuedDraws.empty()) {
        const float queued = engine.m_queuedDraws.front();
        engine.m_queuedDraws.pop_front();
        return queued;
    }
    constexpr double maximum = std::numeric_limits<std::uint32_t>::max();
    return static_cast<double>(engine.m_random() >> 32) / maximum;
}

float Random::Range(float low, float high) {
    return static_cast<float>(low + Draw() * (static_cast<double>(high) - low));
}

int Random::Range(int low, int high) {
    const std::int64_t count = std::int64_t(high) - low;
    if (count <= 0) return low;
    // Draw() can return exactly 1, which would give `high` itself, so the step is capped. For
    // Range(0, 4), a draw of 0.5 gives 2, and a draw of 1 gives 4, capped to 3.
    const auto step = static_cast<std::int64_t>(Draw() * static_cast<double>(count));
    return static_cast<int>(low + std::min(step, count - 1));
}

// Takes 31 draws, one for each x and y.
std::string Random::Guid() {
    constexpr std::string_view pattern = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    std::string text(pattern);
    for (char& digit : text) {
        if (digit == 'x')
            digit = "0123456789abcdef"[Range(0, 16)];
        else if (digit == 'y')
            digit = "89ab"[Range(0, 4)];
    }
    return text;
}

void Random::Queue(std::initializer_list<float> fractions) {
    std::deque<float>& queue = Engine::Get().m_queuedDraws;
    queue.insert(queue.end(), fractions);
}

void Random::Seed(std::uint64_t seed) { Engine::Get().m_random.seed(seed); }

} // namespace platform
