#pragma once

#include "core/save/PQPropertyStore.h"

namespace Corvane {

// A storage back end. It holds the plain text of several saves, each under its own identifier.
class IPQSaveMethod {
public:
    using FileType = Zephrun::PQPropertyStore::FileType;

    virtual ~IPQSaveMethod() = default;

    // The version increases with every write. Returns nullopt if it is unknown.
    virtual std::optional<int64_t> TryGetSaveVersion(const std::string& saveIdentifier) const = 0;
    virtual std::vector<std::string> GetAllSaveIdentifiers() const = 0;
    // These return false if the file could not be written.
    virtual bool SaveData(FileType fileType, std::string_view content, const std::string& saveIdentifier) = 0;
    virtual bool BackupData(const std::string& saveIdentifier) = 0;
    virtual void WipeSaveFile(const std::string& saveIdentifier) = 0;
    virtual void WipeAllSaveFiles() = 0;
    // Returns nullopt if the file is missing or cannot be read, and an empty text if it cannot be decrypted.
    virtual std::optional<std::string> LoadData(FileType fileType,
                                                const std::string& saveIdentifier) const = 0;
};

} // namespace Corvane
