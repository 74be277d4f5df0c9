#include "core/unused/configuration/SystemConfigurationAsset.h"

#include <filesystem>

namespace Zephrun {

DESCRIBE_ASSET(SystemConfigurationAsset, Asset, m_baseAsset, m_overriddenFields)

std::string SystemConfigurationAsset::GetFullPath(std::string_view path, std::string_view relativeTo) {
    std::filesystem::path full(path);
    if (!Trim(relativeTo).empty()) full = std::filesystem::path(relativeTo) / full.relative_path();
    return (std::filesystem::current_path() / full).lexically_normal();
}

bool SystemConfigurationAsset::ValidateFile(std::string_view path, std::string_view relativeTo) {
    std::error_code error;
    return std::filesystem::is_regular_file(GetFullPath(path, relativeTo), error);
}

bool SystemConfigurationAsset::ValidateDirectory(std::string_view path, std::string_view relativeTo) {
    std::error_code error;
    return std::filesystem::is_directory(GetFullPath(path, relativeTo), error);
}

} // namespace Zephrun
