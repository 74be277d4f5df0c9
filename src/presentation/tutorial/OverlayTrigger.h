#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"
#include "presentation/tutorial/FTUEActionTelemetryEvent.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Opens or closes a tutorial overlay when the runner passes, and sets all four input locks of the tutorial.
// It can also complete the tutorials of characters and bosses.
class OverlayTrigger : public Component, public Visitable {
    REFLECTED
public:
    enum class TriggerBehaviour : int32_t { OpenPage = 0, ClosePage = 1 };

    static OverlayTrigger* Spawn(const OverlayTrigger& source, vxPrefabPool& pools, Object& parent);
    // Ignored while the runner takes no input.
    void Trigger();
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    void CopySettings(const OverlayTrigger& source);
    void SwitchPage() const;
    void CompleteTutorials() const;

    OverlayPageIdentifier m_page{};
    TriggerBehaviour m_behaviour = TriggerBehaviour::OpenPage;
    bool m_LeftDisabled = false;
    bool m_RightDisabled = false;
    bool m_JumpDisabled = false;
    bool m_RollDisabled = false;
    bool m_SetToMiddleLane = false;
    bool m_CompleteBossTutorial = false;
    std::vector<CharacterDefines::Type> m_completeTutorialForCharacters;
    Ref<FTUEActionTelemetryEvent> m_ftueEvent;
};

} // namespace Zephrun
