#pragma once

#include "platform/objects/Object.h"

#include <filesystem>
#include <string_view>
#include <vector>

namespace platform {

class Scene;

// Makes objects from files. An element named after a class is a component and its attributes are the fields;
// other elements are objects of a registered kind: "object", "image", "button"...
//
//     <object name="door" position="0 0 4">
//       <Door m_speed="2" m_bell="bell" onOpened="lamp.Light.SetColour(#FFD54A)"/>
//       <use template="lamps/red" name="lamp" shade.colour="#EF476F"/>
//     </object>
//
// A name means the nearest object of that name: this one, one below it, one below its parents; "this" is the
// object itself, and a file's root goes by its element's name too. `object.Member` is the first component
// that lists the member, `object.Component.Member` names one. What does not resolve raises DataError with
// file and line.
class SceneReader {
public:
    static bool Exists(std::string_view scene);
    // Nothing of the scene is active yet when this returns.
    static void Read(std::string_view scene, Scene& into);
    static Object& ReadObject(const std::filesystem::path& file, Scene& into);

    // An element name and the components that such an object has. Attributes that are no field of the object
    // go to the first of them that has a member of that name. A variant is chosen by the attribute "kind";
    // the attribute "class" names an heir of one of the components, which then takes its place.
    struct Kind {
        std::string_view Element;
        std::vector<const ClassInfo*> Components;
        std::string_view Variant = {};
        // When all below it is there, before any hook runs. A DataError gets the place in the file.
        void (*Finish)(Object& object) = nullptr;
    };
    // Called as the program's static objects are made, beside the class; the result only lets it stand there.
    static bool AddKind(Kind kind);

    // What text="{page.Title}" makes: the program decides how a member follows another. Without a dot, as in
    // text="{ACTION_YES}", there is no source, and the name means something to the program alone. A DataError
    // gets the place in the file.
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
