/*
 * Stores each handler at its type's index; growing the table leaves empty functions at indices
 * without a handler.
 */
#include "core/objects/Visitor.h"

#include "platform/Errors.h"

namespace Zephrun {

void Visitor::Add(std::size_t type, VisitDelegate handler) {
    if (type >= m_functionLookup.size()) m_functionLookup.resize(type + 1);
    if (m_functionLookup[type]) throw DuplicateKeyError("The visitor already has a handler for this type");
    m_functionLookup[type] = std::move(handler);
}

} // namespace Zephrun
