#include "platform/files/DataFolderLock.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace platform {

// Locking the folder itself needs no write permission and leaves no lock file behind.
DataFolderLock::DataFolderLock() {
    const std::string folder = Files::DataFolder();
    m_descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (m_descriptor < 0 || flock(m_descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(m_descriptor);
    throw FileError("The game is already running with the data folder " + folder + "; close it first.");
}

DataFolderLock::~DataFolderLock() {
    if (m_descriptor >= 0) close(m_descriptor);
}

} // namespace platform
