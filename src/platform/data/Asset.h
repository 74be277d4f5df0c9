#pragma once

#include "platform/reflection/Describe.h"

#include <memory>
#include <string>

namespace platform {

// Data that is authored once and shared by all its users. A subclass lists its fields with DESCRIBE_ASSET and
// is read from an XML file whose root element has the class's name. Assets with their own file format
// (pictures, sounds) provide a loader instead.
class Asset {
public:
    using AssetBase = Asset;

    Asset() = default;
    virtual ~Asset() = default;
    Asset(const Asset&) = delete;

    static const ClassInfo s_class;
    virtual const ClassInfo& Class() const { return s_class; }
    static constexpr std::string_view Namespace = {};

    // The resource path that the asset was loaded from.
    const std::string& Name() const { return m_name; }

private:
    friend class Resources;
    std::string m_name;
};

} // namespace platform
