#pragma once

#include <limits>
#include <memory>
#include <string_view>
#include <vector>

namespace platform {

// A value over time through authored keys. Copies share the keys, so a copy costs nothing.
//
// In data a key is its time and value, with its slope or the slopes before and after it where the curve is
// to be round: "0 0, 1 1" is a straight line, "0 0 0, 0.5 1 0, 1 0 0" a soft hill, "0 0, 1 0, 1 5" a step.
class Curve {
public:
    // A slope that is not given leads straight to the next key.
    static constexpr float LinearSlope = std::numeric_limits<float>::quiet_NaN();
    struct Key {
        float Time = 0;
        float Value = 0;
        float SlopeBefore = LinearSlope;
        float SlopeAfter = LinearSlope;

        bool operator==(const Key&) const = default;
    };

    static constexpr std::string_view ExpectedFormat = "a curve such as \"0 0, 1 1\", its times rising";

    Curve() = default;
    // In the order of their times.
    explicit Curve(std::vector<Key> keys);
    static Curve Line(float fromTime, float fromValue, float toTime, float toValue) {
        return Curve({{fromTime, fromValue}, {toTime, toValue}});
    }

    // Beyond either end the value at that end; 0 without keys.
    float At(float time) const;
    // The time of the last key.
    float EndTime() const { return m_keys ? m_keys->back().Time : 0; }
    bool IsEmpty() const { return !m_keys; }

    friend bool operator==(const Curve& a, const Curve& b);

private:
    std::shared_ptr<const std::vector<Key>> m_keys; // none, or at least one
};

bool FromText(std::string_view text, Curve& curve);

} // namespace platform
