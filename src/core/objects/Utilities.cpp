/*
 * Combines small conversions with a field-by-field copy that is driven by class descriptions. The
 * time and waiting functions only pass their arguments on to other helpers.
 */
#include "core/objects/Utilities.h"

#include "core/routines/CoroutineUtils.h"
#include "core/time/TimeUtils.h"
#include "core/values/Wrapping.h"
#include "platform/data/Resources.h"
#include "platform/window/Screen.h"

namespace Zephrun {
namespace {

bool IsLowerCase(char letter) { return letter >= 'a' && letter <= 'z'; }
bool IsUpperCase(char letter) { return letter >= 'A' && letter <= 'Z'; }

} // namespace

void Utilities::CopyCommonFields(const ClassInfo& sourceClass, const void* source,
                                 const ClassInfo& destinationClass, void* destination) {
    // Base fields are copied first, so if a derived class lists a field of the same name, the
    // derived value is the one that remains.
    if (sourceClass.Base()) CopyCommonFields(*sourceClass.Base(), source, destinationClass, destination);
    for (const Member& member : sourceClass.Members()) {
        if (!member.Field || member.IsStatic || !member.Field->Assign) continue;
        const Member* const field = destinationClass.FindField(member.Name);
        if (field && field->Field == member.Field && !field->IsStatic)
            field->Field->Assign(field->FieldOf(destination), member.FieldOf(const_cast<void*>(source)));
    }
}

bool Utilities::GetIsLandscape() { return Screen::Aspect() > 1; }

DateTime Utilities::FromUnixTime(int64_t unixTime) { return TimeUtils::FromUnixTime(unixTime); }
int64_t Utilities::ToUnixTime(DateTime date) { return TimeUtils::ToUnixTime(date); }

Routine Utilities::WaitForRealSeconds(float time) { return CoroutineUtils::WaitForRealSeconds(time); }

Routine Utilities::UnloadUnusedAssetsNextFrame() {
    co_await NextStep();
    Resources::ReleaseUnused();
}

int32_t Utilities::CalculateFreeAmount(int32_t price, int32_t reward, int32_t conversion) {
    // A price of 3, a reward of 100 and a conversion of 20 give 40, and a price of 6 gives -20.
    // Results beyond 32 bits wrap around.
    return WrappingSubtract(reward, WrappingMultiply(price, conversion));
}

std::string Utilities::FormatVariableName(std::string_view name) {
    std::string words;
    for (const char letter : name) {
        // Only a lowercase letter followed by an uppercase one is split, so "HTTPPort" stays one
        // word.
        if (!words.empty() && IsLowerCase(words.back()) && IsUpperCase(letter)) words.push_back(' ');
        words.push_back(letter);
    }
    for (const std::string_view mark : {"c_", "m_", "s_", "_"}) {
        // For "m_" alone the index equals the length, where std::string yields a null character,
        // so the test fails and the name is kept.
        if (words.starts_with(mark) && IsLowerCase(words[mark.size()]))
            return ToUpper(words.substr(mark.size(), 1)) + words.substr(mark.size() + 1);
    }
    return words;
}

} // namespace Zephrun
