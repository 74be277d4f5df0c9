#include "publisher/dialogs/ZNSpriteDropCountController.h"

#include "platform/device/Preferences.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(ZNSpriteDropCountController, Component, IsCanWheel, OnClickShowProbabilityPage, WheelCountText,
         WheelCountTextObj)

void ZNSpriteDropCountController::OnCreate() {
    Component::OnCreate();
    CurCount = Preferences::GetInt(CurCountTag);
    Refresh();
}

void ZNSpriteDropCountController::OnEnable() {
    Component::OnEnable();
    const auto today = static_cast<int32_t>(static_cast<unsigned>(Time::LocalNow().Day().day()));
    if (Preferences::GetInt(CurCountTimeTag) == today) return;
    CurCount = 0;
    Preferences::SetInt(CurCountTag, CurCount);
    Preferences::SetInt(CurCountTimeTag, today);
    Refresh();
}

void ZNSpriteDropCountController::SetCurCount() {
    Preferences::SetInt(CurCountTag, ++CurCount);
    Refresh();
}

void ZNSpriteDropCountController::Refresh() {
    if (WheelCountText) {
        WheelCountText->text = Format("{0}/{1}", MaxCount - CurCount, MaxCount);
        if (Object* parent = WheelCountText->Owner().Parent()) parent->SetActive(IsCanWheel());
    }
    if (WheelCountTextObj) WheelCountTextObj->SetActive(!IsCanWheel());
}

void ZNSpriteDropCountController::OnClickShowProbabilityPage() {
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::zn_sprite_probability);
}

} // namespace Zephrun
