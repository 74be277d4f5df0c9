#pragma once

#include "core/events/FastAction.h"
#include "platform/text/DateTime.h"

#include <optional>
#include <string>
#include <vector>

namespace Zephrun {

// Lets the server's A/B-test file set fields of the components on this object, and add those components that
// m_componentsToAdd names. Any other component could crash the game, because it relies on data that only the
// scene gives it, or is a second manager.
class ABTesting : public Component {
    REFLECTED
public:
    // A new value for a field. The path leads into lists and records: "m_lanes[2].m_speed".
    struct PropertyOverride {
        std::string m_property;
        std::optional<std::string> m_value;
        std::optional<platform::DateTime> m_endTime; // UTC
        std::optional<std::string> m_expiredValue;   // applies from the end time on
    };
    struct ABComponent {
        std::string m_componentType;
        int32_t m_componentIndex = 0; // among the object's components of this type
        std::vector<PropertyOverride> m_properties;

        const PropertyOverride* FindProperty(std::string_view path) const;
    };
    struct ABObject {
        std::string m_objectIdentifier;
        std::vector<ABComponent> m_components;

        const ABComponent* FindComponent(std::string_view typeName, int32_t index) const;
    };
    using Overrides = std::vector<ABObject>;

    // Replaces the overrides and applies them. Values that earlier ones have set stay. These two return the
    // next time at which an override expires, if there is one.
    static std::optional<platform::DateTime> SetOverrides(std::optional<Overrides> overrides);
    static std::optional<platform::DateTime> ApplyAllOverrides();
    static std::optional<platform::DateTime> GetSoonestExpiryTime();
    static const ABObject* FindObjectOverrides(std::string_view identifier);
    // Invoked after the overrides have been applied to all objects.
    static FastAction<>& OnOverridesApplied();

    // An override applies to an object from its registration on. OnCreate() registers the object; these are
    // for code that needs it earlier.
    static void RegisterABTests(const std::vector<Component*>& components);
    void RegisterObject();

    // By default the names of the object and its ancestors, from the root down and joined by "_".
    const std::string& ObjectIdentifier() const { return m_objectIdentifier; }
    void SetObjectIdentifier(std::string identifier) { m_objectIdentifier = std::move(identifier); }
    // The fields that tools offer for tests.
    const std::vector<std::string>& ExposedProperties() const { return m_propertiesToExpose; }
    void SetPropertiesToExpose(std::vector<std::string> names) { m_propertiesToExpose = std::move(names); }

    void ApplyOverrides(const ABObject& abObject);
    // Returns true if one of the fields exists.
    bool ApplyComponentOverrides(Component& component, const ABComponent& abComponent) const;
    // Sets one field of a component or record. Returns true if the field exists, even if it rejects the text.
    bool ApplyOverrideToObject(const platform::ClassInfo& info, void* object, std::string_view path,
                               const std::optional<std::string>& text) const;
    // Until the server has given the time, an override with an end counts as expired.
    static bool HasOverrideExpired(const PropertyOverride& abProperty);

    // For tools: every field of this object that an override can set, with its value.
    ABObject SnapshotAllFields();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // A field or list element can only hold what a short text describes.
    static bool IsSupported(const platform::ValueType& type);

    void ValidateIdentifier();
    Component* FindComponent(std::string_view typeName, int32_t index) const;
    void SetField(const platform::ValueType& type, void* field, int32_t index, std::string_view path,
                  const std::optional<std::string>& text) const;
    void LogFailure(std::string_view error, const platform::ValueType& type, std::string_view path) const;

    std::string m_objectIdentifier;
    std::vector<std::string> m_propertiesToExpose;
    std::vector<std::string> m_componentsToAdd;
};

} // namespace Zephrun
