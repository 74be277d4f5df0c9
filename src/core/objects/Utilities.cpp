#include "core/objects/Utilities.h"

#include "core/routines/CoroutineUtils.h"
#include "core/time/TimeUtils.h"
#include "core/values/Wrapping.h"
#include "platform/data/Resources.h"
#include "platform/objects/Layers.h"

namespace Zephrun {
namespace {

void SetLayer(Object& object, int layer) {
    object.SetLayer(layer);
    for (const auto& child : object.Children()) SetLayer(*child, layer);
}

bool IsSmall(char letter) { return letter >= 'a' && letter <= 'z'; }
bool IsCapital(char letter) { return letter >= 'A' && letter <= 'Z'; }

} // namespace

void Utilities::SetLayerRecursively(Object& object, std::string_view layerName) {
    if (const std::optional<int> layer = Layers::Find(layerName)) SetLayer(object, *layer);
}

std::string Utilities::GetGameObjectPath(const Object& object, std::string_view separator) {
    if (!object.Parent()) return object.Name();
    return GetGameObjectPath(*object.Parent(), separator).append(separator).append(object.Name());
}

DateTime Utilities::FromUnixTime(int64_t unixTime) { return TimeUtils::FromUnixTime(unixTime); }
int64_t Utilities::ToUnixTime(DateTime date) { return TimeUtils::ToUnixTime(date); }

Routine Utilities::WaitForRealSeconds(float time) { return CoroutineUtils::WaitForRealSeconds(time); }

Routine Utilities::UnloadUnusedAssetsNextFrame() {
    co_await NextStep();
    Resources::ForgetUnused();
}

int32_t Utilities::CalculateFreeAmount(int32_t price, int32_t reward, int32_t conversion) {
    return WrappingSubtract(reward, WrappingMultiply(price, conversion));
}

std::string Utilities::FormatVariableName(std::string_view name) {
    const std::size_t mark = name.find('_');
    const bool isMarked = mark == 0 || (mark == 1 && std::string_view("cms").find(name[0]) != name.npos);
    std::string words;
    if (isMarked && mark + 1 < name.size() && IsSmall(name[mark + 1])) {
        name.remove_prefix(mark + 1);
        words.push_back(static_cast<char>(name[0] - 'a' + 'A'));
        name.remove_prefix(1);
    }
    for (const char letter : name) {
        if (!words.empty() && IsSmall(words.back()) && IsCapital(letter)) words.push_back(' ');
        words.push_back(letter);
    }
    return words;
}

} // namespace Zephrun
