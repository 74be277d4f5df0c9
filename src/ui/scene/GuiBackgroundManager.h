#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Switches the background of the menus between default and dark, and hides it during a run.
class GuiBackgroundManager : public MonoSingleton<GuiBackgroundManager> {
    REFLECTED
public:
    void SetUIBackgroundToDefault();
    void SetUIBackgroundToDark();

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void SetActive(bool isDefault, bool isDark);

    Ref<Object> m_defaultBackground;
    Ref<Object> m_darkbackground;
};

} // namespace Zephrun
