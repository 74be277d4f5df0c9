#pragma once

#include "core/Platform.h"
#include "platform/interface/Text.h"

namespace Zephrun {

// Shows the "loading" text in a label, followed by dots that cycle from zero to four.
class LoadingDots : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnFrame() override;

private:
    static constexpr float m_timeStep = 0.5f;
    static constexpr int m_numSteps = 4;

    void UpdateText();

    Ref<Text> m_label;
    std::string m_loadingString;
    bool m_loaded = false;
    int m_currStep = 0;
    float m_timeAccum = 0;
};

} // namespace Zephrun
