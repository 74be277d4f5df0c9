#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Zephrun {

struct BXSocialUser;

// Looks up users of the social networks: the player and their friends. The callbacks are called in a later
// frame, when the object that asked may no longer exist, so they must hold it as a Ref. An unknown id is left
// out of a list; for a single id, the callback receives nothing.
class SocialUtils {
public:
    using Profile = std::shared_ptr<const BXSocialUser>;

    static void GetUserProfiles(std::vector<std::string> ids,
                                std::function<void(const std::vector<Profile>&)> callback);
    static void GetUserProfile(std::string id, std::function<void(const Profile&)> callback);
    static void GetUsernames(std::vector<std::string> ids,
                             std::function<void(const std::vector<std::string>&)> callback);
    static void GetUsername(std::string id, std::function<void(const std::optional<std::string>&)> callback);
};

} // namespace Zephrun
