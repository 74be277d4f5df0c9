#pragma once

#include "core/collections/CollectionUtils.h"
#include "core/objects/ObjectUtils.h"
#include "core/objects/TransformUtils.h"
#include "platform/text/DateTime.h"

#include <string_view>
#include <vector>

namespace Zephrun {

// What many subsystems ask of objects, lists and clocks.
class Utilities : public ObjectUtils, public TransformUtils {
public:
    // Unlike those of ObjectUtils, these pass over inactive objects below the source.
    template <class T>
    static T* GetComponentInSelfOrChildren(const Object& source) {
        T* own = source.Get<T>();
        return own ? own : source.GetBelow<T>();
    }
    template <class T>
    static T* FindComponentInTree(const Object& source) {
        T* found = GetComponentInSelfOrChildren<T>(source);
        return found ? found : GetComponentInParent<T>(source);
    }

    template <class T>
    static void Shuffle(std::vector<T>& list) {
        CollectionUtils::Shuffle(list);
    }
    static bool GetIsLandscape();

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
