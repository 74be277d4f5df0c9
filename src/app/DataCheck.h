#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

namespace Zephrun {

// Reads every file of the game's data once, a few in each frame of the greeting, so that a broken one is
// reported at the start and not met in the middle of a run. What it reads never becomes active.
class DataCheck {
public:
    // Lists the files below `data`. The scene that the game begins with comes first.
    DataCheck(const std::filesystem::path& data, std::string_view firstScene);

    bool IsComplete() const { return m_files.empty(); }
    // Reads the next file. Throws an Error with file, line and reason if it is broken.
    void ReadNext();
    // Reads files until this time has passed, and at least one.
    void ReadFor(double seconds);

private:
    bool IsReadAlone(const std::filesystem::path& file) const;
    void Read(const std::filesystem::path& file) const;

    const std::filesystem::path m_data;
    std::vector<std::filesystem::path> m_files; // relative to `m_data`; still to be read, the next one last
};

} // namespace Zephrun
