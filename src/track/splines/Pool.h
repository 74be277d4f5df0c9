#pragma once

#include "core/Platform.h"
#include "platform/maths/Curve.h"

namespace Zephrun {

class Spline;

// Moves objects along splines, and sends each the message "SplinePoolTraversalFinished" when it has arrived.
// The first call creates the component.
class Pool : public Component {
    REFLECTED
public:
    // The curve maps the elapsed seconds to a fraction of the spline's length. Its last key ends the
    // traversal.
    static void Add(Object& poolObject, Spline& spline, const platform::Curve& curve);
    // Stops the object's traversal without a message.
    static void Remove(const Object& poolObject);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    // One traversal.
    struct Pair {
        Ref<Object> m_object; // null in a free pair
        Ref<Spline> m_spline;
        platform::Curve m_curve;
        float m_time = 0;
        float m_endTime = 0;
    };
    struct Statics {
        Ref<Pool> s_poolObject;
        std::vector<Pair> s_splinePool;
    };

    static std::vector<Pair>& Pairs();
    static void InitialisePool();
    static Pair& FindFreePair();
    static void UpdatePair(Pair& pair);
};

} // namespace Zephrun
