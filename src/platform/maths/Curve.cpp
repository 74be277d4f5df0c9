/*
 * Reads keyframes from text and evaluates a smooth curve through them. Parsing accepts keys in
 * time order, the constructor replaces each open (NaN) slope with that of the straight line to the
 * neighbour, and evaluation relies on finding real slopes there. The finished keys are constant,
 * which lets copies share them.
 */
#include "platform/maths/Curve.h"

#include "platform/reflection/ValueType.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

namespace platform {
namespace {

std::optional<Curve::Key> ParseKey(std::string_view text) {
    std::array<float, 4> n{};
    if (ParseFloats(text, {n.data(), 2})) return Curve::Key{n[0], n[1]};
    if (ParseFloats(text, {n.data(), 3})) return Curve::Key{n[0], n[1], n[2], n[2]};
    if (ParseFloats(text, {n.data(), 4})) return Curve::Key{n[0], n[1], n[2], n[3]};
    return std::nullopt;
}

} // namespace

Curve::Curve(std::vector<Key> keys) {
    if (keys.empty()) return;
    // The loop leaves these two alone, and a NaN here would make curves with equal keys compare
    // unequal.
    keys.front().SlopeBefore = keys.back().SlopeAfter = 0; // never used
    for (std::size_t i = 1; i < keys.size(); ++i) {
        Key& a = keys[i - 1];
        Key& b = keys[i];
        // Two keys at one time form a step, where the division would be by zero.
        const float slope = a.Time == b.Time ? 0 : (b.Value - a.Value) / (b.Time - a.Time);
        if (std::isnan(a.SlopeAfter)) a.SlopeAfter = slope;
        if (std::isnan(b.SlopeBefore)) b.SlopeBefore = slope;
    }
    m_keys = std::make_shared<const std::vector<Key>>(std::move(keys));
}

float Curve::At(float time) const {
    if (!m_keys) return 0;
    const std::vector<Key>& keys = *m_keys;
    // Finds the first key strictly later than the time, so the last key of a step wins: "0 0, 1 0,
    // 1 5" gives 5 at time 1. It also keeps the length below above zero.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::Time);
    if (next == keys.begin()) return next->Value;
    if (next == keys.end()) return keys.back().Value;
    const Key& a = *(next - 1);
    const Key& b = *next;
    // Cubic Hermite interpolation.
    const float length = b.Time - a.Time;
    const float t = (time - a.Time) / length;
    const float rest = 1 - t;
    return rest * rest * ((1 + 2 * t) * a.Value + t * length * a.SlopeAfter) +
           t * t * ((3 - 2 * t) * b.Value - rest * length * b.SlopeBefore);
}

bool operator==(const Curve& a, const Curve& b) {
    return a.m_keys == b.m_keys || (a.m_keys && b.m_keys && *a.m_keys == *b.m_keys);
}

bool FromText(std::string_view text, Curve& curve) {
    std::vector<Curve::Key> keys;
    do {
        const std::optional<Curve::Key> key = ParseKey(TakeToken(text, ','));
        if (!key || (!keys.empty() && key->Time < keys.back().Time)) return false;
        keys.push_back(*key);
    } while (!text.empty());
    curve = Curve(std::move(keys));
    return true;
}

} // namespace platform
