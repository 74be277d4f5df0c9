#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace platform {

// An argument or result of a Java call. std::monostate means no result.
using JavaValue = std::variant<std::monostate, std::string, bool, int32_t, int64_t, double>;

// A proxy for a Java object on the device.
// A null proxy ignores calls and returns an empty string, false or 0.
class JavaObject {
public:
    using Handler = std::function<JavaValue(std::string_view method, std::span<const JavaValue> values)>;

    JavaObject() = default;
    explicit JavaObject(Handler handler) : m_handler(std::move(handler)) {}

    explicit operator bool() const { return m_handler != nullptr; }

    // Result is void or one of the types of JavaValue.
    template <class Result = void, class... Values>
    Result Call(std::string_view method, const Values&... values) const {
        const std::array<JavaValue, sizeof...(Values)> list{ToJava(values)...};
        JavaValue result = m_handler ? m_handler(method, list) : JavaValue();
        if constexpr (!std::is_void_v<Result>) {
            Result* const value = std::get_if<Result>(&result);
            return value ? std::move(*value) : Result();
        }
    }

private:
    template <class Value>
    static JavaValue ToJava(const Value& value) {
        if constexpr (std::is_convertible_v<Value, std::string_view>) {
            return std::string(std::string_view(value));
        } else {
            return value;
        }
    }

    Handler m_handler;
};

// A proxy for a Java class on the device, which gives access to its static fields.
class JavaClass {
public:
    // Never fails. If the class is not registered, its fields are null proxies.
    static JavaClass Load(std::string_view name);
    JavaObject StaticField(std::string_view name) const;

    // There is no JVM on the desktop, so stand-ins register their objects here. Passing a null proxy
    // unregisters the field.
    static void Register(std::string_view className, std::string_view field, JavaObject object);

private:
    std::string m_name;
};

} // namespace platform
