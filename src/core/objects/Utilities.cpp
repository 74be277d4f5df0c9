#include "core/objects/Utilities.h"

#include "core/time/TimeUtils.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Time.h"

namespace Zephrun {
namespace {

void SetLayer(Object& object, int layer) {
    object.SetLayer(layer);
    for (const auto& child : object.Children()) SetLayer(*child, layer);
}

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

Routine Utilities::WaitForRealSeconds(float time) {
    const double end = Time::Real() + time;
    while (Time::Real() < end) co_await NextFrame();
}

} // namespace Zephrun
