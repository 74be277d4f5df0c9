#pragma once

#include "core/Platform.h"

#include <functional>

namespace Zephrun {

// Calls the handler for the concrete type of a track object. A handler for a base class is not called for its
// subclasses. Handlers are added once, when the visitor is created.
class Visitor {
public:
    Visitor() = default;
    virtual ~Visitor() = default;
    Visitor(const Visitor&) = delete;

    // The signature is handler(T& element, Visitor& visitor).
    // A second handler for T throws DuplicateKeyError.
    template <class T, class Handler>
    void AddVisitor(Handler handler) {
        Add(IndexOf<T>(),
            [handler](void* element, Visitor& visitor) { handler(*static_cast<T*>(element), visitor); });
    }

    // Does nothing if there is no handler for T.
    template <class T>
    void Visit(T& element) {
        const std::size_t type = IndexOf<T>();
        if (type < m_functionLookup.size() && m_functionLookup[type]) m_functionLookup[type](&element, *this);
    }

private:
    using VisitDelegate = std::function<void(void* element, Visitor& visitor)>;

    // Each type gets an index on first use, shared by all visitors, so that a visit is one array lookup.
    template <class T>
    static std::size_t IndexOf() {
        static const std::size_t index = s_types++;
        return index;
    }
    void Add(std::size_t type, VisitDelegate handler);

    static inline std::size_t s_types = 0;
    std::vector<VisitDelegate> m_functionLookup;
};

} // namespace Zephrun
