#pragma once

#include "platform/text/DateTime.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// File system access. Paths and text are UTF-8. A missing file is a normal result; any other failure throws a
// FileError.
class Files {
public:
    enum class Access { Default, OwnerOnly };

    // Starts a text file whose format requires it.
    static constexpr std::string_view ByteOrderMark = "\uFEFF";

    // The folders for persistent data and for cache files, which may be deleted at any time. Each call
    // creates the folder if it can, and closes it to other users: names of files in it contain the player's
    // id, which is enough for a login.
    static std::string DataFolder();
    static std::string TemporaryFolder();
    // Redirects both to the given folder. An empty string restores the user's default folders.
    static void SetDataFolder(std::string folder);
    // The name of the user's default folders. Call this before they are used; the default is "zephrun".
    static void SetUserFolderName(std::string name);

    // Escapes a text from outside, such as an account id, so that it can be part of a file name.
    static std::string EscapeName(std::string_view text);

    static bool Exists(const std::string& path);
    static int64_t Size(const std::string& path);           // 0 if the file is missing
    static DateTime LastWriteTime(const std::string& path); // UTC; DateTime() if the file is missing
    // Returns the sorted names of the files in a folder, without hidden files.
    static std::vector<std::string> List(const std::string& folder);
    static bool CanWriteInto(const std::string& folder); // false also if the disk is full
    static void MakeFolder(const std::string& path);     // also creates missing parent folders

    static std::optional<std::string> ReadWhole(const std::string& path);
    static std::optional<std::string> ReadText(const std::string& path); // strips a byte-order mark
    // An atomic, durable write: after a crash or a power cut the file holds either the old or the new
    // content. Only one thread or process may write a path at a time (see DataFolderLock).
    static void WriteWhole(const std::string& path, std::string_view content,
                           Access access = Access::Default);
    static void Append(const std::string& path, std::string_view content);
    // Replaces a file at the new path. Throws if the file to rename is missing.
    static void Rename(const std::string& path, const std::string& newPath);
    static void Delete(const std::string& path);
};

} // namespace platform
