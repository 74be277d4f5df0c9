#pragma once

#include "platform/text/Format.h"

#include <memory>
#include <string>
#include <string_view>

namespace Zephrun {

// A string builder for short strings that reuses its buffer:
//
//     const std::string time = OpString::i() + minutes + ":" + seconds;
//
// A copy of a builder shares its buffer. Lengths and indices are in UTF-16 code units.
class OpString {
public:
    // Clears and returns the shared builder. Copy the string before calling i() again.
    // The builder belongs to the first thread that calls this. Any other thread gets a new one from each
    // call.
    static OpString i();
    static OpString Create(std::size_t capacity);
    static OpString small() { return Create(64); }
    static OpString medium() { return Create(256); }
    static OpString large() { return Create(1024); }

    // The capacity is in bytes.
    std::size_t Capacity() const { return sb->capacity(); }
    void SetCapacity(std::size_t capacity) { sb->reserve(capacity); }
    std::size_t Length() const;
    // Truncates the string, or pads it with NUL characters.
    void SetLength(std::size_t length);

    const std::string& ToString() const { return *sb; }
    operator const std::string&() const { return *sb; }

    // Appends a string, character, bool or number.
    OpString& operator+(const platform::FormatArgument& value);
    OpString& operator+(const OpString& other) { return *this + *other.sb; }

    // Throws OutOfRangeError if the range extends past the end of the string.
    OpString& Remove(std::size_t startIndex, std::size_t length);
    OpString& Replace(std::string_view oldValue, std::string_view newValue);
    // Also frees the buffer.
    OpString& Clear();
    OpString& ToLower();
    OpString& ToUpper();
    // A string that is all whitespace is left unchanged.
    OpString& TrimStart();
    OpString& TrimEnd();
    OpString& Trim() { return TrimEnd().TrimStart(); }

private:
    std::shared_ptr<std::string> sb = std::make_shared<std::string>();
};

} // namespace Zephrun
