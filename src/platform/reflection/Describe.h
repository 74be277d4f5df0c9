/*
 * Turns lists of member names into constant tables that the program can read at run time. The
 * macros expand each name to a Row, which takes the field's type or the operation's signature from
 * the member pointer while compiling. DESCRIBE and DESCRIBE_ASSET then join the rows with the base
 * class and the factories into a ClassInfo. A call goes through a Signature to CallOperation,
 * which restores the real types from untyped addresses and relies on its caller for matching
 * arguments. Enumerations have no rows and define a MembersOf function instead.
 */
#pragma once

#include "platform/reflection/ClassInfo.h"

#include <cstring>

// A class lists its reflected members once, in its source file:
//
//     class GameFlow : public MonoSingleton<GameFlow> {
//         REFLECTED
//     public:
//         void GameStartSelected(RunType runType);
//     private:
//         void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
//         float m_resultsDelay = 0.25f;
//     };
//
//     DESCRIBE(GameFlow, MonoSingleton<GameFlow>, m_resultsDelay, Event_EndRunning)
//
// The macros take up to 250 member names; everything else is deduced from the member pointers. Overloads are
// listed with their parameter types: (OnCharacterChange), (OnCharacterChange, CharacterDefines::Type).
//
//     DESCRIBE         a component                                            (REFLECTED in the class)
//     DESCRIBE_ASSET   a data asset                                           (REFLECTED in the class)
//     DESCRIBE_RECORD  a plain structure used as a field type                 (REFLECTED_RECORD in it)
//     DESCRIBE_ENUM    an enumeration; at the head of the file, outside of every namespace

#define REFLECTED                                                                                            \
public:                                                                                                      \
    static const platform::ClassInfo s_class;                                                                \
    const platform::ClassInfo& Class() const override { return s_class; }                                    \
    /* Distinguishes a REFLECTED class from one that only inherits it. */                                    \
    void ListsItsMembers() const {}                                                                          \
                                                                                                             \
private:                                                                                                     \
    struct Described;                                                                                        \
    friend struct Described;

// There is no access label here, so fields after it in a struct stay public. The presence of
// s_record makes ValueKindOf classify the type as a Record.
#define REFLECTED_RECORD                                                                                     \
    static const platform::ClassInfo s_record;                                                               \
    struct Described;

// Only the address of the base's s_class is taken, so the base may be defined in another source
// file.
#define DESCRIBE(Type, BaseType, ...)                                                                        \
    DESCRIBE_ROWS(Type, __VA_ARGS__)                                                                         \
    const platform::ClassInfo Type::s_class(                                                                 \
        #Type, Type::Namespace, &BaseType::s_class, Described::rows,                                         \
        {platform::overrides<decltype(&Type::OnStep)>, platform::overrides<decltype(&Type::OnFrame)>,        \
         platform::overrides<decltype(&Type::OnLate)>, Type::StartOrder, Type::FrameOrder, Type::LateOrder}, \
        platform::FactoriesOf<Type>());

#define DESCRIBE_ASSET(Type, BaseType, ...)                                                                  \
    DESCRIBE_ROWS(Type, __VA_ARGS__)                                                                         \
    const platform::ClassInfo Type::s_class(#Type, Type::Namespace, &BaseType::s_class, Described::rows, {}, \
                                            platform::FactoriesOf<Type>());

#define DESCRIBE_RECORD(Type, ...)                                                                           \
    DESCRIBE_ROWS(Type, __VA_ARGS__)                                                                         \
    const platform::ClassInfo Type::s_record(#Type, {}, nullptr, Described::rows);

// Type is written with its namespaces but without leading colons, as in Game::Mode. The table is
// built at the first call, so other static initialisers can use it in any order.
#define DESCRIBE_ENUM(Type, ...)                                                                             \
    namespace platform {                                                                                     \
    const Enumeration& MembersOf(EnumTag<::Type>) {                                                          \
        using enum ::Type;                                                                                   \
        static constexpr platform::Enumeration::Member members[] = {                                         \
            DESCRIBE_EACH(DESCRIBE_ENUM_MEMBER, __VA_ARGS__)};                                               \
        static const platform::Enumeration enumeration(members);                                             \
        return enumeration;                                                                                  \
    }                                                                                                        \
    }

#define DESCRIBE_ENUM_MEMBER(member) {#member, static_cast<std::int64_t>(member)},

// Described is nested so that it can name private members. Self carries the class to
// DESCRIBE_ROW_0 and DESCRIBE_OVERLOAD, which receive only the item.
#define DESCRIBE_ROWS(Type, ...)                                                                             \
    struct Type::Described {                                                                                 \
        using Self = Type;                                                                                   \
        static constexpr auto rows = platform::Rows({DESCRIBE_EACH(DESCRIBE_ROW, __VA_ARGS__)});             \
    };

// An item is a name, or (name, parameter types...) for an overload.
#define DESCRIBE_ROW(item) DESCRIBE_JOIN(DESCRIBE_ROW_, DESCRIBE_IS_OVERLOAD(item))(item)
#define DESCRIBE_ROW_0(name) platform::Row<&Self::name>(#name),
// The item brings its own parentheses: (OnCharacterChange, int) makes the call
// DESCRIBE_OVERLOAD(OnCharacterChange, int).
#define DESCRIBE_ROW_1(overload) DESCRIBE_OVERLOAD overload
#define DESCRIBE_OVERLOAD(name, ...) platform::Row<platform::Overload<__VA_ARGS__>::Of(&Self::name)>(#name),

// A bare name leaves DESCRIBE_PROBE uncalled, so the second argument is 0. A parenthesised item
// calls it, which yields ~, 1 and moves the 1 into second place.
#define DESCRIBE_IS_OVERLOAD(item) DESCRIBE_SECOND(DESCRIBE_PROBE item, 0, )
#define DESCRIBE_PROBE(...) ~, 1
#define DESCRIBE_SECOND(...) DESCRIBE_SECOND_(__VA_ARGS__)
#define DESCRIBE_SECOND_(first, second, ...) second
#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN_(a, b)
#define DESCRIBE_JOIN_(a, b) a##b

// Expands to macro(name) for each name in the list.
#define DESCRIBE_EACH(macro, ...) __VA_OPT__(DESCRIBE_SCAN(DESCRIBE_NEXT(macro, __VA_ARGS__)))
// A macro is not expanded again inside its own expansion, so the rest of the list waits as
// DESCRIBE_AGAIN () until the next scan. For (m, a, b), the first scan gives m(a) and the second
// m(b); __VA_OPT__ then ends the chain.
#define DESCRIBE_NEXT(macro, name, ...)                                                                      \
    macro(name) __VA_OPT__(DESCRIBE_AGAIN DESCRIBE_PARENTHESES(macro, __VA_ARGS__))
#define DESCRIBE_AGAIN() DESCRIBE_NEXT
#define DESCRIBE_PARENTHESES ()
// Each of the four levels nests four calls, so a list gets at least 4 * 4 * 4 * 4 = 256 scans,
// enough for 250 names. Names beyond the last scan would stay behind as unexpanded macro text and
// fail to compile.
#define DESCRIBE_SCAN(...) DESCRIBE_SCAN4(DESCRIBE_SCAN4(DESCRIBE_SCAN4(DESCRIBE_SCAN4(__VA_ARGS__))))
#define DESCRIBE_SCAN4(...) DESCRIBE_SCAN3(DESCRIBE_SCAN3(DESCRIBE_SCAN3(DESCRIBE_SCAN3(__VA_ARGS__))))
#define DESCRIBE_SCAN3(...) DESCRIBE_SCAN2(DESCRIBE_SCAN2(DESCRIBE_SCAN2(DESCRIBE_SCAN2(__VA_ARGS__))))
#define DESCRIBE_SCAN2(...) DESCRIBE_SCAN1(DESCRIBE_SCAN1(DESCRIBE_SCAN1(DESCRIBE_SCAN1(__VA_ARGS__))))
#define DESCRIBE_SCAN1(...) __VA_ARGS__

namespace platform {

// A compile-time check of a member's type against its name. The program can specialise it.
template <class MemberPointer>
struct NamingRule {
    static consteval bool Holds(std::string_view) { return true; }
};

// Static storage for a member pointer, so that a table row can point to it.
template <auto pointer>
inline constexpr auto heldPointer = pointer;

// Passing an overload set to Of picks the one whose parameters are exactly A, while the class and
// return type are deduced. Only non-static operations fit.
template <class... A>
struct Overload {
    template <class C, class R>
    static consteval auto Of(R (C::*operation)(A...)) {
        return operation;
    }
    template <class C, class R>
    static consteval auto Of(R (C::*operation)(A...) const) {
        return operation;
    }
};

// &Type::OnStep has the type of the class that declares OnStep. If no class below Component
// overrides it, that is void (Component::*)(), the one case that is false; an override in an
// intermediate base counts as true.
template <class T>
inline constexpr bool overrides = true;
template <>
inline constexpr bool overrides<void (Component::*)()> = false;

template <class T>
inline constexpr bool isPlainValue =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> || std::is_pointer_v<T> ||
    floatsIn<T> != 0 || HasFromText<T> || requires {
    typename ElementOf<T>::Asset;
};

// Null marks a type that is not plain. The constexpr branch also keeps valueType from being
// instantiated for void.
template <class T>
consteval const ValueType* PlainValueType() {
    if constexpr (isPlainValue<T>)
        return &valueType<T>;
    else
        return nullptr;
}

// Makes const std::string& and std::string count as the same type. The const behind a pointer
// stays.
template <class T>
using BareType = std::remove_cv_t<std::remove_reference_t<T>>;

// The address must point to exactly a BareType<A>; tags are not compared here. A reference
// parameter binds to the caller's own object, so an operation that takes a non-const reference can
// change it, while a parameter by value gets a copy.
template <class A>
A PassArgument(const Argument& argument) {
    return static_cast<A>(*static_cast<std::remove_reference_t<A>*>(const_cast<void*>(argument.Address)));
}

// Member function pointers with the same signature have the same representation in every class, so one empty
// class can represent them all.
struct AnyClass {};

// The operation argument is the address of a stored pointer, not the function itself. The
// arguments array needs an entry for each of A, and the object is ignored for a static operation.
template <bool isStatic, class R, class... A>
void CallOperation(void* object, const void* operation, const Argument* arguments, Value* result) {
    const auto call = [&]<std::size_t... i>(std::index_sequence<i...>)->R {
        if constexpr (isStatic) {
            return (**static_cast<R (*const*)(A...)>(operation))(PassArgument<A>(arguments[i])...);
        } else {
            R (AnyClass::*function)(A...);
            std::memcpy(&function, operation, sizeof(function));
            // The object pointer is not adjusted to a base, so it must already address the class
            // that declares the operation.
            return (static_cast<AnyClass*>(object)->*function)(PassArgument<A>(arguments[i])...);
        }
    };
    // A null result discards the returned value. If the type is not plain, the call still runs and
    // the result keeps its former content.
    if constexpr (isPlainValue<BareType<R>>) {
        if (result) return result->Set<BareType<R>>(call(std::index_sequence_for<A...>()));
    }
    call(std::index_sequence_for<A...>());
}

// Each parameter keeps its tag even if it has no ValueType. For (const std::string&, int), the
// tags are those of std::string and int.
template <class... A>
inline constexpr std::array<Signature::Parameter, sizeof...(A)> parametersOf{
    Signature::Parameter{&typeTag<BareType<A>>, PlainValueType<BareType<A>>()}...};

template <bool isStatic, class R, class... A>
inline constexpr Signature signatureOf{parametersOf<A...>, PlainValueType<BareType<R>>(),
                                       &CallOperation<isStatic, R, A...>};

// Left undefined, so a listed name whose pointer fits none of the forms below fails to compile.
template <class P>
struct RowKind;
template <class C, class T>
struct RowKind<T C::*> {
    static constexpr Member Of(std::string_view name, const void* at) {
        return {name, &valueType<T>, nullptr, at};
    }
};
// The address of a static field is an ordinary pointer. The final true marks a row that needs no
// object.
template <class T>
struct RowKind<T*> {
    static constexpr Member Of(std::string_view name, const void* at) {
        return {name, &valueType<T>, nullptr, at, true};
    }
};
template <class C, class R, class... A>
struct RowKind<R (C::*)(A...)> {
    static constexpr Member Of(std::string_view name, const void* at) {
        return {name, nullptr, &signatureOf<false, R, A...>, at};
    }
};
// Const is dropped: int Count() const gets the same signature as int Count().
template <class C, class R, class... A>
struct RowKind<R (C::*)(A...) const> : RowKind<R (C::*)(A...)> {};
// More specialised than T*, so static functions come here and not to the row for static fields.
template <class R, class... A>
struct RowKind<R (*)(A...)> {
    static constexpr Member Of(std::string_view name, const void* at) {
        return {name, nullptr, &signatureOf<true, R, A...>, at, true};
    }
};

template <auto pointer>
consteval Member Row(const char* name) {
    using Pointer = std::remove_const_t<decltype(pointer)>;
    // The compiler's error message shows this string and the failing row.
    if (!NamingRule<Pointer>::Holds(name)) throw "this operation's name requires different parameters";
    return RowKind<Pointer>::Of(name, &heldPointer<pointer>);
}

template <std::size_t n>
consteval std::array<Member, n> Rows(const Member (&rows)[n]) {
    return std::to_array(rows);
}
// A class without listed members calls Rows({}), and no array size can be deduced from empty
// braces.
struct NoRows {};
consteval std::array<Member, 0> Rows(NoRows) { return {}; }

template <class T>
ClassFactories FactoriesOf() {
    ClassFactories factories;
    if constexpr (requires { T::FileExtensions; }) {
        factories.LoadFile = &T::LoadFile;
        factories.FileExtensions = T::FileExtensions;
        if constexpr (requires { T::Folder; }) factories.Folder = T::Folder;
    }
    // An abstract class, or one without a public default constructor, keeps its file loader but
    // gets no Make function.
    if constexpr (std::is_abstract_v<T> || !std::is_default_constructible_v<T>)
        return factories;
    else if constexpr (std::is_base_of_v<Component, T>) {
        factories.MakeComponent = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    } else {
        // Whatever is not a Component is taken to be an Asset, and fails to compile if it is not.
        factories.MakeAsset = []() -> std::shared_ptr<Asset> { return std::make_shared<T>(); };
    }
    return factories;
}

} // namespace platform
