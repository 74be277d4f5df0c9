#pragma once

#include <functional>
#include <string>

namespace Zephrun {

// Asks the publisher to delete the player's account, and keeps the answer.
class MarovoCancelAccountData {
public:
    using ResultAction = std::function<void(bool isSuccess)>;

    void CancelAccountData(ResultAction callback);
    // Receives the SDK's answer. Anything but the code 0 is a failure.
    void CancelAccountDataCallback(const std::string& message);

    bool IsSuccess = false;

private:
    ResultAction AccountDataResult; // waits for the answer
};

} // namespace Zephrun
