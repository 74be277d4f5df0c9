/*
 * Runs an event's calls on arguments that carry their types, checking them against each signature
 * that has parameters. A raise notes the version of the list at its start and stops once
 * RemoveAll() or an assignment has changed it. Removed listeners are only flagged; the outermost
 * raise erases them when it ends.
 */
#include "platform/objects/EventList.h"

#include "platform/Errors.h"
#include "platform/log/Console.h"

namespace platform {
namespace {

// Tracks the raise depth, even if a listener throws.
struct RaiseScope {
    explicit RaiseScope(int& depth) : Depth(++depth) {}
    ~RaiseScope() { --Depth; }
    int& Depth;
};

} // namespace

// Both versions change, because a raise may be in progress on either list and its indices no
// longer fit.
EventList& EventList::operator=(EventList&& other) noexcept {
    m_authored = std::exchange(other.m_authored, {});
    m_listeners = std::exchange(other.m_listeners, {});
    ++m_version;
    ++other.m_version;
    return *this;
}

void EventList::RaiseArguments(std::span<const Argument> arguments) {
    const RaiseScope scope(m_raiseDepth);
    const int version = m_version;
    // Listeners added during the raise land at or beyond this count and wait for the next raise.
    const std::size_t listeners = m_listeners.size();
    // A call may destroy the object that owns this list. That is safe: its memory is kept until the end of
    // the frame.
    for (std::size_t i = 0; m_version == version && i < m_authored.size(); ++i) {
        // Copied, because the call may clear the list and free the element.
        const AuthoredCall call = m_authored[i];
        Entity* target = call.Target.Get();
        if (!target) continue;
        const Signature& signature = *call.Operation->Operation;
        std::array<Argument, 10> constants;
        for (std::size_t n = 0; call.Constants && n < call.Constants->size(); ++n)
            constants[n] = (*call.Constants)[n].AsArgument();
        // Constants win over the event's arguments; an operation without parameters gets neither
        // and so fits any event.
        const bool takesEvent = !call.Constants && !signature.Parameters.empty();
        if (takesEvent && !signature.Accepts(arguments)) {
            throw TypeMismatchError(std::string(call.Operation->Name) +
                                    " does not accept the arguments of its event");
        }
        signature.Call(target, call.Operation->Pointer, takesEvent ? arguments.data() : constants.data(),
                       nullptr);
    }
    for (std::size_t i = 0; m_version == version && i < listeners; ++i) {
        // Copied, because a listener that adds another may reallocate the vector while its own
        // entry is in use.
        const Listener listener = m_listeners[i];
        if (listener.IsRemoved()) continue;
        if (!listener.CallSignature->Parameters.empty() && !listener.CallSignature->Accepts(arguments)) {
            throw TypeMismatchError("a listener does not accept the arguments of its event");
        }
        listener.CallSignature->Call(listener.Object, &listener.Operation, arguments.data(), nullptr);
    }
    // An outer raise still holds an index into the vector. If it is at entry 2 and entry 0 were
    // erased here, it would skip a listener.
    if (m_raiseDepth > 1) return;
    std::erase_if(m_listeners, [](const Listener& listener) { return listener.IsRemoved(); });
}

void EventList::RemoveAll() { *this = EventList(); }

bool EventList::IsEmpty() const {
    return m_authored.empty() && std::ranges::all_of(m_listeners, &Listener::IsRemoved);
}

void EventList::AddAuthoredCall(AuthoredCall call) {
    const auto wanted = call.Operation->Operation->Parameters;
    const auto tag = &Signature::Parameter::Tag;
    // Parameter types are compared in order and number, so an operation that wants fewer arguments
    // than the event passes is rejected too, unless it wants none.
    if (m_signature && !call.Constants && !wanted.empty() &&
        !std::ranges::equal(wanted, m_signature->Parameters, {}, tag, tag)) {
        throw DataError(std::string(call.Operation->Name)
                            .append(" needs a constant: this event does not pass a ")
                            .append(wanted[0].Tag->Name));
    }
    m_authored.push_back(std::move(call));
}

void EventList::RemapReferences(const CopyMap& copies) {
    for (AuthoredCall& call : m_authored) call.Target = copies.CopyOf(call.Target.Get());
}

} // namespace platform
