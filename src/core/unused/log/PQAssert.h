#pragma once

#include "core/geometry/LightweightTransform.h"
#include "core/log/PQOutput.h"

#include <cmath>

namespace Zephrun {

// Assertions that log a failure and let the game continue.
class PQAssert {
public:
    static void TrueAndLogError(bool test, std::string_view message) { PQOutput::LogError(!test, message); }
    static void FailAndLogError(std::string_view message) { PQOutput::LogError(message); }

    // --- Development builds only. These write to the console and do not call the error handlers. ---

    // `context` is the object that the message is about.
    static void True(bool test, std::string_view message, const Object* context = nullptr);
    static void Warn(bool test, std::string_view message);
    static void Error(bool test, std::string_view message) { True(test, message); }
    static void Fail(std::string_view message, const Object* context = nullptr) {
        True(false, message, context);
    }

    // Catch infinity and NaN early: they spread through a whole scene before they become visible.
    static void NotInvalidFloat(float value, std::string_view message, const Object* context = nullptr) {
        True(std::isfinite(value), message, context);
    }
    static void NotInvalid(const glm::vec3& point, std::string_view message,
                           const Object* context = nullptr) {
        NotInvalidFloat(point.x + point.y + point.z, message, context);
    }
    static void NotInvalid(const glm::quat& rotation, std::string_view message,
                           const Object* context = nullptr) {
        NotInvalidFloat(rotation.x + rotation.y + rotation.z + rotation.w, message, context);
    }
    static void NotInvalid(const LightweightTransform& pose, std::string_view message,
                           const Object* context = nullptr) {
        NotInvalid(pose.m_location, message, context);
        NotInvalid(pose.m_orientation, message, context);
    }
    static void NotInvalid(const Object& object, std::string_view message) {
        NotInvalid(LightweightTransform(object), message, &object);
    }
};

} // namespace Zephrun
