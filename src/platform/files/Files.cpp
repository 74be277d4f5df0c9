#include "platform/files/Files.h"

#include "platform/Errors.h"
#include "platform/text/Format.h"

#include <fcntl.h>
#include <filesystem>
#include <pwd.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace platform {
namespace {

std::string s_givenFolder;

[[noreturn]] void Fail(std::string_view action, const std::string& path, int reason = errno) {
    throw FileError(Format("cannot {0} {1}: {2}", action, path, std::generic_category().message(reason)));
}

// The folder that the environment names, or the usual one in the user's home.
std::string UserFolder(const char* variable, const char* usual) {
    const char* const named = std::getenv(variable);
    if (named && named[0] == '/') return std::string(named) + "/zephrun";
    const char* home = std::getenv("HOME");
    if (!home) {
        const passwd* const user = getpwuid(getuid());
        home = user ? user->pw_dir : "";
    }
    return std::string(home) + usual + "/zephrun";
}

// Where the device refuses, whoever writes there is told.
std::string Made(const std::string& folder) {
    std::error_code refusal;
    std::filesystem::create_directories(folder, refusal);
    return folder;
}

class Descriptor {
public:
    Descriptor(const std::string& path, int flags, mode_t mode = 0)
        : m_number(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~Descriptor() {
        if (IsOpen()) close(m_number);
    }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    bool IsOpen() const { return m_number >= 0; }
    int Get() const { return m_number; }

private:
    int m_number;
};

bool WriteAll(const Descriptor& file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file.Get(), content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        content.remove_prefix(written);
    }
    return true;
}

// Hidden, and one for each process: two games may run at once.
std::string PathBeside(const std::string& path) {
    const std::filesystem::path whole(path);
    return whole.parent_path() / Format(".{0}.{1}", whole.filename().string(), getpid());
}

} // namespace

std::string Files::DataFolder() {
    return Made(s_givenFolder.empty() ? UserFolder("XDG_DATA_HOME", "/.local/share") : s_givenFolder);
}

std::string Files::TemporaryFolder() {
    return Made(s_givenFolder.empty() ? UserFolder("XDG_CACHE_HOME", "/.cache")
                                      : s_givenFolder + "/temporary");
}

void Files::SetDataFolder(std::string folder) { s_givenFolder = std::move(folder); }

bool Files::Exists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

int64_t Files::Length(const std::string& path) {
    struct stat state;
    return stat(path.c_str(), &state) == 0 ? state.st_size : 0;
}

DateTime Files::LastWrite(const std::string& path) {
    using namespace std::chrono;
    struct stat state;
    if (stat(path.c_str(), &state) != 0) return {};
    return DateTime::FromClock(
        system_clock::time_point(seconds(state.st_mtim.tv_sec) + nanoseconds(state.st_mtim.tv_nsec)));
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    try {
        for (const auto& entry : std::filesystem::directory_iterator(folder)) {
            const std::string name = entry.path().filename();
            if (entry.is_regular_file() && name[0] != '.') names.push_back(name);
        }
    } catch (const std::filesystem::filesystem_error& error) {
        if (error.code() != std::errc::no_such_file_or_directory) Fail("list", folder, error.code().value());
    }
    std::sort(names.begin(), names.end());
    return names;
}

void Files::MakeFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) Fail("make the folder", path, error.value());
}

std::optional<std::string> Files::ReadWhole(const std::string& path) {
    const Descriptor file(path, O_RDONLY);
    if (!file.IsOpen() && errno == ENOENT) return {};
    if (!file.IsOpen()) Fail("open", path);

    std::string content;
    content.reserve(Length(path));
    std::array<char, 65536> part;
    while (true) {
        const ssize_t count = read(file.Get(), part.data(), part.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("read", path);
        if (count == 0) return content;
        content.append(part.data(), count);
    }
}

std::optional<std::string> Files::ReadText(const std::string& path) {
    std::optional<std::string> text = ReadWhole(path);
    if (text && text->starts_with(ByteOrderMark)) text->erase(0, ByteOrderMark.size());
    return text;
}

void Files::WriteWhole(const std::string& path, std::string_view content, Access access) {
    const std::string beside = PathBeside(path);
    const Descriptor file(beside, O_WRONLY | O_CREAT | O_TRUNC, access == Access::OwnerOnly ? 0600 : 0644);
    if (!file.IsOpen()) Fail("write", path);
    const bool done =
        WriteAll(file, content) && fsync(file.Get()) == 0 && rename(beside.c_str(), path.c_str()) == 0;
    if (done) return;
    const int reason = errno;
    unlink(beside.c_str());
    Fail("write", path, reason);
}

void Files::Append(const std::string& path, std::string_view content) {
    const Descriptor file(path, O_WRONLY | O_CREAT | O_APPEND, 0644);
    if (!file.IsOpen() || !WriteAll(file, content)) Fail("append to", path);
}

void Files::Delete(const std::string& path) {
    if (unlink(path.c_str()) != 0 && errno != ENOENT) Fail("delete", path);
}

} // namespace platform
