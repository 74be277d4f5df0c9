#pragma once

#include "platform/objects/Object.h"

#include <filesystem>
#include <string_view>
#include <vector>

namespace platform {

class Scene;

// Creates objects from XML files. An element named after a class is a component, and its attributes are the
// fields. Other elements are objects of a registered kind: "object", "image", "button"...
//
//     <object name="door" position="0 0 4">
//       <Door m_speed="2" m_bell="bell" onOpened="lamp.Light.SetColor(#FFD54A)"/>
//       <use template="lamps/red" name="lamp" shade.color="#EF476F"/>
//     </object>
//
// A name refers to the nearest object of that name: this object, a descendant, or else an ancestor or one of
// its descendants. "this" is the object itself, and a file's root can also be named by its element name.
// `object.Member` refers to the first component that has the member; `object.Component.Member` selects a
// component. Anything that cannot be resolved throws DataError with file and line.
class SceneReader {
public:
    static bool Exists(std::string_view scene);
    // Does not activate the scene.
    static void Read(std::string_view scene, Scene& into);
    static Object& ReadObject(const std::filesystem::path& file, Scene& into);

    // An element name and the components that objects of this kind get. An attribute that the object itself
    // does not have is set on the first component with a member of that name, and a child element can give
    // such a component's list or record. The attribute "kind" selects a variant. The attribute "class" names
    // a subclass that replaces one of the components.
    struct Kind {
        std::string_view Element;
        std::vector<const ClassInfo*> Components;
        std::string_view Variant = {};
        // Called after the object's descendants are read, before any hook runs. A DataError that it throws is
        // prefixed with file and line.
        void (*Finish)(Object& object) = nullptr;
    };
    // Call this during static initialisation, next to the class. The result exists only to initialise a
    // static variable.
    static bool AddKind(Kind kind);
    // Gives every object of this element one more component. Call it like AddKind().
    static bool ExtendKind(std::string_view element, const ClassInfo& component);

    // A data binding such as text="{page.Title}". The program's binder decides how the target follows the
    // source. Without a dot, as in text="{ACTION_YES}", Source is null and the binder interprets the name. A
    // DataError that the binder throws is prefixed with file and line.
    struct Binding {
        Object& On;
        Entity& Target;
        std::string_view TargetMember;
        Entity* Source;
        std::string_view SourceMember;
    };
    using Binder = void (*)(const Binding& binding);
    static void SetBinder(Binder binder);
};

} // namespace platform
