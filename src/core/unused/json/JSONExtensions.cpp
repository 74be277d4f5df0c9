#include "core/unused/json/JSONExtensions.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/text/Format.h"

namespace Zephrun {

namespace {

std::string ReadOrLog(const std::string& path) {
    std::string problem = "file not found";
    try {
        if (const std::optional<std::string> text = Files::ReadText(path)) return *text;
    } catch (const FileError& error) {
        problem = error.what();
    }
    PQOutput::LogError(Format("JSON file \"{0}\" could not be read: {1}", path, problem));
    return {};
}

JSONExtensions::ImportCallback WithoutPath(JSONExtensions::TextCallback callback) {
    return [callback = std::move(callback)](const std::string& text, const std::string&) {
        if (callback) callback(text);
    };
}

} // namespace

Routine JSONExtensions::ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                       ImportCallback callback) {
    constexpr std::array<std::string_view, 1> noExtension{""};
    co_await NextFrame();
    std::filesystem::path path = std::filesystem::path(absolutePath) / relativePathToFile;
    if (absolutePath.empty()) path = Resources::FindFile(relativePathToFile, noExtension).value_or(path);
    callback(ReadOrLog(path), path);
}

Routine JSONExtensions::ImportJsonFile(std::string relativePathToFile, ImportCallback callback) {
    return ImportJsonFile({}, std::move(relativePathToFile), std::move(callback));
}

Routine JSONExtensions::ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                       TextCallback callback) {
    return ImportJsonFile(std::move(absolutePath), std::move(relativePathToFile),
                          WithoutPath(std::move(callback)));
}

Routine JSONExtensions::ImportJsonFile(std::string relativePathToFile, TextCallback callback) {
    return ImportJsonFile(std::move(relativePathToFile), WithoutPath(std::move(callback)));
}

} // namespace Zephrun
