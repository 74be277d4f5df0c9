#pragma once

#include "platform/reflection/Describe.h"

#include <memory>
#include <string>

namespace platform {

// Data that is authored once and shared by all who use it. An heir lists its fields with DESCRIBE_ASSET and
// is read from a file whose root element has its name; kinds with files of their own (pictures, sounds) bring
// a loader.
class Asset {
public:
    using AssetBase = Asset;

    Asset() = default;
    virtual ~Asset() = default;
    Asset(const Asset&) = delete;

    static const ClassInfo s_class;
    virtual const ClassInfo& Class() const { return s_class; }
    static constexpr std::string_view Namespace = {};

    // The path that it was loaded by.
    const std::string& Name() const { return m_name; }

private:
    friend class Resources;
    std::string m_name;
};

} // namespace platform
