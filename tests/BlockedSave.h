#pragma once

#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"

// While this exists, the game cannot write its save, as on a full disk.
class BlockedSave {
public:
    BlockedSave() {
        platform::Files::Rename(m_path, m_path + "-aside");
        platform::Files::MakeFolder(m_path); // which no file can replace
    }
    ~BlockedSave() {
        std::filesystem::remove(m_path);
        platform::Files::Rename(m_path + "-aside", m_path);
    }
    BlockedSave(const BlockedSave&) = delete;

private:
    const std::string m_path =
        Zephrun::PQPropertyStore::GetFilePath(Zephrun::PQPropertyStore::FileType::Primary);
};
