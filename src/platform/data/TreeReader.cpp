/*
 * Builds scene objects from a parsed XML tree in two passes. The first walks the elements, makes
 * objects and components and writes plain values at once, but queues whatever refers to something
 * by name in m_links. Resolve then works through that queue when the objects of the file exist, so
 * a name may point forward in the file. A <use> element runs a nested reader over the template's
 * file, and that reader resolves its own queue before the attributes of <use> are applied. The
 * queue holds views into the parsed text and raw addresses, so both must stay valid until Resolve
 * has run.
 */
#include "platform/data/TreeReader.h"

#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/data/StyleSheet.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Scene.h"

#include <algorithm>

namespace platform {
namespace {

// "{page.Title}" and "{ACTION_YES}" are bindings; "{0}" is a string with a placeholder.
bool IsBinding(std::string_view text) {
    // The minimum of three characters guarantees that `inside` has a first character to look at.
    if (text.size() < 3 || text.front() != '{' || text.back() != '}') return false;
    const std::string_view inside = text.substr(1, text.size() - 2);
    // Refusing inner braces keeps text with several placeholders out: "{a} and {b}" starts and
    // ends like a binding, but its inside is "a} and {b".
    return !(inside[0] >= '0' && inside[0] <= '9') && inside.find_first_of("{}") == std::string_view::npos;
}

// Maps the attributes of an object to its reflected members.
constexpr std::pair<std::string_view, std::string_view> ownMembers[] = {{"active", "Active"},
                                                                        {"position", "LocalPosition"},
                                                                        {"rotation", "LocalRotation"},
                                                                        {"scale", "LocalScale"}};

} // namespace

TreeReader::TreeReader(const DataFile& file, Scene& scene) : FieldReader(file), m_scene(scene) {
    // This has to come before the first element is read, because ReadAttribute would take a
    // remaining `style` for the name of a component's member.
    StyleSheet::Expand(file);
}

std::vector<SceneReader::Kind>& TreeReader::Kinds() {
    // A local static is built on first use, so other files can add kinds during static
    // initialisation, whatever order they are initialised in.
    static std::vector<SceneReader::Kind> kinds{{"object", {}}};
    return kinds;
}

std::vector<std::pair<std::string_view, const ClassInfo*>>& TreeReader::KindExtensions() {
    static std::vector<std::pair<std::string_view, const ClassInfo*>> extensions;
    return extensions;
}

SceneReader::Binder& TreeReader::CurrentBinder() {
    // Returned by reference so that it can be set from outside. It may stay null as long as no
    // file contains a binding.
    static SceneReader::Binder binder = nullptr;
    return binder;
}

std::vector<std::pair<std::string_view, TreeReader::ElementReader>>& TreeReader::Elements() {
    static std::vector<std::pair<std::string_view, ElementReader>> elements;
    return elements;
}

bool TreeReader::AddElement(std::string_view element, ElementReader read) {
    // The name is stored as a view, so it must outlive the list, as a string literal does. If a
    // name is added twice, ReadChildren finds the first one.
    Elements().emplace_back(element, read);
    return true;
}

// --- Objects ---

const SceneReader::Kind& TreeReader::FindKind(pugi::xml_node node) const {
    const std::string_view element = node.name();
    // A missing `kind` reads as an empty string, so it matches only the variant with the empty
    // name.
    const std::string_view variant = node.attribute("kind").value();
    for (const SceneReader::Kind& kind : Kinds()) {
        if (kind.Element == element && kind.Variant == variant) return kind;
    }
    const std::string what = variant.empty() ? "" : " of kind \"" + std::string(variant) + "\"";
    m_file.Fail(node, "<" + std::string(element) + ">" + what +
                          " is neither a component class nor a kind of object");
}

Object& TreeReader::ReadObject(pugi::xml_node node, Object* parent) {
    if (std::string_view(node.name()) == "use") return ReadTemplate(node, parent);
    const SceneReader::Kind& kind = FindKind(node);
    // Without a `name`, an object is called like its element: a plain <page> can be found as
    // "page".
    Object& object = Object::MakeIn(m_scene, node.attribute("name").as_string(node.name()), parent);
    // Comes before the attributes so that the object's own `layer` wins over the inherited one.
    if (parent) object.SetLayer(parent->Layer());
    // The components must exist before the attributes are read, since most attributes are looked
    // up among their members.
    AddComponents(node, kind, object);
    for (const pugi::xml_attribute attribute : node.attributes()) {
        ReadAttribute(node, attribute.name(), attribute.value(), object);
    }
    ReadChildren(node, &object);
    // The children exist by now, but references, bindings and listeners are still in the queue, so
    // Finish must not depend on them.
    if (kind.Finish) CallWithLocation(node, [&] { kind.Finish(object); });
    return object;
}

void TreeReader::AddComponents(pugi::xml_node node, const SceneReader::Kind& kind, Object& object) const {
    const std::string_view name = node.attribute("class").value();
    const ClassInfo* subclass = ClassInfo::Find(name);
    // Without a `class` there is nothing to replace, so the kind's components are added as they
    // are.
    bool isResolved = name.empty();
    for (const ClassInfo* component : kind.Components) {
        // The class takes the place of the first component that it derives from. If a kind has A
        // and B and the class derives from B, the object gets A and the subclass. Once that has
        // happened, later components are left alone.
        const bool replaces = !isResolved && subclass && subclass->IsA(*component);
        isResolved |= replaces;
        object.Add(replaces ? *subclass : *component);
    }
    for (const auto& [element, component] : KindExtensions()) {
        // Extensions go by the element alone, whatever its `kind`, and `class` cannot replace
        // them.
        if (element == kind.Element) object.Add(*component);
    }
    if (isResolved) return;
    // Both an unknown class and one that is unrelated to this kind end here, since neither has
    // replaced a component.
    m_file.Fail(node,
                "\"" + std::string(name) + "\" is not a subclass of a component of <" + node.name() + ">");
}

template <class Call>
void TreeReader::CallWithLocation(pugi::xml_node at, const Call& call) const {
    // Only DataError is given a location; other exceptions pass through. An error from within a
    // template ends up with two locations, the one in the template and that of the <use>.
    try {
        call();
    } catch (const DataError& error) {
        m_file.Fail(at, error.what());
    }
}

void TreeReader::ReadChildren(pugi::xml_node node, Object* object) {
    for (const pugi::xml_node child : node.children()) {
        // Stray text is an error rather than ignored, so that a forgotten tag is noticed.
        if (child.type() == pugi::node_pcdata)
            m_file.Fail(child, "\"" + std::string(Trim(child.value())) + "\" is not part of any element");
        // Other nodes that are not elements, such as comments, are skipped.
        if (child.type() != pugi::node_element) continue;
        // Without an object there is nothing to attach a component or a field to, so each child
        // element becomes a root object.
        const ClassInfo* component = object ? ClassInfo::Find(child.name()) : nullptr;
        const auto element = std::ranges::find(Elements(), std::string_view(child.name()),
                                               &std::pair<std::string_view, ElementReader>::first);
        // The order of these checks decides what a name means: a registered element comes first,
        // then a component class, then a field of a component, and an object last.
        if (object && element != Elements().end())
            m_links.push_back(
                {.What = Link::Kind::Element, .Node = child, .On = object, .Read = element->second});
        else if (component && component->Factories().MakeComponent)
            ReadComponent(child, *component, *object);
        else if (!object || !ReadFieldElement(child, *object))
            ReadObject(child, object);
    }
}

// Like an attribute, an element can be a field of the object's own components, such as the list <m_pips> of a
// <page>.
bool TreeReader::ReadFieldElement(pugi::xml_node node, Object& object) {
    const std::string_view name = node.name();
    // Kinds of objects win over fields, so a field that is named like a kind cannot be filled by
    // an element of that name.
    if (name == "use" || std::ranges::count(Kinds(), name, &SceneReader::Kind::Element) > 0) return false;
    for (const auto& component : object.Components()) {
        const Member* field = component->Class().FindField(name);
        if (!field) continue;
        // ReadReference and ReadLink take the starting point of their search from m_on, so it has
        // to be set before the field is read.
        m_on = &object;
        ReadElement(node, *field->Field, field->FieldOf(component.get()));
        return true;
    }
    return false;
}

// Names inside a template are resolved within the template. Values from outside are passed as attributes of
// <use>; "name.attribute" sets an attribute of a descendant.
Object& TreeReader::ReadTemplate(pugi::xml_node node, Object* parent) {
    const std::string path = std::string("templates/").append(node.attribute("template").value());
    const std::optional<std::filesystem::path> file = Resources::FindFile(path);
    if (!file) m_file.Fail(node, "there is no template \"" + path + "\"");
    constexpr int deepest = 32;
    // The outermost reader has depth 0, so 32 templates can be nested and the 33rd fails here,
    // before endless recursion could exhaust the stack.
    if (m_depth == deepest) m_file.Fail(node, "the template \"" + path + "\" uses itself");
    const DataFile templateFile(*file);
    Object* root = nullptr;
    const auto read = [&] {
        // The constructor expands the template's styles, so the styles of the <use> must have been
        // moved into it by then. This is why the reading waits in a lambda until Forward has
        // returned.
        TreeReader reader(templateFile, m_scene);
        reader.m_depth = m_depth + 1;
        root = &reader.ReadObject(templateFile.Root(), parent);
        // The links of the nested reader point into templateFile, which ends with this function,
        // so they cannot wait for the outer Resolve.
        reader.Resolve();
    };
    // A style that does not suit its element fails inside the template, but the mistake is in this file.
    if (StyleSheet::Forward(m_file, node, templateFile))
        CallWithLocation(node, read);
    else
        read();
    // `root` is set here, because `read` either assigns it or throws.
    Object& object = *root;

    // The template is complete at this point, so these values overwrite the ones that it set
    // itself.
    for (const pugi::xml_attribute attribute : node.attributes()) {
        std::string_view name = attribute.name();
        if (name == "template") continue;
        Object* target = &object;
        // Only the first dot splits the name: "title.text" sets `text` on the descendant "title",
        // while a name without a dot goes to the template's root.
        if (const std::size_t dot = name.find('.'); dot != std::string_view::npos) {
            target = object.FindDescendant(name.substr(0, dot));
            if (!target)
                m_file.Fail(node, "the template has no object \"" + std::string(name.substr(0, dot)) + "\"");
            name.remove_prefix(dot + 1);
        }
        // Names in the value join this reader's queue, but are searched from the target outwards.
        // An object inside the template therefore wins over one of the same name outside.
        ReadAttribute(node, name, attribute.value(), *target);
    }
    // Elements inside <use> are added to the template's root, next to the children that it already
    // has.
    ReadChildren(node, &object);
    return object;
}

void TreeReader::ReadAttribute(pugi::xml_node node, std::string_view name, std::string_view text,
                               Object& object) {
    // The object's own attributes come first, so a component's member called "name" or "position"
    // can only be set in the component's own element.
    if (ReadOwnAttribute(node, name, text, object)) return;
    for (const auto& component : object.Components()) {
        // The first component that has a writable member of this name gets the value; the others
        // are not asked.
        if (SetMember(node, name, text, *component)) return;
    }
    std::string message =
        "no component of <" + std::string(node.name()) + "> has a member \"" + std::string(name) + "\"";
    for (const auto& component : object.Components()) {
        message.append("; ").append(component->Class().Name()).append(": ");
        message.append(ListFields(component->Class()));
    }
    m_file.Fail(node, message);
}

bool TreeReader::ReadOwnAttribute(pugi::xml_node node, std::string_view name, std::string_view text,
                                  Object& object) {
    // FindKind and AddComponents have used these already. Accepting them here keeps them from
    // being reported as unknown members.
    if (name == "kind" || name == "class") return true;
    if (name == "name")
        object.SetName(std::string(text));
    else if (name == "tag")
        object.SetTag(std::string(text));
    else if (name == "active" && IsBinding(text)) {
        // The object is both the starting point of the search and the target. In SetMember, the
        // target is the component instead.
        m_links.push_back({Link::Kind::Binding, node, text, &object, nullptr, nullptr, &object, "active"});
    } else if (name == "active")
        object.SetActive(ReadValue<bool>(node, text));
    else if (name == "position")
        object.SetLocalPosition(ReadValue<glm::vec3>(node, text));
    else if (name == "rotation")
        object.SetLocalRotation(ReadValue<glm::quat>(node, text));
    else if (name == "scale")
        object.SetLocalScale(ReadValue<glm::vec3>(node, text));
    else if (name == "layer") {
        const std::optional<int> layer = Layers::Find(text);
        if (!layer) m_file.Fail(node, "there is no layer \"" + std::string(text) + "\"");
        // For an ordinary object this happens before ReadChildren, so its children take over this
        // layer.
        object.SetLayer(*layer);
    } else
        return false;
    return true;
}

// --- Components ---

void TreeReader::ReadComponent(pugi::xml_node node, const ClassInfo& info, Object& object) {
    Component& component = object.Add(info);
    // SetMember sets this too, but is not called for an element without attributes, and
    // ReadFieldElements needs it as well.
    m_on = &object;
    for (const pugi::xml_attribute attribute : node.attributes()) {
        // Unlike ReadAttribute, this asks no other component, since the element has named the one
        // it means.
        if (SetMember(node, attribute.name(), attribute.value(), component)) continue;
        m_file.Fail(node, std::string(info.Name()) + " has no member \"" + attribute.name() + "\"; " +
                              ListFields(info));
    }
    ReadFieldElements(node, info, &component);
}

bool TreeReader::SetMember(pugi::xml_node node, std::string_view name, std::string_view text,
                           Component& component) {
    // Comes before the check for bindings, so `enabled` takes only a constant.
    if (name == "enabled") {
        component.SetEnabled(ReadValue<bool>(node, text));
        return true;
    }
    m_on = &component.Owner();
    const ClassInfo& info = component.Class();
    const Property property(info, name);
    // This is not an error yet: ReadAttribute goes on to the next component, and each caller
    // writes its own message.
    if (!property.CanWrite()) return false;
    // Must come before the text is parsed, or a member that holds a string would receive
    // "{page.Title}" literally.
    if (IsBinding(text)) {
        m_links.push_back({Link::Kind::Binding, node, text, m_on, nullptr, nullptr, &component, name});
        return true;
    }
    if (const Member* field = info.FindField(name)) {
        if (!ReadLink(node, text, *field, &component))
            ReadText(node, text, *field->Field, field->FieldOf(&component));
        return true;
    }
    // A property without a field offers no memory to parse into, so the text becomes a temporary
    // value that is then passed to Write.
    Value value;
    value.Make(*property.WriteType());
    ReadText(node, text, *property.WriteType(), value.Address());
    // Write can reject a value that was parsed without trouble, and its error does not know the
    // place in the file.
    try {
        property.Write(&component, value.Address());
    } catch (const Error& error) {
        m_file.Fail(node, error.what());
    }
    return true;
}

void TreeReader::ReadReference(pugi::xml_node at, std::string_view text, const ValueType& type,
                               void* address) {
    // Nothing is written to the address until Resolve, so the memory must not move before then.
    m_links.push_back({Link::Kind::Reference, at, text, m_on, &type, address});
}

bool TreeReader::ReadLink(pugi::xml_node at, std::string_view text, const Member& field, void* object) {
    // Types are told apart by the address of their tag, so this finds event lists without naming
    // the member.
    const bool holdsCalls = field.Field->Tag == &typeTag<EventList>;
    // The field is an ordinary value, and SetMember parses its text at once.
    if (!holdsCalls && !field.Field->SetMember) return false;
    m_links.push_back({holdsCalls ? Link::Kind::Calls : Link::Kind::Member, at, text, m_on, field.Field,
                       field.FieldOf(object)});
    return true;
}

// --- References by name ---

void TreeReader::Resolve() {
    // Bindings and elements add components, which the other links may name.
    std::ranges::stable_partition(m_links, [](const Link& link) {
        return link.What == Link::Kind::Binding || link.What == Link::Kind::Element;
    });
    // The partition is stable, so both groups keep the file's order: a queue of Reference,
    // Binding, Calls, Element runs as Binding, Element, Reference, Calls.
    for (const Link& link : m_links) {
        switch (link.What) {
        case Link::Kind::Reference:
            ResolveReference(link);
            break;
        case Link::Kind::Member:
            ResolveMember(link);
            break;
        case Link::Kind::Calls:
            for (EventList::AuthoredCall& call : FindCalls(link.Node, *link.On, link.Text))
                CallWithLocation(link.Node, [&] {
                    static_cast<EventList*>(link.Address)->AddAuthoredCall(std::move(call));
                });
            break;
        case Link::Kind::Binding:
            ResolveBinding(link);
            break;
        case Link::Kind::Element:
            link.Read(*this, link.Node, *link.On);
            break;
        }
    }
    // Without this, a second call would add the same listeners again.
    m_links.clear();
}

Object& TreeReader::FindNamed(const Link& link, std::string_view name) const {
    if (name == "this") return *link.On;
    // Searches outwards from the object, so the nearest match wins: at each level first the
    // ancestor itself, then everything below it.
    for (Object* ancestor = link.On; ancestor; ancestor = ancestor->Parent()) {
        if (ancestor->Name() == name) return *ancestor;
        if (Object* found = ancestor->FindDescendant(name)) return *found;
        // The topmost object also answers to the element name of the file's root, so an object
        // made from <page name="Shop"> can be called "page" as well as "Shop".
        if (!ancestor->Parent() && name == m_file.Root().name()) return *ancestor;
    }
    // Only when its own tree has no such name does the search go on to the other roots of the
    // scene.
    for (const auto& root : m_scene.Roots()) {
        if (root->Name() == name) return *root;
        if (Object* found = root->FindDescendant(name)) return *found;
    }
    m_file.Fail(link.Node, "there is no object \"" + std::string(name) + "\"");
}

void TreeReader::ResolveReference(const Link& link) const {
    // An empty text leaves the field with the value that it has.
    if (link.Text.empty()) return;
    Object& object = FindNamed(link, link.Text);
    const ClassInfo& wanted = link.Type->Class();
    // An object is not one of its own components, so a reference to Object itself needs this
    // special case.
    Entity* target = &wanted == &Object::s_class ? static_cast<Entity*>(&object) : object.Get(wanted);
    if (!target)
        m_file.Fail(link.Node, "\"" + std::string(link.Text) + "\" has no " + std::string(wanted.Name()));
    link.Type->SetReference(link.Address, target);
}

template <class Predicate>
TreeReader::Found TreeReader::FindMember(const Link& link, std::string_view path,
                                         const Predicate& hasMember) const {
    // "menu.Panel.Title" splits into the object "menu", the class "Panel" and the member "Title".
    // In "menu.Title" the class stays empty, and all components of "menu" are candidates.
    std::string_view rest = path;
    Object& object = FindNamed(link, TakeToken(rest, '.'));
    const std::size_t dot = rest.find('.');
    const std::string_view className =
        dot == std::string_view::npos ? std::string_view() : rest.substr(0, dot);
    const std::string_view member = dot == std::string_view::npos ? rest : rest.substr(dot + 1);
    for (const auto& component : object.Components()) {
        const ClassInfo& info = component->Class();
        // An unknown class gives null and so matches nothing. IsA also lets a path name a base
        // class of the component.
        const ClassInfo* named = className.empty() ? &info : ClassInfo::Find(className);
        if (named && info.IsA(*named) && hasMember(info, member)) return {component.get(), member};
    }
    // The object's own members come last, so a component's member of the same name hides them. A
    // path that names a class never gets here.
    if (className.empty() && hasMember(Object::s_class, member)) return {&object, member};
    std::string candidates;
    for (const auto& component : object.Components()) {
        // Members are listed per class, so inherited ones are gathered along the bases. The
        // predicate still receives the component's actual class, as in the search above.
        for (const ClassInfo* info = &component->Class(); info; info = info->Base()) {
            for (const Member& listed : info->Members()) {
                if (hasMember(component->Class(), listed.Name))
                    candidates.append(candidates.empty() ? "; candidates: " : ", ").append(listed.Name);
            }
        }
    }
    m_file.Fail(link.Node, "\"" + std::string(path) + "\": no component of \"" + object.Name() +
                               "\" has a matching member \"" + std::string(member) + "\"" + candidates);
}

TreeReader::Found TreeReader::FindReadable(const Link& link, std::string_view path) const {
    return FindMember(link, path, [](const ClassInfo& info, std::string_view member) {
        return member == "active" || Property(info, member).CanRead();
    });
}

void TreeReader::ResolveMember(const Link& link) const {
    const Found found = FindReadable(link, Trim(link.Text));
    // ReadLink has queued only types whose SetMember is not null.
    link.Type->SetMember(link.Address, *found.Owner, found.Member);
}

void TreeReader::ResolveBinding(const Link& link) const {
    // IsBinding has checked both braces, so cutting off one character at each end is enough.
    const std::string_view path = Trim(link.Text.substr(1, link.Text.size() - 2));
    const bool namesMember = path.find('.') != std::string_view::npos;
    // "{page.Title}" is looked up as a member here. "{ACTION_YES}" has no dot, so the binder
    // receives the bare name and no owner.
    const Found source = namesMember ? FindReadable(link, path) : Found{nullptr, path};
    if (!CurrentBinder()) m_file.Fail(link.Node, "bindings are not available: no binder is set");
    CallWithLocation(link.Node, [&] {
        CurrentBinder()({*link.On, *link.Target, link.Member, source.Owner, source.Member});
    });
}

TreeReader::FoundProperty TreeReader::FindProperty(pugi::xml_node at, Object& on,
                                                   std::string_view path) const {
    const auto find = [](const ClassInfo& info, std::string_view member) {
        // Only the object's own attributes have other names in data, such as "position" for
        // LocalPosition. A component's member called "position" keeps its name.
        if (&info == &Object::s_class) {
            for (const auto& [attribute, name] : ownMembers) {
                if (member == attribute) member = name;
            }
        }
        return Property(info, member);
    };
    const Found found =
        FindMember({.Node = at, .On = &on}, path, [&](const ClassInfo& info, std::string_view member) {
            return find(info, member).CanWrite();
        });
    // Found holds the name as it was written, so the mapping has to be applied a second time.
    return {found.Owner, find(found.Owner->Class(), found.Member)};
}

std::vector<EventList::AuthoredCall> TreeReader::FindCalls(pugi::xml_node at, Object& on,
                                                           std::string_view calls) const {
    std::vector<EventList::AuthoredCall> found;
    while (!calls.empty()) {
        const std::string_view call = TakeToken(calls, ';');
        // Empty parts are dropped, so "a.Open();;b.Close()" gives two calls.
        if (!call.empty()) found.push_back(FindCall({.Node = at, .On = &on}, call));
    }
    return found;
}

// "object.Operation(constant, constant)"
EventList::AuthoredCall TreeReader::FindCall(const Link& link, std::string_view call) const {
    const std::size_t open = call.find('(');
    if (open == std::string_view::npos || !call.ends_with(')')) {
        m_file.Fail(link.Node,
                    "\"" + std::string(call) + "\" is not a call: expected object.Operation(constants)");
    }
    std::vector<std::string_view> constants;
    // The length leaves out both parentheses. In "door.Open(2, fast)" the bracket is at 9 and the
    // size is 18, which leaves the 7 characters "2, fast"; "door.Open()" leaves none.
    for (std::string_view rest = call.substr(open + 1, call.size() - open - 2); !rest.empty();) {
        constants.push_back(TakeToken(rest, ','));
    }
    // Without constants, an operation with one parameter receives the event's argument.
    const auto find = [&](const ClassInfo& info, std::string_view name) {
        // An exact match is tried first, so an operation without parameters wins over one that
        // takes the event's argument. Written constants must match the number of parameters
        // exactly.
        const Member* operation = info.FindOperation(name, constants.size());
        return operation || !constants.empty() ? operation : info.FindOperation(name, 1);
    };
    const Found found = FindMember(link, Trim(call.substr(0, open)), find);
    // Found carries only the name, so the operation is looked up again. It exists, because the
    // same predicate has just accepted it.
    const Member* operation = find(found.Owner->Class(), found.Member);
    std::vector<Value> values;
    for (std::size_t i = 0; i < constants.size(); ++i) {
        const ValueType* type = operation->Operation->Parameters[i].Type;
        Value& constant = values.emplace_back();
        // Not every type can be parsed from text, so this is checked before Parse is called.
        if (!type || !type->Parse)
            m_file.Fail(link.Node,
                        "\"" + std::string(call) + "\": a parameter of this type cannot be written in data");
        constant.Make(*type);
        if (!type->Parse(Unquote(constants[i]), constant.Address())) {
            m_file.Fail(link.Node, "\"" + std::string(call) + "\" expects " + DescribeExpected(*type));
        }
    }
    // Null means that no constants were written, so an operation with one parameter can be told to
    // take the event's argument.
    if (values.empty()) return {found.Owner, operation, nullptr};
    return {found.Owner, operation, std::make_shared<const std::vector<Value>>(std::move(values))};
}

} // namespace platform
