#pragma once

#include "core/Platform.h"
#include "platform/data/Asset.h"

namespace Zephrun {

// Base class of the assets that configure a system. One asset of each class is in effect at a time.
class SystemConfigurationAsset : public Asset {
    REFLECTED
public:
    // Logs any errors in the asset's data.
    virtual void Validate() const = 0;

    // Resolves `path` against `relativeTo`, even if `path` starts with a slash. If `relativeTo` is blank, a
    // relative path is resolved against the working directory.
    static std::string GetFullPath(std::string_view path, std::string_view relativeTo);
    // These return true if the file or directory exists at the full path.
    static bool ValidateFile(std::string_view path, std::string_view relativeTo);
    static bool ValidateDirectory(std::string_view path, std::string_view relativeTo);

private:
    // For authoring only: the asset that this one is based on, and the fields that differ from it.
    std::shared_ptr<SystemConfigurationAsset> m_baseAsset;
    std::vector<std::string> m_overriddenFields;
};

} // namespace Zephrun
