#pragma once

#include "core/save/SaveCipher.h"
#include "core/unused/save/IPQSaveMethod.h"

namespace Corvane {

// Stores saves as encrypted files in the data folder. With the file name "save", the save "one" is stored in
// "saveone" and "saveone-backup". Every file whose name contains the file name is treated as a save, so
// choose a name that no other file contains.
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
    // Returns the file names of all saves and backups in the folder.
    std::vector<std::string> FileNames() const;

    Zephrun::SaveCipher m_cipher;
    std::string m_outputFileName;
};

} // namespace Corvane
