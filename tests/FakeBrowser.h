#pragma once

#include "platform/files/Files.h"
#include "tests/TestFolder.h"

#include <thread>

// The desktop opens links with the program xdg-open. This puts a fake one on the PATH, which only writes down
// the address.
class FakeBrowser {
public:
    FakeBrowser() {
        const std::string program = m_folder / "xdg-open";
        // The file appears with its whole content.
        platform::Files::WriteWhole(
            program, "#!/bin/sh\ncd \"${0%/*}\" && printf %s \"$1\" >part && mv part address\n");
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        setenv("PATH", (m_folder.Path() + ":" + m_path).c_str(), true);
    }
    ~FakeBrowser() { setenv("PATH", m_path.c_str(), true); }

    // Waits for the next address.
    std::string TakeAddress() {
        using platform::Files;
        const std::string file = m_folder / "address";
        for (int i = 0; i < 5000 && !Files::Exists(file); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const std::string address = Files::ReadText(file).value_or("nothing");
        Files::Delete(file);
        return address;
    }

private:
    const std::string m_path = std::getenv("PATH");
    const TestFolder m_folder;
};
