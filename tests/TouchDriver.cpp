#include "tests/TouchDriver.h"

#include "platform/Errors.h"
#include "platform/input/Typing.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/PointerDispatcher.h"
#include "platform/interface/Pressable.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScreenMemory.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogs.h"

#include <optional>

using namespace platform;

namespace {

// Returns nothing if a clip area hides the centre.
std::optional<glm::vec2> VisibleCenter(const Graphic& graphic, const InheritedState& inherited) {
    const Area area = graphic.Get<Rectangle>()->LocalArea();
    const glm::vec2 center = inherited.Canvas->ToPixels(graphic.Owner()) * glm::vec3(area.Center(), 1);
    return inherited.Clip.Contains(center) ? std::optional(center) : std::nullopt;
}

// A system dialog covers the game. Its buttons are called "yes" and "no".
std::optional<glm::vec2> FindCenter(std::string_view name) {
    if (SystemDialogs::Get().Current()) {
        if (name != "yes" && name != "no") return std::nullopt;
        return SystemDialogs::Button(name == "yes").Center();
    }
    std::optional<glm::vec2> center;
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        if (graphic.Name() != name) return;
        if (const std::optional<glm::vec2> visible = VisibleCenter(graphic, inherited)) center = visible;
    });
    return center;
}

bool TakesTapAt(const glm::vec2& position) {
    const SystemDialogs& dialogs = SystemDialogs::Get();
    return dialogs.Current() ? dialogs.TakesTaps() : PointerDispatcher::TakesTapAt(position);
}

} // namespace

void TouchDriver::Swipe(Direction direction) {
    constexpr glm::vec2 directions[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const glm::vec2 screen = Screen::Size();
    DragFrom(screen / 2.0f, directions[static_cast<int>(direction)] * (screen.x / 4));
}

void TouchDriver::DragFrom(const glm::vec2& pixel, const glm::vec2& offset) {
    PressAt(pixel);
    Move(offset);
    Lift();
}

void TouchDriver::PressAt(const glm::vec2& pixel) {
    m_pressedAt = pixel;
    TouchTarget().Press(0, pixel);
    RunFrame();
}

void TouchDriver::Move(const glm::vec2& offset) {
    TouchTarget().Move(0, m_pressedAt + offset);
    RunFrame();
}

void TouchDriver::Lift() {
    TouchTarget().Lift(0);
    RunFrame();
    RunFrame(); // the ended touch leaves the list
}

void TouchDriver::TypeText(std::string_view text) {
    using enum Keystroke::Action;
    if (!Typing::CaretPosition()) throw Error("No field has the focus to type \"" + std::string(text) + "\"");
    while (!text.empty()) {
        const std::size_t length = std::min(text.find_first_of("\n\b"), text.size());
        if (length > 0) Typing::Press({Insert, std::string(text.substr(0, length))});
        text.remove_prefix(length);
        if (text.empty()) break;
        Typing::Press({text.front() == '\n' ? Submit : DeleteBefore});
        text.remove_prefix(1);
    }
    RunFrame();
}

std::vector<std::string> TouchDriver::VisibleTexts() {
    if (const SystemDialogs::Question* dialog = SystemDialogs::Get().Current())
        return {dialog->Title, dialog->Text, dialog->No, dialog->Yes};
    std::vector<std::string> texts;
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        const auto* text = dynamic_cast<const Text*>(&graphic);
        if (text && !text->text.empty() && (text->color * inherited.Tint).A > 0 &&
            VisibleCenter(graphic, inherited))
            texts.push_back(text->text);
    });
    return texts;
}

std::vector<TouchDriver::VisibleButton> TouchDriver::VisibleButtons() {
    if (SystemDialogs::Get().Current())
        return {{"no", SystemDialogs::Button(false).Center()}, {"yes", SystemDialogs::Button(true).Center()}};
    std::vector<VisibleButton> buttons;
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        if (!graphic.Get<Pressable>()) return;
        if (const std::optional<glm::vec2> center = VisibleCenter(graphic, inherited))
            buttons.push_back({graphic.Name(), *center});
    });
    return buttons;
}

bool TouchDriver::IsVisible(std::string_view name) { return FindCenter(name).has_value(); }

glm::vec2 TouchDriver::CenterOf(std::string_view name) {
    if (const std::optional<glm::vec2> center = FindCenter(name)) return *center;
    std::string buttons;
    for (const VisibleButton& button : VisibleButtons()) buttons += " " + button.Name;
    throw Error("No element called \"" + std::string(name) + "\" is visible. Visible buttons:" + buttons);
}

// A moving element may never take a tap, so the wait is limited. A system dialog always does in the end.
glm::vec2 TouchDriver::AimAt(std::string_view name) {
    glm::vec2 center = CenterOf(name);
    while (IsVisible("readingTime")) RunFrame();
    const double end = Time::Real() + 2 * ScreenMemory::SecondsToSee;
    while (!TakesTapAt(center) && (SystemDialogs::Get().Current() || Time::Real() < end)) {
        RunFrame();
        center = FindCenter(name).value_or(center);
    }
    return center;
}
