#pragma once

#include <limits>
#include <memory>
#include <string_view>
#include <vector>

namespace platform {

// A keyframed value over time. Copies share the keys, so copying is cheap.
//
// In data, a key is a time and a value, optionally followed by one slope or by the slopes before and after
// it. "0 0, 1 1" is a straight line, "0 0 0, 0.5 1 0, 1 0 0" a smooth hill, and "0 0, 1 0, 1 5" a step.
class Curve {
public:
    // The default slope: it points straight at the neighbouring key.
    static constexpr float LinearSlope = std::numeric_limits<float>::quiet_NaN();
    struct Key {
        float Time = 0;
        float Value = 0;
        float SlopeBefore = LinearSlope;
        float SlopeAfter = LinearSlope;

        bool operator==(const Key&) const = default;
    };

    static constexpr std::string_view ExpectedFormat = "a curve such as \"0 0, 1 1\", with ascending times";

    Curve() = default;
    // The keys must be sorted by time.
    explicit Curve(std::vector<Key> keys);
    static Curve Line(float fromTime, float fromValue, float toTime, float toValue) {
        return Curve({{fromTime, fromValue}, {toTime, toValue}});
    }

    // Clamps to the first or last key. Returns 0 if there are no keys.
    float At(float time) const;
    // The time of the last key.
    float EndTime() const { return m_keys ? m_keys->back().Time : 0; }
    bool IsEmpty() const { return !m_keys; }

    friend bool operator==(const Curve& a, const Curve& b);

private:
    std::shared_ptr<const std::vector<Key>> m_keys; // null or non-empty
};

bool FromText(std::string_view text, Curve& curve);

} // namespace platform
