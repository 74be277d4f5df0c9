/*
 * Keeps a table of proxies by class and field name, which stands in for the static fields of Java
 * classes.
 */
#include "platform/java/JavaObject.h"

namespace platform {
namespace {

std::map<std::pair<std::string, std::string>, JavaObject> s_fields;

} // namespace

JavaClass JavaClass::Load(std::string_view name) {
    JavaClass loaded;
    loaded.m_name = name;
    return loaded;
}

JavaObject JavaClass::StaticField(std::string_view name) const {
    // Looked up on each call, so a field registered after Load is still found.
    const auto found = s_fields.find({m_name, std::string(name)});
    return found == s_fields.end() ? JavaObject() : found->second;
}

void JavaClass::Register(std::string_view className, std::string_view field, JavaObject object) {
    // A null proxy stays in the table, but reads the same as a missing entry.
    s_fields.insert_or_assign({std::string(className), std::string(field)}, std::move(object));
}

} // namespace platform
