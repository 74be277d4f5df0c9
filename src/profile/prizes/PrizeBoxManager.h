#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <map>

namespace platform {
class Picture;
}

namespace Zephrun {

class PlayerStateWriter;
class PrizeBox;
class Reward;

// Opens the prize boxes, which are the PrizeBox components below its object. The store calls it when it
// grants a box. The static methods treat a missing manager as one without boxes.
class PrizeBoxManager : public MonoSingleton<PrizeBoxManager> {
    REFLECTED
public:
    // PrizeBoxManagerLoader calls this once.
    void SetupPrizeBoxes();

    // Ignores the case of the id. Returns the backup of a box that cannot be given, and null without a match.
    static PrizeBox* GetPrizeBoxByName(std::string_view productId);
    static std::string GetPrizeBoxName(std::string_view productId);
    static LanguageStringIdentifier GetPrizeBoxNameIdentifier(std::string_view productId);
    static std::shared_ptr<Picture> GetPrizeBoxSprite(std::string_view productId);

    // Grants the contents of `quantity` boxes. With `showPopup`, each sprite is revealed in a dialog, and the
    // prizes behind it wait until that dialog has closed.
    static void AwardPrizeBox(std::string_view productId, PlayerStateWriter& writer, int32_t quantity,
                              bool showPopup);
    // The dialog that reveals a sprite calls this when it has closed.
    static void AwardNextPrizeInBox();

private:
    void MakePrizeStack(const PrizeBox& box, int32_t prizes);
    void AwardNextPrizeInBox(PlayerStateWriter& writer, bool showPopup);
    Routine AwardNextPrizeAfterDialog();

    std::vector<Ref<Reward>> m_prizeStack; // the next one is last
    bool m_showPopup = false;
    std::map<std::string, Ref<PrizeBox>, std::less<>> m_PrizeBoxes; // by lower-case product id
};

// Sets up the prize boxes when their manager exists.
class PrizeBoxManagerLoader : public MonoSingleton<PrizeBoxManagerLoader> {
    REFLECTED
protected:
    void OnCreate() override;

private:
    static Routine Load();
};

} // namespace Zephrun
