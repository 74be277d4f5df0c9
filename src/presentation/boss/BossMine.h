#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Marks where one of the boss's mines comes down. The boss's weapon knows every marker on the track.
class BossMine : public Component, public Visitable {
    REFLECTED
public:
    enum class MineType {
        Permanent = 0,   // the runner must avoid it
        Interactable = 1 // the runner can also send it back to the boss
    };

    MineType Type() const { return m_type; }
    // Lets the mine that was fired at this marker fizzle out.
    void FizzleOut();
    static BossMine* Spawn(const BossMine& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

protected:
    void OnDisable() override;

private:
    MineType m_type = MineType::Permanent;
};

} // namespace Zephrun
