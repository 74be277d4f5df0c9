#pragma once

#include "platform/data/FieldReader.h"
#include "platform/data/SceneReader.h"
#include "platform/objects/EventList.h"

namespace platform {

// Implements SceneReader in two passes: it creates the objects of one file, then resolves references by name.
class TreeReader : private FieldReader {
public:
    // Expands the styles in `file`; see StyleSheet.
    TreeReader(const DataFile& file, Scene& scene);

    Object& ReadObject(pugi::xml_node node, Object* parent);
    void ReadChildren(pugi::xml_node node, Object* object);
    bool ReadFieldElement(pugi::xml_node node, Object& object);
    void Resolve();

    // Registers a reader for an element that is neither an object nor a component, but describes the
    // enclosing object. Such elements are read in the file's order, after all objects of the file exist and
    // before its references and listeners are resolved.
    // Call this during static initialisation.
    using ElementReader = void (*)(TreeReader& reader, pugi::xml_node node, Object& on);
    static bool AddElement(std::string_view element, ElementReader read);

    // Helpers for element readers.
    using FieldReader::ReadText;
    using FieldReader::ReadValue;
    [[noreturn]] void Fail(pugi::xml_node at, const std::string& message) const { m_file.Fail(at, message); }
    struct FoundProperty {
        Entity* Owner;
        Property Member; // writable
    };
    Object& FindObject(pugi::xml_node at, Object& on, std::string_view name) const {
        return FindNamed({.Node = at, .On = &on}, name);
    }
    FoundProperty FindProperty(pugi::xml_node at, Object& on, std::string_view path) const;
    std::vector<EventList::AuthoredCall> FindCalls(pugi::xml_node at, Object& on,
                                                   std::string_view calls) const;

    static std::vector<SceneReader::Kind>& Kinds();
    static std::vector<std::pair<std::string_view, const ClassInfo*>>& KindExtensions();
    static SceneReader::Binder& CurrentBinder();

private:
    // A reference by name, resolved after all objects exist.
    struct Link {
        enum class Kind { Reference, Member, Calls, Binding, Element };
        Kind What;
        pugi::xml_node Node;
        std::string_view Text;
        Object* On;
        const ValueType* Type = nullptr; // for Reference and Member
        void* Address = nullptr;         // for Reference, Member and Calls
        Entity* Target = nullptr;        // for Binding
        std::string_view Member = {};    // for Binding
        ElementReader Read = nullptr;    // for Element
    };

    void ReadReference(pugi::xml_node at, std::string_view text, const ValueType& type,
                       void* address) override;
    bool ReadLink(pugi::xml_node at, std::string_view text, const Member& field, void* object) override;

    const SceneReader::Kind& FindKind(pugi::xml_node node) const;
    void AddComponents(pugi::xml_node node, const SceneReader::Kind& kind, Object& object) const;
    Object& ReadTemplate(pugi::xml_node node, Object* parent);
    void ReadComponent(pugi::xml_node node, const ClassInfo& info, Object& object);
    void ReadAttribute(pugi::xml_node node, std::string_view name, std::string_view text, Object& object);
    // Returns false if the object itself has no such attribute.
    bool ReadOwnAttribute(pugi::xml_node node, std::string_view name, std::string_view text, Object& object);
    // Returns false if the component has no such member.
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
    // Resolves "object.Member" or "object.Component.Member".
    // `hasMember` returns whether a class has a suitable member.
    template <class Predicate>
    Found FindMember(const Link& link, std::string_view path, const Predicate& hasMember) const;
    Found FindReadable(const Link& link, std::string_view path) const;
    // Runs a callback and prefixes any DataError with file and line.
    template <class Call>
    void CallWithLocation(pugi::xml_node at, const Call& call) const;

    static std::vector<std::pair<std::string_view, ElementReader>>& Elements();

    Scene& m_scene;
    int m_depth = 0;        // nesting depth of templates
    Object* m_on = nullptr; // the object whose component is being read
    std::vector<Link> m_links;
};

} // namespace platform
