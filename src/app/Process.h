#pragma once

namespace Zephrun {

// Sets up what the whole process shares. Call it at the start of `main`, before the first thread and the
// first open file.
void PrepareProcess();

} // namespace Zephrun
