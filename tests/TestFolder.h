/*
 * Makes a uniquely named folder, hands out paths inside it, and removes it with all its contents
 * at the end.
 */
#pragma once

#include <filesystem>
#include <string>
#include <system_error>

// An empty temporary folder that is deleted with this object.
class TestFolder {
public:
    explicit TestFolder(const std::filesystem::path& parent = std::filesystem::temp_directory_path()) {
        // mkdtemp() replaces the six X in place, so m_path then holds the real name. The parent
        // must already exist.
        m_path = parent / "zephrun-test-XXXXXX";
        if (!mkdtemp(m_path.data()))
            throw std::system_error(errno, std::generic_category(), "cannot create the folder " + m_path);
    }
    ~TestFolder() { std::filesystem::remove_all(m_path); }
    // A copy would delete the same folder too.
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    const std::string& Path() const { return m_path; }
    std::string operator/(const std::string& name) const { return m_path + "/" + name; }

private:
    std::string m_path;
};
