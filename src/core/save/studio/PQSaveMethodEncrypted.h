#pragma once

#include "core/save/SaveCipher.h"
#include "core/save/studio/IPQSaveMethod.h"

namespace Corvane {

// Enciphered files in the data folder: "saveone" and "saveone-backup" for the save "one" of the output file
// name "save". Every file whose name contains that name counts as such a save, so it must be like no other.
class PQSaveMethodEncrypted : public IPQSaveMethod {
public:
    static constexpr std::string_view BackupSuffix = "-backup";

    PQSaveMethodEncrypted(std::string_view key, std::string fileName);

    std::optional<int64_t> TryGetSaveVersion(const std::string& saveIdentifier) const override;
    std::vector<std::string> GetAllSaveIdentifiers() const override;
    bool SaveData(FileType fileType, std::string_view content, const std::string& saveIdentifier) override;
    bool BackupData(const std::string& saveIdentifier) override;
    void WipeSaveFile(const std::string& saveIdentifier) override;
    void WipeAllSaveFiles() override;
    std::optional<std::string> LoadData(FileType fileType, const std::string& saveIdentifier) const override;

private:
    std::string PathOf(FileType fileType, const std::string& saveIdentifier) const;
    // The names of all saves and backups in the folder.
    std::vector<std::string> FileNames() const;

    Zephrun::SaveCipher m_cipher;
    std::string m_outputFileName;
};

} // namespace Corvane
