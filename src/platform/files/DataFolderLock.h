#pragma once

namespace platform {

// Keeps other instances of the game out of Files::DataFolder(), where they would overwrite each other's
// saves. The lock is released when this object is destroyed or the process dies.
class DataFolderLock {
public:
    // Throws a FileError with a message for the player if the folder is already locked. A folder that is
    // missing or does not support locks stays unlocked, so that the player can still play.
    DataFolderLock();
    ~DataFolderLock();
    DataFolderLock(const DataFolderLock&) = delete;
    DataFolderLock& operator=(const DataFolderLock&) = delete;

private:
    int m_descriptor = -1;
};

} // namespace platform
