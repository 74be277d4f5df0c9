#pragma once

#include "core/save/PQPropertyStore.h"

namespace Corvane {

// Where the plain texts of several saves are kept, each under its identifier.
class IPQSaveMethod {
public:
    using FileType = Zephrun::PQPropertyStore::FileType;

    virtual ~IPQSaveMethod() = default;

    // Rises with every write. None when it cannot be told.
    virtual std::optional<int64_t> TryGetSaveVersion(const std::string& saveIdentifier) const = 0;
    virtual std::vector<std::string> GetAllSaveIdentifiers() const = 0;
    // False when the text could not be written, or copied to the backup.
    virtual bool SaveData(FileType fileType, std::string_view content, const std::string& saveIdentifier) = 0;
    virtual bool BackupData(const std::string& saveIdentifier) = 0;
    virtual void WipeSaveFile(const std::string& saveIdentifier) = 0;
    virtual void WipeAllSaveFiles() = 0;
    // None when it is missing or damaged.
    virtual std::optional<std::string> LoadData(FileType fileType,
                                                const std::string& saveIdentifier) const = 0;
};

} // namespace Corvane
