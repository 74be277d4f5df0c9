#pragma once

#include "core/Platform.h"
#include "platform/objects/Object.h"
#include "platform/objects/Random.h"
#include "platform/text/DateTime.h"

#include <string_view>
#include <vector>

namespace Zephrun {

// What many subsystems ask of objects, lists and clocks.
class Utilities {
public:
    // With all below the object. A name that no layer has changes nothing.
    static void SetLayerRecursively(Object& object, std::string_view layerName);
    // From the root down.
    static std::string GetGameObjectPath(const Object& object, std::string_view separator = "/");

    // The first T of each direct child that has one, in the order of the children.
    template <class T>
    static std::vector<T*> GetComponentsInChildrenNonRecursive(const Object& source, bool includeInactive) {
        std::vector<T*> found;
        for (const auto& child : source.Children()) {
            if (!includeInactive && !child->IsActive()) continue;
            if (T* component = child->template Get<T>()) found.push_back(component);
        }
        return found;
    }

    template <class T>
    static void Shuffle(std::vector<T>& list) {
        for (int32_t n = static_cast<int32_t>(list.size()); n > 1; --n) {
            std::swap(list[Random::Range(0, n)], list[n - 1]);
        }
    }

    // Milliseconds since 1970, UTC.
    static DateTime FromUnixTime(int64_t unixTime);
    static int64_t ToUnixTime(DateTime date);

    // Also ends while the game stands still. No time, no wait.
    static Routine WaitForRealSeconds(float time);
    // Lets loaded data go that nobody uses, after the next physics step.
    static Routine UnloadUnusedAssetsNextFrame();

    // What is left of a reward once a price has been paid in its own currency.
    static int32_t CalculateFreeAmount(int32_t price, int32_t reward, int32_t conversion);
    // A field's name for people: "m_delayBeforeDestroy" is "Delay Before Destroy".
    static std::string FormatVariableName(std::string_view name);
};

} // namespace Zephrun
