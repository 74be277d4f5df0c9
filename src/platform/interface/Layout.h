#pragma once

#include "platform/objects/Component.h"

namespace platform {

// The base class of components that position or resize elements. Layouts run once per frame before drawing,
// descendants before their ancestors.
class Layout : public Component {
    REFLECTED
public:
    // Runs the layouts of this object and its descendants now, instead of at the end of the frame.
    void LayOutNow();
    static void LayOutAll();

protected:
    void OnEnable() override;
    void OnDisable() override;

    virtual void LayOut() = 0;

private:
    int Depth() const;
};

} // namespace platform
