#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include <pugixml.hpp>

namespace platform {

// A parsed XML file that reports errors with their file name and line.
class DataFile {
public:
    // Throws a DataError if the file is missing, is not XML or nests its elements too deeply.
    explicit DataFile(const std::filesystem::path& path);
    DataFile(const DataFile&) = delete;

    pugi::xml_node Root() const { return m_document.document_element(); }
    // Throws DataError with the prefix "file:line: ".
    [[noreturn]] void Fail(pugi::xml_node at, const std::string& message) const;

    // Returns "file:line: " for a place in any file.
    static std::string Location(const std::filesystem::path& path, std::ptrdiff_t offset);

private:
    std::filesystem::path m_path;
    pugi::xml_document m_document;
};

} // namespace platform
