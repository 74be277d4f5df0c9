#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// What the JSON readers and writers share.

// The number of values that the general readers accept. Two bytes of text can become a hundred bytes in
// memory.
constexpr int MaxJsonValues = 500'000;

// Appends the string, escaped and in quotes.
void AppendQuoted(std::string& text, std::string_view plain);

// Consumes consecutive "\uXXXX" escapes, since a surrogate pair needs two, and appends them to `into` as
// UTF-8. Returns whether there were any, or nothing if one is malformed.
std::optional<bool> TakeUnicodeEscapes(std::string_view& text, std::string& into);

// Returns the character that a backslash and this letter encode, or nothing if the escape is invalid.
std::optional<char> CharacterOfEscape(char letter);

} // namespace platform
