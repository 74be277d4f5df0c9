#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "ui/pages/OverlayPage.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class Mission;
class PlayerState;

// Shows one aspect of a mission in the text, image or localised string on its object. An image without a
// picture is hidden.
class MissionText : public Component {
    REFLECTED
public:
    enum class MissionTextType : int32_t {
        kPrizeValue = 0,
        kDescription = 1,
        kRingIcon = 2, // this and the next two only hide the image if the prize is something else
        kKorrinRingIcon = 3,
        kSpriteIcon = 4,
        kXpValue = 5, // always empty
        kImage = 6,
        kPrizeLabel = 7, // this and the next one describe a prize box
        kPrizeImage = 8
    };

    void Setup();
    void SetVisibility(bool visibility);

    bool ChainA() const { return m_IsChainA; }
    void SetChainA(bool chainA);
    bool ShowsNextMission() const { return m_NextMission; }

    bool m_Refresh = false; // requests a set-up in the next frame

protected:
    void OnEnable() override { Setup(); }
    void OnFrame() override;

private:
    void SetText(std::string text);
    // Null stands for the picture of the layout file.
    void SetPicture(const std::shared_ptr<Picture>& picture);

    MissionTextType m_Type = MissionTextType::kDescription;
    bool m_IsChainA = true;
    bool m_NextMission = false;
    Ref<Object> m_boxTag; // shown for several prize boxes, with their number in its text
    std::shared_ptr<Picture> m_ownPicture;
    bool m_isOwnPictureKnown = false;
};

// The picture of a mission's prize, for pages that bind it.
class MissionRewardIcon : public Component {
    REFLECTED
public:
    void Setup();

    const std::shared_ptr<Picture>& PrizeImage() const {
        return m_prizeImage ? m_prizeImage : m_defaultPrizeImage;
    }
    bool ChainA() const { return m_IsChainA; }
    void SetChainA(bool chainA);

protected:
    void OnEnable() override { Setup(); }

private:
    bool m_IsChainA = true;
    bool m_NextMission = false;
    std::shared_ptr<Picture> m_defaultPrizeImage;
    std::shared_ptr<Picture> m_prizeImage;
    Ref<Object> m_boxTag;
};

// A compact box with a mission's progress.
class SimpleMissionBox : public Component {
    REFLECTED
public:
    // A full refresh also updates the description.
    void Refresh(bool fullRefresh);

protected:
    void OnCreate() override;
    void OnEnable() override { Refresh(true); }
    void OnFrame() override;

private:
    // A download may replace the missions while a menu shows them.
    void Event_PlayerStateLoadComplete(const PlayerState&) { Refresh(true); }

    bool m_IsChainA = true;
    bool m_refreshInUpdate = false;
    Ref<platform::Image> m_progressBar;
    Ref<platform::Text> m_progressPercent;
    Ref<platform::Text> m_description;
    Ref<Mission> m_mission;
    int32_t m_progress = -1; // the percentage that is shown
};

// An overlay that announces a completed mission. Its layout chooses the look by the mission's chain.
class MissionComplete : public OverlayPage {
    REFLECTED
public:
    void Refresh();

    bool ChainA = true;
};

} // namespace Zephrun
