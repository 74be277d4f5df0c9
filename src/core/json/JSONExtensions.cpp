#include "core/json/JSONExtensions.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/text/Format.h"

namespace Zephrun {

namespace {

std::string ReadOrLog(const std::string& path) {
    std::string problem = "there is no such file";
    try {
        if (const std::optional<std::string> text = Files::ReadText(path)) return *text;
    } catch (const FileError& error) {
        problem = error.what();
    }
    PQOutput::LogError(Format("JSON file \"{0}\" could not be read: {1}", path, problem));
    return {};
}

} // namespace

Routine JSONExtensions::ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                       ImportCallback callback) {
    co_await NextFrame();
    const std::string path = std::filesystem::path(absolutePath) / relativePathToFile;
    callback(ReadOrLog(path), path);
}

Routine JSONExtensions::ImportJsonFile(std::string relativePathToFile, ImportCallback callback) {
    constexpr std::array<std::string_view, 1> wholeName{""};
    const auto file = Resources::FindFile(relativePathToFile, wholeName);
    Routine import = ImportJsonFile({}, file ? file->string() : relativePathToFile, std::move(callback));
    co_await import;
}

} // namespace Zephrun
