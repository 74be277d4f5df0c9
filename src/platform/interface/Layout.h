#pragma once

#include "platform/objects/Component.h"

namespace platform {

// Gives elements their places and sizes, once a frame before they are drawn. What is inside comes before what
// it stands in.
class Layout : public Component {
    REFLECTED
public:
    // For those who cannot wait: this one, after all below it.
    void LayOutNow();
    static void LayOutAll();

protected:
    void OnEnable() override;
    void OnDisable() override;

    virtual void LayOut() = 0;

private:
    int Level() const;
};

} // namespace platform
