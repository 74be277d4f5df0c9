#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "store/Vendor.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

class Event;
class Mission;
class Team;

// Offers a runner who has died a revive, and shows what the player loses by giving up. The run stands still
// until the player has chosen.
class ReviveDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

    // Fills the page and shows the buttons that can work now.
    void ReviveDialogButtonSetup();
    // Revives the runner, for an advert or for rings. A revive of the membership is free.
    void Revive(bool advert);
    // Ends the run.
    void DontRevive();
    void ShowVipDialog();

    // --- The price ---
    std::string ReviveCostProduct() const { return std::string(Vendor::ProductNames::ReviveProductName); }
    int32_t ReviveCostIndex() const;
    std::string CurrentKRR() const;
    std::string CurrentRings() const;

    bool IsVipReviveAvailable() const;
    bool NoInternetConnection() const;
    bool IsWaitingForAd() const { return m_waitForAdvert.IsRunning(); }
    bool ShowPrizeImage() const { return m_showPrizeImage; }

    // --- What is at stake: a live event or a mission ---
    std::string Heading;
    std::string Title;
    std::string Goal;
    std::string Score; // only of a ranking event
    std::string ProgressPercentString;
    float ProgressFactor = 0; // 0 to 1
    std::shared_ptr<Picture> PrizeImage;
    std::string PrizeName;
    bool HasPrizeImage() const { return PrizeImage != nullptr; }

    // Returns the current mission that is more likely to keep the player going, or null.
    Mission* ChooseMission(Mission* chainA, Mission* chainB) const;

private:
    void SetShown(std::string_view reference, bool isShown) const;
    void ShowRunner() const;
    void ShowFreeRevive(const Team& team);
    Routine WaitForAdvert(bool isOffline);

    void FillStakes();
    void FillEvent(Event& event);
    void FillRankingEvent(Event& event);
    void FillMission(Mission& mission);
    void ShowPrize(const std::string& productId, std::string_view container, int32_t quantity);
    std::string MotivationFor(float percentage) const;
    int PriorityOf(Mission& mission) const;

    static bool CompletePurchase(bool success, Vendor::VendorContext* context);

    float m_missionPriorityThresholdHigh = 85; // percent
    float m_missionPriorityThresholdLow = 50;
    // In the order of the characters.
    std::vector<Ref<Object>> m_characterPortraits;
    std::vector<Ref<Object>> m_characterBackgrounds;
    bool m_showPrizeImage = true;
    bool m_offersVipRevive = false;
    bool m_reviveRequested = false; // or giving up; the buttons then do nothing
    RoutineHandle m_waitForAdvert;
};

} // namespace Zephrun
