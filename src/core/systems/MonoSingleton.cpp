#include "core/systems/MonoSingleton.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"

namespace Zephrun {

namespace {

std::string Describe(std::string_view form, const Component* component) {
    if (!component) return Format(form, "null", "null", "null", "null");
    const Object& object = component->Owner();
    return Format(form, object.Name(), object.Name() + " (" + std::string(object.Class().Name()) + ")",
                  object.Parent() ? object.Parent()->Name() : "null", object.InScene()->Name());
}

} // namespace

void RejectDuplicate(const Component* existing, const Component& duplicate) {
    PQOutput::LogError(
        "Duplicate singletons found of type: " + duplicate.Class().FullName() + ",\n" +
        Describe("Existing object: {0}, {1}, existing object parent: {2}, found in scene: {3}", existing) +
        Describe("\n New object : {0}, {1}, new object parent: {2}, found in scene: {3}", &duplicate));
    PQOutput::LogError("Destroying New Object: " + duplicate.Name());
    Object::Destroy(&duplicate.Owner());
}

} // namespace Zephrun
