#pragma once

#include "platform/data/FieldReader.h"
#include "platform/data/SceneReader.h"
#include "platform/objects/EventList.h"

namespace platform {

// The work behind SceneReader: makes the objects of one file first and then resolves what names others.
class TreeReader : private FieldReader {
public:
    TreeReader(const DataFile& file, Scene& scene) : FieldReader(file), m_scene(scene) {}

    Object& ReadObject(pugi::xml_node node, Object* parent);
    void ReadChildren(pugi::xml_node node, Object* object);
    void Resolve();

    // For elements that are neither objects nor components: they say something of the object around them, and
    // are read when all of the file's objects are there. Called as the program's static objects are made.
    using ElementReader = void (*)(TreeReader& reader, pugi::xml_node node, Object& on);
    static bool AddElement(std::string_view element, ElementReader read);

    // What such a reader needs.
    using FieldReader::ReadText;
    using FieldReader::ReadValue;
    [[noreturn]] void Fail(pugi::xml_node at, const std::string& message) const { m_file.Fail(at, message); }
    struct FoundProperty {
        Entity* Owner;
        Property Member; // can be written
    };
    FoundProperty FindProperty(pugi::xml_node at, Object& on, std::string_view path) const;
    std::vector<EventList::AuthoredCall> FindCalls(pugi::xml_node at, Object& on,
                                                   std::string_view calls) const;

    static std::vector<SceneReader::Kind>& Kinds();
    static SceneReader::Binder& CurrentBinder();

private:
    // Something that names others, to be resolved when everything is there.
    struct Link {
        enum class Kind { Reference, Member, Calls, Binding, Element };
        Kind What;
        pugi::xml_node Node;
        std::string_view Text;
        Object* On;
        const ValueType* Type = nullptr; // of a reference and of a member
        void* Address = nullptr;         // of everything but a binding
        Entity* Target = nullptr;        // of a binding
        std::string_view Member = {};    // of a binding
        ElementReader Read = nullptr;    // of an element
    };

    void ReadReference(pugi::xml_node at, std::string_view text, const ValueType& type,
                       void* address) override;
    bool ReadLink(pugi::xml_node at, std::string_view text, const Member& field, void* object) override;

    const SceneReader::Kind& FindKind(pugi::xml_node node) const;
    void AddComponents(pugi::xml_node node, const SceneReader::Kind& kind, Object& object) const;
    Object& ReadTemplate(pugi::xml_node node, Object* parent);
    void ReadComponent(pugi::xml_node node, const ClassInfo& info, Object& object);
    void ReadAttribute(pugi::xml_node node, std::string_view name, std::string_view text, Object& object);
    // False when the object itself has no such attribute.
    bool ReadOwnAttribute(pugi::xml_node node, std::string_view name, std::string_view text, Object& object);
    // False when the component has no such member.
    bool SetMember(pugi::xml_node node, std::string_view name, std::string_view text, Component& component);

    void ResolveReference(const Link& link) const;
    void ResolveMember(const Link& link) const;
    void ResolveBinding(const Link& link) const;
    EventList::AuthoredCall FindCall(const Link& link, std::string_view call) const;

    Object& FindNamed(const Link& link, std::string_view name) const;
    struct Found {
        Entity* Owner;
        std::string_view Member;
    };
    // "object.Member" or "object.Component.Member"; `lists` tells whether a class will do.
    template <class Lists>
    Found FindMember(const Link& link, std::string_view path, const Lists& lists) const;
    Found FindReadable(const Link& link, std::string_view path) const;
    // Errors of the program's own code get their place.
    template <class Call>
    void CallProgram(pugi::xml_node at, const Call& call) const;

    static std::vector<std::pair<std::string_view, ElementReader>>& Elements();

    Scene& m_scene;
    int m_depth = 0;        // of templates within templates
    Object* m_on = nullptr; // whose component is being read
    std::vector<Link> m_links;
};

} // namespace platform
