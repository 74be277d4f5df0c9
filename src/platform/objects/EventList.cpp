#include "platform/objects/EventList.h"

#include "platform/Errors.h"
#include "platform/log/Console.h"

namespace platform {
namespace {

// Counts the raises under way, also when an error ends one.
struct Level {
    explicit Level(int& raises) : Raises(++raises) {}
    ~Level() { --Raises; }
    int& Raises;
};

} // namespace

void EventList::RaiseArguments(std::span<const Argument> arguments) {
    const Level level(m_raises);
    // A call may destroy the object that this list stands in; its memory stays until the end of the frame.
    for (std::size_t i = 0; i < m_authored.size(); ++i) {
        const AuthoredCall call = m_authored[i];
        Entity* target = call.Target.Get();
        if (!target) continue;
        const Signature& form = *call.Operation->Operation;
        std::array<Argument, 10> constants;
        for (std::size_t n = 0; call.Constants && n < call.Constants->size(); ++n)
            constants[n] = (*call.Constants)[n].AsArgument();
        const bool takesEvent = !call.Constants && !form.Parameters.empty();
        if (takesEvent && !form.Takes(arguments)) {
            throw TypeMismatchError(std::string(call.Operation->Name) +
                                    " does not take the values of its event");
        }
        form.Call(target, call.Operation->Pointer, takesEvent ? arguments.data() : constants.data(), nullptr);
    }
    for (std::size_t i = 0; i < m_listeners.size(); ++i) {
        const Listener listener = m_listeners[i];
        if (listener.IsGone()) continue;
        if (!listener.Form->Parameters.empty() && !listener.Form->Takes(arguments)) {
            throw TypeMismatchError("a listener does not take the values of its event");
        }
        listener.Form->Call(listener.Object, &listener.Operation, arguments.data(), nullptr);
    }
    if (m_raises > 1) return;
    std::erase_if(m_listeners, [](const Listener& listener) { return listener.IsGone(); });
}

void EventList::RemoveAll() {
    m_authored.clear();
    for (Listener& listener : m_listeners) listener.Forget();
}

void EventList::FollowCopies(const CopyMap& copies) {
    for (AuthoredCall& call : m_authored) call.Target = copies.CopyOf(call.Target.Get());
}

} // namespace platform
