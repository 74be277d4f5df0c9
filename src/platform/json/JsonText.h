#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// String escaping shared by all JSON readers and writers.

// Appends the string, escaped and in quotes.
void AppendQuoted(std::string& text, std::string_view plain);

// Consumes consecutive "\uXXXX" escapes, since a surrogate pair needs two, and appends them to `into` as
// UTF-8. Returns whether there were any, or nothing if one is malformed.
std::optional<bool> TakeUnicodeEscapes(std::string_view& text, std::string& into);

// Returns the character that a backslash and this letter encode, or nothing if the escape is invalid.
std::optional<char> CharacterOfEscape(char letter);

} // namespace platform
