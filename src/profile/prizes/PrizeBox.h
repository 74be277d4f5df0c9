#pragma once

#include "core/Platform.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class Reward;

// One possible content of a prize box. The Rewards on the same object are given together.
class PrizeBoxContents : public Component {
    REFLECTED
public:
    float Probability() const { return m_Probability; }
    // In component order.
    std::vector<Reward*> Rewards() const;

private:
    float m_Probability = 1; // the weight in the draw
};

// A prize box. The objects below it that have a PrizeBoxContents are its possible contents:
//
//     <object name="GoldBox">
//       <PrizeBox m_productId="GoldBox" m_stringID="LABEL_GOLD_PRIZE" m_BoxSprite="prizes/gold_box"/>
//       <object><PrizeBoxContents m_Probability="3"/><Reward m_productId="GoldRing"
//       m_integer="500"/></object> <object><PrizeBoxContents/><Reward m_productId="KorrinRing"
//       m_integer="5"/></object>
//     </object>
class PrizeBox : public Component {
    REFLECTED
public:
    const std::string& ProductId() const { return m_productId; }
    LanguageStringIdentifier StringID() const { return m_stringID; }
    const std::shared_ptr<Picture>& BoxSprite() const { return m_BoxSprite; }
    // Takes the place of this box while that is not rewardable.
    PrizeBox* BackupBox() const { return m_backupBox.Get(); }

    // Gathers the contents. Call it once the scene exists.
    void SetupBox();
    std::span<const Ref<PrizeBoxContents>> Contents() const { return m_boxRewards; }

    // Returns false if the box has a backup and could give a character that the player already owns.
    bool IsRewardable() const;
    // Returns the first reward of one content, or null.
    Reward* GetRewardByIndex(int32_t index) const;
    // Draws one content. Without `includeSprites`, it draws again as long as the content has a sprite.
    // Returns an empty list if nothing can be drawn.
    std::vector<Reward*> GetRandomPrizeSet(bool includeSprites) const;

private:
    const PrizeBoxContents& DrawContents() const;

    std::string m_productId;
    LanguageStringIdentifier m_stringID{};
    std::shared_ptr<Picture> m_BoxSprite;
    Ref<PrizeBox> m_backupBox;
    std::vector<Ref<PrizeBoxContents>> m_boxRewards;
    float m_WeightingTotal = 0;
};

} // namespace Zephrun
