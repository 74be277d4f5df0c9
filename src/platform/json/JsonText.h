#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// What all readers and writers of JSON share, however lenient they are otherwise.

// A text as JSON writes it, between quotes.
void AppendQuoted(std::string& text, std::string_view plain);

// Takes a run of "\uXXXX" off the text, since a character may take two of them; what they say goes into the
// other one. The answer is whether there were any; none when one is malformed.
std::optional<bool> TakeUnicodeEscapes(std::string_view& text, std::string& into);

// What a letter behind a backslash stands for; none when it is no escape.
std::optional<char> CharacterOfEscape(char letter);

} // namespace platform
