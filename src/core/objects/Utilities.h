#pragma once

#include "core/collections/CollectionUtils.h"
#include "core/objects/ObjectUtils.h"
#include "core/objects/TransformUtils.h"
#include "platform/text/DateTime.h"

#include <string_view>
#include <vector>

namespace Zephrun {

// General helpers for objects, lists and time that many subsystems use.
class Utilities : public ObjectUtils, public TransformUtils {
public:
    // Unlike the ObjectUtils versions, these skip inactive descendants.
    template <class T>
    static T* GetComponentInSelfOrChildren(const Object& source) {
        T* own = source.Get<T>();
        return own ? own : source.GetInSubtree<T>();
    }
    template <class T>
    static T* FindComponentInTree(const Object& source) {
        T* found = GetComponentInSelfOrChildren<T>(source);
        return found ? found : GetComponentInParent<T>(source);
    }

    // Sets the fields that both classes list with the same name and type. The objects are components or
    // assets.
    template <class T>
    static void ShallowCopy_Slow(const auto& source, T& destination) {
        CopyCommonFields(source.Class(), &source, T::s_class, &destination);
    }

    template <class T>
    static void Shuffle(std::vector<T>& list) {
        CollectionUtils::Shuffle(list);
    }
    static bool GetIsLandscape();

    // Unix time is in milliseconds since 1970, UTC.
    static DateTime FromUnixTime(int64_t unixTime);
    static int64_t ToUnixTime(DateTime date);

    // Keeps counting while game time is paused. Does not wait if `time` is 0 or less.
    static Routine WaitForRealSeconds(float time);
    // Unloads unused resources after the next physics step.
    static Routine UnloadUnusedAssetsNextFrame();

    // Returns the reward minus the price, after converting the price to the reward's currency.
    static int32_t CalculateFreeAmount(int32_t price, int32_t reward, int32_t conversion);
    // Formats a field name for display: "m_delayBeforeDestroy" becomes "Delay Before Destroy".
    static std::string FormatVariableName(std::string_view name);

private:
    static void CopyCommonFields(const ClassInfo& sourceClass, const void* source,
                                 const ClassInfo& destinationClass, void* destination);
};

} // namespace Zephrun
