/*
 * Follows each finger from touch to release. Begin finds the topmost graphic and stores the
 * receivers of press, click and drag in a Press. Move and Drag update it, and End sends the
 * closing events. Receivers are chosen once, at the start, so later events go to the same objects
 * wherever the finger is. Handlers are looked up by name in the components' reflected operations
 * and run guarded.
 */
#include "platform/interface/PointerDispatcher.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/InputField.h"
#include "platform/interface/PointerSystem.h"
#include "platform/interface/Pressable.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScreenMemory.h"
#include "platform/objects/Guarded.h"

namespace platform {
namespace {

// Returns the topmost graphic at this position, or null if it takes no input now.
Object* FindTouched(const glm::vec2& position) {
    // Each hit replaces the one before, so the graphic visited last wins.
    Object* topmost = nullptr;
    Canvas::VisitAll([&](const Graphic& graphic, const InheritedState& inherited) {
        if (!graphic.takesTouches || !inherited.Clip.Contains(position)) return;
        const auto* rectangle = graphic.Get<Rectangle>();
        if (!rectangle) return;
        const glm::vec2 point = inherited.Canvas->FromPixels(position, graphic.Owner());
        if (graphic.TouchArea(*rectangle).Contains(point)) topmost = &graphic.Owner();
    });
    // A topmost graphic that takes no input still blocks those beneath it: the result is null, not
    // the next graphic down.
    return topmost && CanvasModifier::TakesInput(*topmost) ? topmost : nullptr;
}

// An operation counts as a handler only if its component is enabled and its single parameter is a
// PointerEvent.
const Member* FindHandler(const Component& component, std::string_view name) {
    const Member* operation = component.IsEnabled() ? component.Class().FindOperation(name, 1) : nullptr;
    const bool fits = operation && operation->Operation->Parameters[0].Tag == &typeTag<PointerEvent>;
    return fits ? operation : nullptr;
}

// Returns the object or its nearest ancestor that handles this event, or null.
Object* FindReceiver(Object* object, std::string_view name) {
    const auto handles = [&](const auto& component) { return FindHandler(*component, name) != nullptr; };
    while (object && std::ranges::none_of(object->Components(), handles)) object = object->Parent();
    return object;
}

// A touch on the field itself or its descendants keeps the editing going. A touch on nothing ends
// it.
void EndEditingOutside(const Object* touched) {
    InputField* const field = InputField::Focused();
    if (!field || (touched && touched->IsInSubtreeOf(field->Owner()))) return;
    RunGuarded(*field, "EndEdit", [&] { field->EndEdit(); });
}

Object* FindClicked(const glm::vec2& position) {
    return FindReceiver(FindTouched(position), "OnPointerClick");
}

bool IsOver(const glm::vec2& position, const Object& clicked) { return FindClicked(position) == &clicked; }

// Returns true if the last handler returned true.
bool SendEvent(const Ref<Object>& object, std::string_view name, const PointerEvent& event) {
    // The object may have gone or been deactivated since the finger went down.
    if (!object || !object->IsActiveInHierarchy()) return false;
    const Argument argument = Argument::Of(event);
    Value result;
    // The object and the number of components are checked again in each round, because a handler
    // can destroy the object or change its components.
    for (std::size_t i = 0; object && i < object->Components().size(); ++i) {
        Component& component = *object->Components()[i];
        const Member* operation = FindHandler(component, name);
        if (!operation) continue;
        RunGuarded(component, name,
                   [&] { operation->Operation->Call(&component, operation->Pointer, &argument, &result); });
    }
    return result == Value::Of(true);
}

} // namespace

bool PointerDispatcher::TakesTapAt(const glm::vec2& position) {
    // Only buttons and toggles commit the player to something. A tap that skips an animation always counts.
    const Object* const clicked = FindClicked(position);
    return !clicked || !clicked->Get<Pressable>() || ScreenMemory::Get().HasBeenSeen(*clicked, position);
}

void PointerDispatcher::Dispatch(std::span<const Touch> touches) {
    for (const Touch& touch : touches) {
        // A new touch then goes on through the steps below with a movement of 0, so one that ends
        // at once still gets its closing events.
        if (touch.State == Touch::Phase::Began) Begin(touch);
        const auto press =
            std::ranges::find(m_presses, touch.FingerId, [](const Press& one) { return one.Event.Finger; });
        // The finger began where nothing took it, so the rest of its touch is ignored too.
        if (press == m_presses.end()) continue;
        press->Event.Movement = touch.Position - press->Event.Position;
        press->Event.Position = touch.Position;
        if (touch.State == Touch::Phase::Moved) Move(*press);
        if (touch.State != Touch::Phase::Ended && touch.State != Touch::Phase::Cancelled) continue;
        // Taken out of the list first, so that the list no longer holds this press while its last
        // handlers run.
        Press ended = std::move(*press);
        m_presses.erase(press);
        End(ended, touch.State == Touch::Phase::Cancelled);
    }
}

void PointerDispatcher::Begin(const Touch& touch) {
    if (!PointerSystem::Current()) return;
    Object* touched = FindTouched(touch.Position);
    // Comes before the return below, so that a touch on an empty place also ends editing.
    EndEditingOutside(touched);
    if (!touched) return;
    Press& press = m_presses.emplace_back(Press{{touch.FingerId, touch.Position, {}, touch.Position},
                                                FindReceiver(touched, "OnPointerDown"),
                                                FindReceiver(touched, "OnPointerClick"),
                                                FindReceiver(touched, "OnDrag")});
    // `Dragged` stays set, so the touch can still become a drag even if it presses and clicks
    // nothing.
    if (SendEvent(press.Dragged, "OnDragPossible", press.Event) || !TakesTapAt(touch.Position))
        press.Held = press.Clicked = nullptr;
    SendEvent(press.Held, "OnPointerDown", press.Event);
}

void PointerDispatcher::TurnWheel(const WheelTurn& turn) {
    if (!PointerSystem::Current()) return;
    Object* receiver = FindReceiver(FindTouched(turn.Position), "OnWheel");
    if (receiver) SendEvent(receiver, "OnWheel", {.Position = turn.Position, .Movement = turn.Notches});
}

void PointerDispatcher::Move(Press& press) {
    // Runs first because a drag that begins here clears `Clicked`, and then no enter or exit event
    // follows.
    if (press.Dragged) Drag(press);
    if (!press.Clicked || press.IsOver == IsOver(press.Event.Position, *press.Clicked)) return;
    press.IsOver = !press.IsOver;
    SendEvent(press.Clicked, press.IsOver ? "OnPointerEnter" : "OnPointerExit", press.Event);
}

void PointerDispatcher::Drag(Press& press) {
    if (!press.IsDragging) {
        const PointerSystem* system = PointerSystem::Current();
        const float distance = glm::distance(press.Event.Position, press.Event.Start);
        // With a threshold of 10 pixels, 9 are still a press and 10 begin the drag. The distance
        // is measured from the start, so slow movement adds up.
        if (!system || distance < static_cast<float>(system->dragThreshold)) return;
        press.IsDragging = true;
        // An object that is both held and dragged gets its OnPointerUp in End instead, when the
        // finger lifts.
        if (press.Held != press.Dragged) {
            SendEvent(press.Held, "OnPointerUp", press.Event);
            press.Held = nullptr;
        }
        press.Clicked = nullptr;
        SendEvent(press.Dragged, "OnBeginDrag", press.Event);
    }
    // The move that begins a drag also sends the first OnDrag, with the movement of that step
    // only, not the whole way from the start.
    SendEvent(press.Dragged, "OnDrag", press.Event);
}

// The order is up, end of drag, click. A cancelled touch still gets the first two, so that no
// element stays pressed or dragged, but it never clicks.
void PointerDispatcher::End(Press& press, bool isCancelled) {
    SendEvent(press.Held, "OnPointerUp", press.Event);
    if (press.IsDragging) SendEvent(press.Dragged, "OnEndDrag", press.Event);
    if (isCancelled || !press.Clicked) return;
    // Tested at the final position, because `press.IsOver` is updated only by moves and the finger
    // can lift elsewhere without one.
    if (!IsOver(press.Event.Position, *press.Clicked)) return;
    // Done before the click, whose handler may destroy the object.
    ScreenMemory::Get().SetTapped(*press.Clicked);
    SendEvent(press.Clicked, "OnPointerClick", press.Event);
}

} // namespace platform
