/*
 * Binds a member name to a target and moves values in and out of that member as type-erased
 * Values. Set(target, name) looks the member up once in the target's class, and later reads and
 * writes use the stored result while the target exists. A written value of another type passes
 * through Convert into m_converted, and Write then stores it. If the class has no member called
 * "active", that name leads to the object's active flag instead, and the read, write and type
 * methods each test for this case first.
 */
#include "ui/binding/PropertyReference.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"

#include <cmath>

namespace Zephrun {
namespace {

using Kind = ValueType::Kind;

std::optional<int64_t> AsInteger(const Value& value) {
    const auto read = [&]<class T>(T number) {
        std::memcpy(&number, value.Address(), sizeof(T));
        return static_cast<int64_t>(number);
    };
    if (value.IsEmpty()) return std::nullopt;
    switch (value.Type()->ValueKind) {
    case Kind::Bool:
    case Kind::Int32:
    case Kind::Int64:
    case Kind::Enum:
        // Unsigned values are taken first, because read(int32_t()) would extend the sign:
        // 4294967295 would come out as -1. The other types are read by their size, so a one-byte
        // enum is not read past its end.
        if (const uint32_t* unsignedValue = value.As<uint32_t>()) return *unsignedValue;
        return value.Type()->Size == 1   ? read(int8_t())
               : value.Type()->Size == 4 ? read(int32_t())
                                         : read(int64_t());
    default:
        return std::nullopt;
    }
}

// Rounds half to even. Returns nullopt if the result does not fit in T.
template <class T>
std::optional<T> Round(double number) {
    const double rounded = std::nearbyint(number);
    // The limit is a power of two and therefore exact in a double: 2147483648 for int32_t.
    // 2147483647.5 rounds up to it and gives nullopt. NaN fails both comparisons and gives nullopt
    // too.
    const double limit = std::ldexp(1.0, std::numeric_limits<T>::digits);
    return rounded >= -limit && rounded < limit ? std::optional(static_cast<T>(rounded)) : std::nullopt;
}

// The text is for the player, so numbers have separators, and no binding can read them back.
std::string ToText(const Value& value) {
    if (value.IsEmpty()) return {};
    if (const std::string* text = value.As<std::string>()) return *text;
    // Bools must be handled before AsInteger, which accepts them as well and would turn them into
    // digits.
    if (const bool* flag = value.As<bool>()) return platform::ToText(*flag);
    if (const float* number = value.As<float>()) return platform::ToText(*number, ",");
    if (const double* number = value.As<double>()) return platform::ToText(*number, ",");
    const std::optional<int64_t> number = AsInteger(value);
    if (!number) return std::string(value.Type()->Tag->Name);
    const std::string_view name =
        value.Type()->Members ? value.Type()->Members().NameOf(*number) : std::string_view();
    return name.empty() ? platform::ToText(*number, ",") : std::string(name);
}

template <class T>
bool AssignIfPresent(Value& value, const std::optional<T>& converted) {
    // On failure the value keeps its old content and type. Set(const Value&) relies on this to
    // recognize a conversion that did not succeed.
    if (converted) value.Set(*converted);
    return converted.has_value();
}

// Converts a reference to a subclass into a reference to its base class.
bool ConvertToBase(Value& value, const ValueType& type) {
    if (value.Type()->ValueKind != Kind::Reference || type.ValueKind != Kind::Reference) return false;
    Entity* target = value.Type()->GetReference(value.Address());
    // A null reference has no class to check, so it converts to every reference type.
    if (target && !target->Class().IsA(type.Class())) return false;
    value.Make(type);
    type.SetReference(value.Address(), target);
    return true;
}

} // namespace

void PropertyReference::Set(Entity* target, std::string_view name) {
    mTarget = target;
    mName = name;
    // IsValid() reads mTarget and mName, so both must be assigned before the lookup.
    m_property = IsValid() ? Property(target->Class(), name) : Property();
    mReferencesIsActive = IsValid() && !m_property.CanRead() && !m_property.CanWrite() && name == "active";
}

Object* PropertyReference::TargetObject() const {
    Entity* target = mTarget.Get();
    if (!target) return nullptr;
    // The class must match exactly: a target that is not a plain Object is cast to Component
    // without a further check, so these are the only two kinds of target that work here.
    if (&target->Class() == &Object::s_class) return static_cast<Object*>(target);
    return &static_cast<Component*>(target)->Owner();
}

bool PropertyReference::IsEnabled() const {
    const Entity* target = mTarget.Get();
    if (!target) return false;
    // An object has no enabled flag of its own, so it counts as enabled even while it is inactive.
    return &target->Class() == &Object::s_class || static_cast<const Component*>(target)->IsEnabled();
}

void PropertyReference::Get(Value& into) const {
    Entity* target = mTarget.Get();
    if (!target)
        into.Clear();
    else if (mReferencesIsActive)
        into.Set(TargetObject()->IsActive());
    else
        m_property.Read(target, into);
}

Value PropertyReference::Get() const {
    Value value;
    Get(value);
    return value;
}

int64_t PropertyReference::GetNumber() const {
    const Value value = Get();
    // Bools count as 0 or 1 and enums as their underlying value. Fractions round half to even, so
    // 2.5 gives 2, and a result outside int64_t gives 0.
    if (const std::optional<int64_t> number = AsInteger(value)) return *number;
    if (const float* number = value.As<float>()) return Round<int64_t>(*number).value_or(0);
    if (const double* number = value.As<double>()) return Round<int64_t>(*number).value_or(0);
    if (const std::string* text = value.As<std::string>()) return ParseNumber<int64_t>(*text).value_or(0);
    return 0;
}

const ValueType* PropertyReference::GetPropertyType() const {
    if (mReferencesIsActive) return &valueType<bool>;
    // A getter and its setter may differ in type. The setter's type wins, because Set() converts
    // to the type returned here.
    return m_property.CanWrite() ? m_property.WriteType() : m_property.ReadType();
}

bool PropertyReference::Set(const Value& value) {
    if (!mTarget || !(mReferencesIsActive || m_property.CanWrite())) return false;
    const ValueType& type = *GetPropertyType();
    if (value.Type() == &type) return Write(value);
    if (value.IsEmpty()) {
        if (mReferencesIsActive || !type.Construct) return false;
        // m_converted is about to hold the default and no longer matches the last input. Without
        // the clearing, writing "5", then an empty value, then "5" again to an int32 would find
        // "5" in the cache and write 0.
        m_lastInput.Clear();
        m_converted.Make(type);
        return Write(m_converted);
    }
    // The type check covers two cases: the reference now points to a member of another type, or
    // the last conversion failed and left m_converted in the input's type. Neither may be written
    // from the cache.
    if (m_lastInput.IsEmpty() || m_lastInput != value || m_converted.Type() != &type) {
        m_lastInput = m_converted = value;
        if (!Convert(m_converted, type)) {
            PQOutput::LogError("Unable to convert " + std::string(value.Type()->Tag->Name) + " to " +
                               std::string(type.Tag->Name));
            return false;
        }
    }
    return Write(m_converted);
}

// The caller must have checked that the target exists and that the value has exactly the type from
// GetPropertyType(), since the value is passed on as a bare address.
bool PropertyReference::Write(const Value& value) {
    if (mReferencesIsActive)
        TargetObject()->SetActive(*value.As<bool>());
    else
        m_property.Write(mTarget.Get(), value.Address());
    return true;
}

bool PropertyReference::Convert(Value& value, const ValueType& type) {
    if (value.Type() == &type) return true;
    // Text comes before the check for an empty value, because ToText turns that into an empty
    // string, while the other conversions need content.
    if (type.Tag == &typeTag<std::string>) {
        value.Set(ToText(value));
        return true;
    }
    if (value.IsEmpty()) return false;
    const std::string* text = value.As<std::string>();
    if (type.Tag == &typeTag<int32_t>) {
        if (text) return AssignIfPresent(value, ParseNumber<int32_t>(*text));
        const float* number = value.As<float>();
        // A float that does not fit, such as 3e9, fails instead of being clamped. Other number
        // types, such as double, are not converted to int32.
        return number && AssignIfPresent(value, Round<int32_t>(*number));
    }
    if (type.Tag == &typeTag<float>) return text && AssignIfPresent(value, ParseNumber<float>(*text));
    return ConvertToBase(value, type);
}

std::string PropertyReference::ToString() const {
    if (!mTarget) return {};
    return std::string(mTarget->Class().Name()) + "." + (mName.empty() ? "[property]" : mName);
}

// Only the target changes. m_property stays as it was resolved, which relies on the copy having
// the same class as the original.
void PropertyReference::RemapReferences(const CopyMap& copies) { mTarget = copies.CopyOf(mTarget.Get()); }

} // namespace Zephrun
