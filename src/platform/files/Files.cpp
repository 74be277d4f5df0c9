/*
 * Does the game's file work with POSIX calls and std::filesystem; errors that a caller has to
 * handle become a FileError with the action, the path and the system's reason. DataFolder() and
 * TemporaryFolder() build their paths anew on each call from two file-wide strings, which have no
 * lock, so set them before other threads ask for a folder. WriteWhole() fills a hidden file next
 * to the target, syncs it, renames it over the target and then syncs the folder; its guarantees
 * depend on this order. FileDescriptor closes what was opened, also when an error is thrown.
 */
#include "platform/files/Files.h"

#include "platform/Errors.h"
#include "platform/text/Format.h"
#include "platform/text/PercentEncoding.h"

#include <fcntl.h>
#include <filesystem>
#include <pwd.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace platform {
namespace {

std::string s_folderOverride;
std::string s_userFolderName = "zephrun";

// Reads errno at the call unless a reason is passed, so nothing that may change errno can come
// between the failure and this call.
[[noreturn]] void ThrowFileError(std::string_view action, const std::string& path, int reason = errno) {
    throw FileError(Format("cannot {0} {1}: {2}", action, path, std::generic_category().message(reason)));
}

// Returns the game's folder under the one that an XDG variable names, or under its default in $HOME.
std::string UserFolder(const char* variable, const char* defaultPath) {
    const char* const value = std::getenv(variable);
    // An empty or relative value is skipped. XDG_DATA_HOME=/data gives /data/zephrun; without it,
    // HOME=/home/p gives /home/p/.local/share/zephrun.
    if (value && value[0] == '/') return std::string(value) + "/" + s_userFolderName;
    const char* home = std::getenv("HOME");
    if (!home) {
        const passwd* const user = getpwuid(getuid());
        home = user ? user->pw_dir : "";
    }
    return std::string(home) + defaultPath + "/" + s_userFolderName;
}

// A failure is ignored here; it is reported by the first write into the folder.
std::string EnsureFolder(const std::string& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    // Applies mode 0700 on every call, also to a folder that existed before. Parents created on
    // the way are left alone.
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, ignored);
    return folder;
}

// Owns one descriptor; a copy would close the same number twice. A failed open does not throw, so
// check IsOpen() first, and read errno before another call changes it.
class FileDescriptor {
public:
    FileDescriptor(const std::string& path, int flags, mode_t mode = 0)
        : m_descriptor(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~FileDescriptor() {
        if (IsOpen()) close(m_descriptor);
    }
    FileDescriptor(const FileDescriptor&) = delete;
    FileDescriptor& operator=(const FileDescriptor&) = delete;

    bool IsOpen() const { return m_descriptor >= 0; }
    int Get() const { return m_descriptor; }

private:
    int m_descriptor;
};

// A write may take only a part: if 4 of 10 bytes go out, the loop tries again with the other 6.
// After false, errno holds the reason.
bool WriteAll(const FileDescriptor& file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file.Get(), content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        content.remove_prefix(written);
    }
    return true;
}

// The name is fixed, so that crashes leave at most one such file behind, which the next write replaces.
std::string TemporaryPathFor(const std::filesystem::path& path) {
    // Turns saves/a.xml into saves/.a.xml.tmp. It stays in the same folder because a rename cannot
    // cross file systems, and the dot hides it from List().
    return path.parent_path() / Format(".{0}.tmp", path.filename().string());
}

// A rename survives a power cut only after its folder is synced. Some folders cannot be opened for reading,
// and some file systems cannot sync a folder; neither is an error.
void SyncParentFolder(const std::filesystem::path& path) {
    const std::string folderPath = path.has_parent_path() ? path.parent_path() : ".";
    const FileDescriptor folder(folderPath, O_RDONLY | O_DIRECTORY);
    if (folder.IsOpen() && fsync(folder.Get()) != 0 && errno != EINVAL)
        ThrowFileError("sync the folder", folderPath);
}

} // namespace

std::string Files::DataFolder() {
    return EnsureFolder(s_folderOverride.empty() ? UserFolder("XDG_DATA_HOME", "/.local/share")
                                                 : s_folderOverride);
}

std::string Files::TemporaryFolder() {
    // An override of /tmp/t gives /tmp/t/temporary, which lies inside the data folder.
    return EnsureFolder(s_folderOverride.empty() ? UserFolder("XDG_CACHE_HOME", "/.cache")
                                                 : s_folderOverride + "/temporary");
}

void Files::SetDataFolder(std::string folder) { s_folderOverride = std::move(folder); }
void Files::SetUserFolderName(std::string name) { s_userFolderName = std::move(name); }

std::string Files::EscapeName(std::string_view text) { return PercentEncode(text, "-_"); }

bool Files::Exists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

int64_t Files::Size(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0 ? status.st_size : 0;
}

DateTime Files::LastWriteTime(const std::string& path) {
    using namespace std::chrono;
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return {};
    return DateTime::FromClock(
        system_clock::time_point(seconds(status.st_mtim.tv_sec) + nanoseconds(status.st_mtim.tv_nsec)));
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    try {
        for (const auto& entry : std::filesystem::directory_iterator(folder)) {
            const std::string name = entry.path().filename();
            // An entry that cannot be examined is listed too, so that it is not taken as missing.
            std::error_code ignored;
            const std::filesystem::file_status status = entry.status(ignored);
            // The status is that of a link's target, so a link to a file is listed and a dangling
            // one is not.
            if ((is_regular_file(status) || !status_known(status)) && name[0] != '.') names.push_back(name);
        }
    } catch (const std::filesystem::filesystem_error& error) {
        // A missing folder gives an empty list.
        if (error.code() != std::errc::no_such_file_or_directory)
            ThrowFileError("list", folder, error.code().value());
    }
    std::sort(names.begin(), names.end());
    return names;
}

bool Files::CanWriteInto(const std::string& folder) {
    constexpr off_t size = 256 * 1024; // a few files of the usual size
    const std::string path = folder + "/.room.tmp";
    const FileDescriptor file(path, O_WRONLY | O_CREAT, 0600);
    unlink(path.c_str()); // so that closing the file frees the room again
    // Reserves real room, which merely setting a length would not, and returns an error number
    // instead of -1.
    return file.IsOpen() && posix_fallocate(file.Get(), 0, size) == 0;
}

void Files::MakeFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) ThrowFileError("make the folder", path, error.value());
}

std::optional<std::string> Files::ReadWhole(const std::string& path) {
    const FileDescriptor file(path, O_RDONLY);
    if (!file.IsOpen() && errno == ENOENT) return {};
    if (!file.IsOpen()) ThrowFileError("open", path);

    std::string content;
    // Only a hint: the loop reads up to the end, even if the file has grown since.
    content.reserve(Size(path));
    std::array<char, 65536> buffer;
    while (true) {
        const ssize_t count = read(file.Get(), buffer.data(), buffer.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) ThrowFileError("read", path);
        if (count == 0) return content;
        content.append(buffer.data(), count);
    }
}

std::optional<std::string> Files::ReadText(const std::string& path) {
    std::optional<std::string> text = ReadWhole(path);
    if (text && text->starts_with(ByteOrderMark)) text->erase(0, ByteOrderMark.size());
    return text;
}

void Files::WriteWhole(const std::string& path, std::string_view content, Access access) {
    const std::string temporary = TemporaryPathFor(path);
    unlink(temporary.c_str()); // a leftover file would keep its old permissions
    // The rename brings this file's mode along, so the access also replaces that of an existing
    // target.
    const FileDescriptor file(temporary, O_WRONLY | O_CREAT | O_EXCL,
                              access == Access::OwnerOnly ? 0600 : 0644);
    if (!file.IsOpen()) ThrowFileError("write", path);
    // The content must reach the disk before the new name does, or a power cut could leave an
    // incomplete file under it. Evaluation stops at the first failure, so errno belongs to that
    // step.
    if (!WriteAll(file, content) || fsync(file.Get()) != 0 || rename(temporary.c_str(), path.c_str()) != 0) {
        const int reason = errno;
        unlink(temporary.c_str());
        ThrowFileError("write", path, reason);
    }
    SyncParentFolder(path);
}

// Writes in place and without a sync, so a failure can leave a part of the content behind.
void Files::Append(const std::string& path, std::string_view content) {
    const FileDescriptor file(path, O_WRONLY | O_CREAT | O_APPEND, 0644);
    if (!file.IsOpen() || !WriteAll(file, content)) ThrowFileError("append to", path);
}

void Files::Rename(const std::string& path, const std::string& newPath) {
    if (rename(path.c_str(), newPath.c_str()) != 0) ThrowFileError("rename", path);
    SyncParentFolder(newPath);
}

void Files::Delete(const std::string& path) {
    // A file that is already gone counts as deleted.
    if (unlink(path.c_str()) != 0 && errno != ENOENT) ThrowFileError("delete", path);
}

} // namespace platform
