#pragma once

#include <cstdint>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

// One value that several owners share, in a std::shared_ptr.
template <class T>
struct ValueObject {
    T Value{};
};

using BoolObject = ValueObject<bool>;
using FloatObject = ValueObject<float>;
using IntObject = ValueObject<int32_t>;
using Vector3Object = ValueObject<glm::vec3>;
using QuaternionObject = ValueObject<glm::quat>; // begins as zeros, which is no rotation yet

} // namespace Zephrun
