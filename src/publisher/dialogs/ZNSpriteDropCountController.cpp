/*
 * Keeps a daily count of sprite drops in the preferences and shows how many are left. OnCreate
 * loads the stored count, OnEnable clears it when the date has changed, and SetCurCount raises and
 * stores it. Whichever of them sets the count then calls Refresh, which updates the label and both
 * objects.
 */
#include "publisher/dialogs/ZNSpriteDropCountController.h"

#include "core/time/PQTime.h"
#include "platform/device/Preferences.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(ZNSpriteDropCountController, Component, OnClickShowProbabilityPage, WheelCountText,
         WheelCountTextObj)

void ZNSpriteDropCountController::OnCreate() {
    Component::OnCreate();
    CurCount = Preferences::GetInt(CurCountTag);
    Refresh();
}

void ZNSpriteDropCountController::OnEnable() {
    Component::OnEnable();
    // The local date becomes one number, so a plain comparison tells whether the stored count
    // belongs to today.
    const int32_t today = ParseNumber<int32_t>(PQTime::LocalNow().ToText("yyyyMMdd")).value_or(0);
    if (Preferences::GetInt(CurCountTimeTag) == today) return;
    CurCount = 0;
    Preferences::SetInt(CurCountTag, CurCount);
    Preferences::SetInt(CurCountTimeTag, today);
    Refresh();
}

void ZNSpriteDropCountController::SetCurCount() {
    // The limit is not tested here, so a caller has to ask IsCanWheel first.
    Preferences::SetInt(CurCountTag, ++CurCount);
    Refresh();
}

void ZNSpriteDropCountController::Refresh() {
    if (WheelCountText) {
        // After 12 drops this reads "38/50". At 50 drops the label's parent is hidden and
        // WheelCountTextObj takes its place.
        WheelCountText->text = Format("{0}/{1}", MaxCount - CurCount, MaxCount);
        if (Object* parent = WheelCountText->Owner().Parent()) parent->SetActive(IsCanWheel());
    }
    if (WheelCountTextObj) WheelCountTextObj->SetActive(!IsCanWheel());
}

void ZNSpriteDropCountController::OnClickShowProbabilityPage() {
    const std::string address = SettingsFile::Get("store.dropOdds");
    if (!address.empty()) return MarovoSDKUtil::Instance().GoToWebDialog(address, 0);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::zn_sprite_probability);
}

} // namespace Zephrun
