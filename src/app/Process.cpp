#include "app/Process.h"

#include "platform/files/Files.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>

namespace Zephrun {
namespace {

// A launcher may start the game with closed standard streams. The next file or socket would get one of their
// numbers, and whatever is printed would end up in it.
void OpenMissingStreams() {
    int file = 0;
    while (file >= 0 && file <= STDERR_FILENO) file = open("/dev/null", O_RDWR);
    if (file >= 0) close(file);
}

// All variables for the libraries are set here. Later, another thread may be reading the environment, which
// has no lock.
void SetEnvironment() {
    const auto setDefault = [](const char* name, const std::string& value) {
        setenv(name, value.c_str(), /*overwrite*/ 0);
    };
    // The game reports a missing device in one sentence. The libraries would add their own messages.
    setDefault("LIBGL_DEBUG", "quiet");
    setDefault("EGL_LOG_LEVEL", "fatal");
    setDefault("ALSOFT_LOGLEVEL", "0");
    // Outside a desktop session, SDL would start a message bus.
    if (!std::getenv("XDG_RUNTIME_DIR")) setDefault("DBUS_SESSION_BUS_ADDRESS", "disabled:");
    // X11 keeps its table of key combinations there, instead of parsing a large text at each start.
    setDefault("XCOMPOSECACHE", platform::Files::TemporaryFolder());
}

} // namespace

void PrepareProcess() {
    OpenMissingStreams();
    std::signal(SIGPIPE, SIG_IGN); // what the game prints may go to a program that has ended
    SetEnvironment();
}

} // namespace Zephrun
