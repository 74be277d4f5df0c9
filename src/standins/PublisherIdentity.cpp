#include "standins/PublisherIdentity.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "platform/objects/Random.h"
#include "platform/text/Unicode.h"

#include <algorithm>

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

// Returns the ids that have a save, the most recently written first. Backups and damaged saves count too.
std::vector<std::string> IdsWithSave() {
    const std::string folder = Files::DataFolder();
    std::vector<std::string> names = Files::List(folder);
    std::erase_if(names, [](const std::string& name) {
        return !TokenAt(name, 0) || !name.substr(tokenSize).starts_with("save");
    });
    std::ranges::stable_sort(names, std::greater(), [&](const std::string& name) {
        return Files::LastWriteTime(folder + "/" + name);
    });
    for (std::string& name : names) name.resize(tokenSize);
    return names;
}

// Two random ids share about two digits, so a match of half of them is the same id with some damage.
bool Resembles(std::string_view stored, std::string_view id) {
    std::size_t equalDigits = 0;
    for (std::size_t i = 0; i < std::min(stored.size(), id.size()); ++i) equalDigits += stored[i] == id[i];
    return equalDigits >= tokenSize / 2;
}

// Returns the player's id, given the content of the identity file, or nullopt for a new player.
std::optional<std::string> ChooseId(std::string_view stored, const std::vector<std::string>& idsWithSave) {
    const std::optional<std::string> storedId = TokenAt(stored, 0);
    if (std::ranges::find(idsWithSave, storedId) != idsWithSave.end()) return storedId;
    for (const std::string& id : idsWithSave) {
        if (Resembles(stored, id)) return id;
    }
    // An intact id has no save after the player has deleted it. Any other save belongs to another account.
    const bool isIntact = storedId && stored.size() == 2 * tokenSize;
    if (isIntact || idsWithSave.empty()) return storedId;
    return idsWithSave.front();
}

} // namespace

PublisherIdentity PublisherIdentity::LoadOrCreate() {
    const std::string path = Files::DataFolder() + "/publisher-identity";
    std::optional<std::string> content;
    std::vector<std::string> idsWithSave;
    // An I/O error may be temporary, so the next start must find the file as it is.
    bool mayOverwrite = true;
    try {
        content = Files::ReadText(path);
    } catch (const FileError& error) {
        Console::LogError(error.what());
        mayOverwrite = false;
    }
    try {
        idsWithSave = IdsWithSave();
    } catch (const FileError& error) {
        Console::LogError(error.what());
        if (content) mayOverwrite = false;
    }

    const std::string_view stored = content ? Trim(*content) : std::string_view();
    const std::optional<std::string> storedId = TokenAt(stored, 0);
    const std::optional<std::string> id = ChooseId(stored, idsWithSave);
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
