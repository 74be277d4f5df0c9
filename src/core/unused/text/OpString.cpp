#include "core/unused/text/OpString.h"

#include "core/text/StringExtensions.h"
#include "platform/Errors.h"
#include "platform/text/Unicode.h"

#include <thread>

namespace Zephrun {

OpString OpString::i() {
    static const std::thread::id singletonThread = std::this_thread::get_id();
    static const OpString instance = large();
    if (std::this_thread::get_id() != singletonThread) return small();
    instance.sb->clear();
    return instance;
}

OpString OpString::Create(std::size_t capacity) {
    OpString builder;
    builder.SetCapacity(capacity);
    return builder;
}

std::size_t OpString::Length() const { return platform::CountUtf16Units(*sb); }

void OpString::SetLength(std::size_t length) {
    const std::size_t old = Length();
    if (length >= old)
        sb->append(length - old, '\0');
    else
        Remove(length, old - length);
}

OpString& OpString::operator+(const platform::FormatArgument& value) {
    if (const auto* text = std::get_if<std::string_view>(&value.Get()))
        sb->append(*text); // safe even if the text points into sb
    else
        platform::AppendFormat(*sb, "{0}", {&value, 1});
    return *this;
}

OpString& OpString::Remove(std::size_t startIndex, std::size_t length) {
    std::u16string units = platform::ToUtf16(*sb);
    if (startIndex > units.size() || length > units.size() - startIndex)
        throw platform::OutOfRangeError(
            platform::Format("The range is outside the string, which has {0} characters", units.size()));
    sb->clear();
    return *this + platform::FromUtf16(units.erase(startIndex, length));
}

OpString& OpString::Replace(std::string_view oldValue, std::string_view newValue) {
    if (oldValue.empty()) throw platform::InvalidArgumentError("The string to replace must not be empty");
    for (std::size_t at = sb->find(oldValue); at != sb->npos; at = sb->find(oldValue, at + newValue.size()))
        sb->replace(at, oldValue.size(), newValue);
    return *this;
}

OpString& OpString::Clear() {
    std::string().swap(*sb);
    return *this;
}

OpString& OpString::ToLower() {
    sb->replace(0, sb->size(), platform::ToLower(*sb));
    return *this;
}

OpString& OpString::ToUpper() {
    sb->replace(0, sb->size(), platform::ToUpper(*sb));
    return *this;
}

OpString& OpString::TrimStart() {
    const std::string_view text = StringExtensions::Trim(*sb);
    if (!text.empty()) sb->erase(0, text.data() - sb->data());
    return *this;
}

OpString& OpString::TrimEnd() {
    const std::string_view text = StringExtensions::Trim(*sb);
    if (!text.empty()) sb->erase(text.data() - sb->data() + text.size());
    return *this;
}

} // namespace Zephrun
