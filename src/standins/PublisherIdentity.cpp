#include "standins/PublisherIdentity.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "platform/objects/Random.h"
#include "platform/text/Unicode.h"

namespace Zephrun {
namespace {

using namespace platform;

constexpr std::size_t tokenSize = 32;

// Returns the id or key that starts at the offset, or nullopt if the digits there are not valid.
std::optional<std::string> TokenAt(std::string_view text, std::size_t offset) {
    if (text.size() < offset + tokenSize) return {};
    const std::string_view token = text.substr(offset, tokenSize);
    if (token.find_first_not_of("0123456789abcdef") != token.npos) return {};
    return std::string(token);
}

std::string RandomToken() {
    std::string token = Random::Guid();
    std::erase(token, '-');
    return token;
}

// Returns the stored id if it has a save, otherwise the id of the newest save. Backups and damaged saves
// count too. Without any save, the stored id is kept.
std::optional<std::string> IdWithSave(const std::optional<std::string>& storedId) {
    const std::string folder = Files::DataFolder();
    std::optional<std::string> newestId;
    DateTime newestTime;
    try {
        for (const std::string& name : Files::List(folder)) {
            const std::optional<std::string> id = TokenAt(name, 0);
            if (!id || !name.starts_with(*id + "save")) continue;
            if (id == storedId) return id;
            const DateTime time = Files::LastWriteTime(folder + "/" + name);
            if (newestId && time <= newestTime) continue;
            newestId = id;
            newestTime = time;
        }
    } catch (const FileError& error) {
        Console::LogError(error.what());
    }
    return newestId ? newestId : storedId;
}

} // namespace

PublisherIdentity PublisherIdentity::LoadOrCreate() {
    const std::string path = Files::DataFolder() + "/publisher-identity";
    std::optional<std::string> content;
    bool mayOverwrite = true;
    try {
        content = Files::ReadText(path);
    } catch (const FileError& error) {
        Console::LogError(error.what());
        mayOverwrite = false; // the error may be temporary
    }

    const std::string_view stored = content ? Trim(*content) : std::string_view();
    const std::optional<std::string> storedId = TokenAt(stored, 0);
    const std::optional<std::string> id = IdWithSave(storedId);
    if (id != storedId)
        Console::LogError(path + " is damaged or missing: the player's id is recovered from the save's name");
    else if (content && !id)
        Console::LogError(path + " is damaged: the player starts with a new identity");

    PublisherIdentity identity{id.value_or(RandomToken()),
                               TokenAt(stored, tokenSize).value_or(RandomToken())};
    try {
        const std::string repaired = identity.m_id + identity.m_key;
        if (mayOverwrite && repaired != stored) Files::WriteWhole(path, repaired, Files::Access::OwnerOnly);
    } catch (const FileError& error) {
        Console::LogError(error.what());
    }
    return identity;
}

} // namespace Zephrun
