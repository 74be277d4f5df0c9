#include "platform/maths/Curve.h"

#include "platform/reflection/ValueType.h"

#include <algorithm>
#include <array>
#include <optional>

namespace platform {
namespace {

struct AuthoredKey {
    Curve::Key Key;
    bool HasSlopes;
};

std::optional<AuthoredKey> ParseKey(std::string_view text) {
    std::array<float, 4> n{};
    if (ParseFloats(text, {n.data(), 2})) return AuthoredKey{{n[0], n[1]}, false};
    if (ParseFloats(text, {n.data(), 3})) return AuthoredKey{{n[0], n[1], n[2], n[2]}, true};
    if (ParseFloats(text, {n.data(), 4})) return AuthoredKey{{n[0], n[1], n[2], n[3]}, true};
    return std::nullopt;
}

float SlopeBetween(const Curve::Key& a, const Curve::Key& b) {
    return a.Time == b.Time ? 0 : (b.Value - a.Value) / (b.Time - a.Time);
}

} // namespace

Curve::Curve(std::vector<Key> keys) {
    if (!keys.empty()) m_keys = std::make_shared<const std::vector<Key>>(std::move(keys));
}

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue) {
    Key from{fromTime, fromValue};
    Key to{toTime, toValue};
    from.SlopeAfter = to.SlopeBefore = SlopeBetween(from, to);
    return Curve({from, to});
}

float Curve::At(float time) const {
    if (!m_keys) return 0;
    const std::vector<Key>& keys = *m_keys;
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::Time);
    if (next == keys.begin()) return next->Value;
    if (next == keys.end()) return keys.back().Value;
    const Key& a = *(next - 1);
    const Key& b = *next;
    // A cubic with the two values and slopes at its ends.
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
    std::vector<bool> hasSlopes;
    while (true) {
        const std::size_t end = std::min(text.find(','), text.size());
        const std::optional<AuthoredKey> parsed = ParseKey(text.substr(0, end));
        if (!parsed || (!keys.empty() && parsed->Key.Time < keys.back().Time)) return false;
        keys.push_back(parsed->Key);
        hasSlopes.push_back(parsed->HasSlopes);
        if (end == text.size()) break;
        text.remove_prefix(end + 1);
    }
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (hasSlopes[i]) continue;
        if (i > 0) keys[i].SlopeBefore = SlopeBetween(keys[i - 1], keys[i]);
        if (i + 1 < keys.size()) keys[i].SlopeAfter = SlopeBetween(keys[i], keys[i + 1]);
    }
    curve = Curve(std::move(keys));
    return true;
}

} // namespace platform
