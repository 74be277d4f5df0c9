#pragma once

#include "core/Platform.h"

#include <functional>

namespace Zephrun {

// Posts JSON to the publisher's services.
class ZnRequestHttpApi : public Component {
    REFLECTED
public:
    // Receives whether the service accepted the request, and its answer. Without a connection, the callback
    // reports the failure of each of up to three attempts, and may then still report a success.
    using Callback = std::function<void(bool isSuccess, const std::string& answer)>;

    void RequestHttpPost(Callback callback, const std::string& url, const std::string& body);

private:
    Routine IERequestHttpPost(Callback callback, std::string url, std::string body, int attempt);
};

} // namespace Zephrun
