#pragma once

#include "platform/text/Format.h"

#include <string>
#include <string_view>

namespace Zephrun {

// Builds short texts in memory that it keeps:
//
//     const std::string time = OpString::i() + minutes + ":" + seconds;
//
// Lengths and places count UTF-16 units.
class OpString {
public:
    // This thread's shared builder, emptied: make a text of one use before the next begins.
    static OpString& i();
    static OpString Create(std::size_t capacity);
    static OpString small() { return Create(64); }
    static OpString medium() { return Create(256); }
    static OpString large() { return Create(1024); }

    // In bytes.
    std::size_t Capacity() const { return sb.capacity(); }
    void SetCapacity(std::size_t capacity) { sb.reserve(capacity); }
    std::size_t Length() const;
    // A longer one is filled with NUL characters.
    void SetLength(std::size_t length);

    const std::string& ToString() const { return sb; }
    operator const std::string&() const { return sb; }

    // A text, a character, a bool or a number.
    OpString& operator+(const platform::FormatArgument& value);
    OpString& operator+(const OpString& other) { return *this + other.sb; }

    // An OutOfRangeError when the text ends before.
    OpString& Remove(std::size_t startIndex, std::size_t length);
    OpString& Replace(std::string_view oldValue, std::string_view newValue);
    // Gives up its memory too.
    OpString& Clear();
    OpString& ToLower();
    OpString& ToUpper();
    // A text of nothing but blanks stays as it is.
    OpString& TrimStart();
    OpString& TrimEnd();
    OpString& Trim() { return TrimEnd().TrimStart(); }

private:
    std::string sb;
};

} // namespace Zephrun
