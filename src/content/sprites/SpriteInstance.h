#pragma once

#include "content/sprites/Sprite.h"

#include <functional>

namespace platform {
class ParticleSystem;
}

namespace Zephrun {

class PlayerStateWriter;
class SpriteBehaviour;

using SpriteInstanceChangedFunc = std::function<void(PlayerStateWriter& writer)>;

// One companion sprite that the player owns. Always create it as a std::shared_ptr: a run and its pages keep
// a consumable sprite after it has left the inventory.
class SpriteInstance : public std::enable_shared_from_this<SpriteInstance> {
public:
    SpriteInstance(const SpriteInstance&) = delete;
    virtual ~SpriteInstance() = default;

    const Sprite& Parent() const { return *m_parent; }
    SpriteDefines::SpriteType Type() const { return m_parent->Type(); }
    SpriteBehaviour* Behaviour() const; // may be null
    // True if the behaviour has exactly this class. A subclass does not match.
    bool HasBehaviour(const ClassInfo& behaviour) const;

    virtual void Reset(PlayerStateWriter& /*writer*/) {}
    // What the profile stores beside the definition.
    virtual int32_t PackData() const { return 0; }
    // The level of a durable sprite or the rank of a consumable one.
    virtual int32_t GetAbstractLevel() const { return 0; }
    // The gold rings that the sprite sells for.
    virtual int32_t RingBreakdownValue() const = 0;
    // The strength of the effect, for the {0} in the ability text.
    virtual std::string EffectString() const = 0;
    virtual std::shared_ptr<Picture> DisplayImage() const = 0;
    // The picture after the next evolution.
    virtual std::shared_ptr<Picture> DisplayImageEvolved() const = 0;
    virtual std::shared_ptr<Picture> ButtonImage() const = 0;

    // --- In a run ---

    void OnSpriteInstanceLoad(Object* inGameInstance, ParticleSystem* inGameActiveEffect);
    void OnSpriteInstanceUnload();
    Object* InGameInstance() const { return m_inGameInstance.Get(); }
    // Shows or hides the sign that the sprite's behaviour is in force.
    void SetEffectActive(bool active);
    bool IsActive() const { return m_behaviourActive; }

    // The inventory sets this. It is called after every change that must reach the profile.
    SpriteInstanceChangedFunc OnChangedFunc;

protected:
    SpriteInstance(Sprite& parent, SpriteBehaviour* behaviour);

private:
    Ref<Sprite> m_parent;
    Ref<SpriteBehaviour> m_parentBehaviour;
    Ref<Object> m_inGameInstance;
    Ref<ParticleSystem> m_inGameActiveEffect;
    bool m_behaviourActive = false;
};

// An owned sprite that its first run uses up. It has no level, only the rank of its catalogue entry.
class ConsumableSpriteInstance : public SpriteInstance {
public:
    ConsumableSpriteInstance(ConsumableSprite& parent, SpriteBehaviour* behaviour)
        : SpriteInstance(parent, behaviour) {}

    const ConsumableSprite& Parent() const {
        return static_cast<const ConsumableSprite&>(SpriteInstance::Parent());
    }

    int32_t GetAbstractLevel() const override { return Parent().Rank(); }
    int32_t RingBreakdownValue() const override;
    std::string EffectString() const override;
    std::shared_ptr<Picture> DisplayImage() const override { return Parent().DisplayImage(); }
    std::shared_ptr<Picture> DisplayImageEvolved() const override { return DisplayImage(); }
    std::shared_ptr<Picture> ButtonImage() const override { return Parent().ButtonImage(); }
};

} // namespace Zephrun
