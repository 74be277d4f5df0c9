#pragma once

#include <cstdint>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

// A boxed value that several owners share through a std::shared_ptr.
template <class T>
struct ValueObject {
    T Value{};
};

using BoolObject = ValueObject<bool>;
using FloatObject = ValueObject<float>;
using IntObject = ValueObject<int32_t>;
using Vector3Object = ValueObject<glm::vec3>;
using QuaternionObject = ValueObject<glm::quat>; // starts as all zeros, which is not a valid rotation

} // namespace Zephrun
