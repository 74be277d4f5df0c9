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

EventList& EventList::operator=(EventList&& other) noexcept {
    m_authored = std::exchange(other.m_authored, {});
    m_listeners = std::exchange(other.m_listeners, {});
    ++m_edition;
    ++other.m_edition;
    return *this;
}

void EventList::RaiseArguments(std::span<const Argument> arguments) {
    const Level level(m_raises);
    const int edition = m_edition;
    const std::size_t listeners = m_listeners.size();
    // A call may destroy the object that this list stands in; its memory stays until the end of the frame.
    for (std::size_t i = 0; m_edition == edition && i < m_authored.size(); ++i) {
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
    for (std::size_t i = 0; m_edition == edition && i < listeners; ++i) {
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

void EventList::RemoveAll() { *this = EventList(); }

bool EventList::IsEmpty() const {
    return m_authored.empty() && std::ranges::all_of(m_listeners, &Listener::IsGone);
}

void EventList::Author(AuthoredCall call) {
    const auto wanted = call.Operation->Operation->Parameters;
    const auto tag = &Signature::Parameter::Tag;
    if (m_form && !call.Constants && !wanted.empty() &&
        !std::ranges::equal(wanted, m_form->Parameters, {}, tag, tag)) {
        throw DataError(std::string(call.Operation->Name)
                            .append(" needs a constant: this event hands over no ")
                            .append(wanted[0].Tag->Name));
    }
    m_authored.push_back(std::move(call));
}

void EventList::FollowCopies(const CopyMap& copies) {
    for (AuthoredCall& call : m_authored) call.Target = copies.CopyOf(call.Target.Get());
}

} // namespace platform
