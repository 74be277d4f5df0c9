#pragma once

#include "core/Platform.h"
#include "platform/data/Asset.h"

namespace Zephrun {

// What a system can be configured with: one asset for each class.
class SystemConfigurationAsset : public Asset {
    REFLECTED
public:
    // Logs what is wrong with its data.
    virtual void Validate() const = 0;

    // Below `relativeTo`, even if the path begins with a slash; a blank one leaves the path as it is.
    static std::string GetFullPath(std::string_view path, std::string_view relativeTo);
    // True when there is one at the full path.
    static bool ValidateFile(std::string_view path, std::string_view relativeTo);
    static bool ValidateDirectory(std::string_view path, std::string_view relativeTo);

private:
    // For whoever authors the asset: where its values came from, and which of them differ.
    std::shared_ptr<SystemConfigurationAsset> m_baseAsset;
    std::vector<std::string> m_overriddenFields;
};

} // namespace Zephrun
