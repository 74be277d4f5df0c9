#include "core/unused/device/SocialUtils.h"

#include "core/routines/PQCoroutine.h"
#include "server/friends/BXPluginSocial.h"

namespace Zephrun {

namespace {

using Profiles = std::vector<SocialUtils::Profile>;

Routine LoadUsers(std::vector<std::string> ids, std::function<void(const Profiles&)> callback) {
    co_await NextFrame();
    BXPluginSocial::Users users = BXPluginSocial::Friends();
    if (const std::shared_ptr<BXSocialUser> me = BXPluginSocial::Me()) users.push_back(me);
    Profiles profiles;
    for (const std::string& id : ids) {
        const auto user = std::ranges::find(users, id, &BXSocialUser::id);
        if (user != users.end()) profiles.push_back(*user);
    }
    callback(profiles);
}

} // namespace

void SocialUtils::GetUserProfiles(std::vector<std::string> ids,
                                  std::function<void(const Profiles&)> callback) {
    PQCoroutine::Instance().StartRoutine(LoadUsers(std::move(ids), std::move(callback)));
}

void SocialUtils::GetUserProfile(std::string id, std::function<void(const Profile&)> callback) {
    GetUserProfiles({std::move(id)}, [callback = std::move(callback)](const Profiles& profiles) {
        callback(profiles.empty() ? nullptr : profiles.front());
    });
}

void SocialUtils::GetUsernames(std::vector<std::string> ids,
                               std::function<void(const std::vector<std::string>&)> callback) {
    GetUserProfiles(std::move(ids), [callback = std::move(callback)](const Profiles& profiles) {
        std::vector<std::string> names;
        for (const Profile& profile : profiles) names.push_back(profile->name);
        callback(names);
    });
}

void SocialUtils::GetUsername(std::string id,
                              std::function<void(const std::optional<std::string>&)> callback) {
    GetUserProfile(std::move(id), [callback = std::move(callback)](const Profile& profile) {
        callback(profile ? std::optional(profile->name) : std::nullopt);
    });
}

} // namespace Zephrun
