#include "core/unused/save/PQSaveMethodEncrypted.h"

#include "core/unused/device/PlatformUtils.h"
#include "core/unused/log/PQAssert.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"

#include <thread>

namespace Corvane {

using Zephrun::PlatformUtils;
using Zephrun::PQAssert;
using Zephrun::PQOutput;

namespace {

std::string WithoutExtension(const std::string& fileName) { return std::filesystem::path(fileName).stem(); }

void EraseAll(std::string& text, std::string_view part) {
    for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at))
        text.erase(at, part.size());
}

} // namespace

PQSaveMethodEncrypted::PQSaveMethodEncrypted(std::string_view key, std::string fileName)
    : m_cipher(key), m_outputFileName(std::move(fileName)) {
    if (m_outputFileName.empty()) throw InvalidArgumentError("A save method needs a name for its files");
}

std::string PQSaveMethodEncrypted::PathOf(FileType fileType, const std::string& saveIdentifier) const {
    return Format("{0}/{1}{2}{3}", Files::DataFolder(), m_outputFileName, saveIdentifier,
                  fileType == FileType::Backup ? BackupSuffix : "");
}

std::optional<int64_t> PQSaveMethodEncrypted::TryGetSaveVersion(const std::string& saveIdentifier) const {
    constexpr std::chrono::year_month_day dateOfMissingFile = std::chrono::year(1601) / 1 / 1;
    const std::string path = PathOf(FileType::Primary, saveIdentifier);
    std::error_code error;
    const bool exists = std::filesystem::exists(path, error);
    if (error) {
        PQOutput::LogError(
            Format("Save version for save identifier '{0}' at path '{1}' threw the exception: {2}",
                   saveIdentifier, path, error.message()));
        return {};
    }
    return (exists ? Files::LastWriteTime(path) : DateTime(dateOfMissingFile))
        .ToLocal()
        .SinceYearOne()
        .count();
}

std::vector<std::string> PQSaveMethodEncrypted::FileNames() const {
    std::vector<std::string> names = Files::List(Files::DataFolder());
    std::erase_if(names, [&](const std::string& name) {
        return WithoutExtension(name).find(m_outputFileName) == std::string::npos;
    });
    return names;
}

std::vector<std::string> PQSaveMethodEncrypted::GetAllSaveIdentifiers() const {
    std::vector<std::string> identifiers;
    for (const std::string& fileName : FileNames()) {
        std::string identifier = WithoutExtension(fileName);
        EraseAll(identifier, m_outputFileName);
        EraseAll(identifier, BackupSuffix);
        if (std::ranges::find(identifiers, identifier) == identifiers.end())
            identifiers.push_back(identifier);
    }
    return identifiers;
}

bool PQSaveMethodEncrypted::SaveData(FileType fileType, std::string_view content,
                                     const std::string& saveIdentifier) {
    constexpr int attempts = 5;
    const std::string bytes = m_cipher.Encrypt(content);
    for (int attempt = 0; attempt < attempts; ++attempt) {
        try {
            Files::WriteWhole(PathOf(fileType, saveIdentifier), bytes);
            return true;
        } catch (const FileError& error) {
            PQOutput::Breadcrumb(Format("Exception occurred during saving {0}", error.what()));
        }
        Resources::ReleaseUnused();
        PlatformUtils::ClearCache(); // the disk may be full
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
}

bool PQSaveMethodEncrypted::BackupData(const std::string& saveIdentifier) {
    try {
        const auto bytes = Files::ReadWhole(PathOf(FileType::Primary, saveIdentifier));
        if (bytes) Files::WriteWhole(PathOf(FileType::Backup, saveIdentifier), *bytes);
        return bytes.has_value();
    } catch (const FileError&) {
        return false;
    }
}

void PQSaveMethodEncrypted::WipeSaveFile(const std::string& saveIdentifier) {
    Files::Delete(PathOf(FileType::Primary, saveIdentifier));
    Files::Delete(PathOf(FileType::Backup, saveIdentifier));
}

void PQSaveMethodEncrypted::WipeAllSaveFiles() {
    for (const std::string& name : FileNames()) {
        try {
            Files::Delete(Files::DataFolder() + "/" + name);
        } catch (const FileError& error) {
            PQAssert::FailAndLogError(
                Format("PQSaveMethodEncrypted failed to delete a save file with the following exception{0}",
                       error.what()));
        }
    }
}

std::optional<std::string> PQSaveMethodEncrypted::LoadData(FileType fileType,
                                                           const std::string& saveIdentifier) const {
    try {
        const auto bytes = Files::ReadWhole(PathOf(fileType, saveIdentifier));
        if (!bytes || bytes->size() < Zephrun::SaveCipher::LengthSize) return {};
        return m_cipher.Decrypt(*bytes).value_or("");
    } catch (const FileError&) {
        return {};
    }
}

} // namespace Corvane
