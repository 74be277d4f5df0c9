#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include <pugixml.hpp>

namespace platform {

// One XML file, and where in it something stands.
class DataFile {
public:
    // Raises DataError when the file is missing or no XML.
    explicit DataFile(const std::filesystem::path& path);
    DataFile(const DataFile&) = delete;

    pugi::xml_node Root() const { return m_document.document_element(); }
    // Raises DataError with "file:line: " in front.
    [[noreturn]] void Fail(pugi::xml_node at, const std::string& message) const;

private:
    std::string Place(std::ptrdiff_t offset) const;

    std::filesystem::path m_path;
    pugi::xml_document m_document;
};

} // namespace platform
