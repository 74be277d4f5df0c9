/*
 * Shows a timed subtitle when a voice clip with a known name starts. ShowMessage looks the clip up
 * in a fixed table, finds or creates the box under the HUD and hands it the text. The box then
 * counts the time itself, fades in and out, and deactivates its object at the end. It is kept and
 * reused for the next subtitle.
 */
#include "publisher/dialogs/ZNAudioMessage.h"

#include "platform/data/Resources.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE(ZNMessageControl, Component, ParentTransform, TextDesc)

namespace {

struct Subtitle {
    std::string_view Clip;
    std::string_view Text;
};

// The names are compared exactly, including upper and lower case: "pella_vo_Intro" is found,
// "pella_vo_intro" is not.
constexpr Subtitle AudioDict[] = {
    {"pella_vo_go", "开始吧！"},
    {"pella_vo_SmashTime", "重击时间！"},
    {"pella_vo_Intro", "有力一击！"},
    {"pella_vo_short_intro", "准备好！"},
    {"pella_vo_Swing", "挥出一击！"},
    {"dash_umbrik", "你摆脱不了我的！"},
    {"Brakka_grapplex_drop_vo", "哈，好吧！"},
    {"Brakka_intro_short_vo", "放马过来！"},
    {"brakka_vo_intro", "我们开始吧！"},
    {"umbrik_ability", "暗影扫击！"},
    {"umbrik_short_intro", "你摆脱不了我的！"},
    {"umbrik_vo_dash", "你不是我的对手！"},
    {"velko_vo_dash", "全速冲刺！"},
    {"velko_vo_intro", "放马过来！"},
    {"Wyndie_vo_Intro", "准备好！"},
    {"Fenlo_vo_Intro", "我们走！"},
    {"Fenlo_vo_short_intro", "我就是你要找的人！"},
    {"Crocan_vo_dashstart", "哈！没有什么能阻止我！"},
    {"Crocan_vo_grapplex", "哈！我们起飞了！"},
    {"Crocan_vo_grapplex_drop", "噢耶！"},
    {"Crocan_vo_Intro", "沃贝克，你逃不掉的！"},
    {"Crocan_vo_Intro_short", "我们能行的！"},
};

struct SubtitleBox {
    Ref<Zephrun::ZNMessageControl> ZNMessageControl;
};

ZNMessageControl* FindOrCreateBox() {
    Ref<ZNMessageControl>& box = Engine::State<SubtitleBox>().ZNMessageControl;
    // The reference stays empty if the HUD or the template was not found, so the next subtitle
    // tries again.
    if (box) return box.Get();
    Object* const hud = Scenes::FindObject("ingame HUD/SafeZone/Upper HUD");
    const Object* const resource = hud ? Resources::LoadObject("templates/hud/subtitle") : nullptr;
    // Inactive objects are searched too, so the box is found even if the copy starts hidden.
    if (resource) box = resource->Copy(hud).GetInSubtree<ZNMessageControl>(Object::Include::Inactive);
    return box.Get();
}

} // namespace

void ZNAudioMessage::ShowMessage(std::string_view audioName, float playTime) {
    const Subtitle* const subtitle = std::ranges::find(AudioDict, audioName, &Subtitle::Clip);
    if (subtitle == std::end(AudioDict)) return;
    if (ZNMessageControl* const box = FindOrCreateBox()) box->Show(subtitle->Text, playTime);
}

void ZNMessageControl::Show(std::string_view text, float playTime) {
    constexpr float timeToFinishReading = 0.5f;
    SetTextDesc(text);
    CurShowTime = 0;
    // A clip of 2 s keeps its box for 2.5 s.
    CanShowTime = playTime + timeToFinishReading;
    Owner().SetActive(true);
}

void ZNMessageControl::SetTextDesc(std::string_view text) {
    constexpr glm::vec2 margin{48, 8};
    TextDesc->text = text;
    // The size is measured from the new text, so the text must be set first. A text of 200 by 40
    // gives a box of 248 by 48.
    ParentTransform->SetSize(glm::vec2(TextDesc->Width(), TextDesc->Height()) + margin);
}

void ZNMessageControl::OnFrame() {
    constexpr float fadeTime = 0.15f;
    CurShowTime += Time::Delta();
    // The smallest value wins: the fade in, the fade out or full opacity. With 2.5 s to show, the
    // alpha is 0.5 at 0.075 s, 1 in the middle and 0.5 again at 2.425 s.
    Get<CanvasGroup>()->alpha =
        std::min({CurShowTime / fadeTime, (CanShowTime - CurShowTime) / fadeTime, 1.0f});
    if (CurShowTime >= CanShowTime) Owner().SetActive(false);
}

} // namespace Zephrun
