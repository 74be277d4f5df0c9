#pragma once

#include "platform/text/DateTime.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// The device's files. Paths and texts are UTF-8. A file that does not exist is an answer; anything else that
// the device refuses throws a FileError.
class Files {
public:
    enum class Access { Usual, OwnerOnly };

    // At the start of a text file, where its format asks for it.
    static constexpr std::string_view ByteOrderMark = "\uFEFF";

    // What the game keeps, and what it may lose at any time. Both folders exist once asked for, unless the
    // device refuses.
    static std::string DataFolder();
    static std::string TemporaryFolder();
    // Puts both into the given folder; an empty one puts them back to where the user's files are.
    static void SetDataFolder(std::string folder);

    static bool Exists(const std::string& path);
    static int64_t Length(const std::string& path);     // 0 when missing
    static DateTime LastWrite(const std::string& path); // UTC; DateTime() when missing
    // The names of the files in a folder, sorted; without hidden ones.
    static std::vector<std::string> List(const std::string& folder);
    static void MakeFolder(const std::string& path); // with those above it

    static std::optional<std::string> ReadWhole(const std::string& path);
    static std::optional<std::string> ReadText(const std::string& path); // without a byte-order mark
    // Whenever the process or the device stops, the file holds either all of its old or all of the new
    // content.
    static void WriteWhole(const std::string& path, std::string_view content, Access access = Access::Usual);
    static void Append(const std::string& path, std::string_view content);
    static void Delete(const std::string& path);
};

} // namespace platform
