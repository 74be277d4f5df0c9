#include "standins/server/ServerContent.h"

#include "platform/crypto/Crc32.h"
#include "platform/data/DataFile.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "shell/CharacterDefines.h"
#include "store/events/TeamSnapshot.h"

namespace Zephrun {

using namespace platform;

namespace {

PlayerSnapshot ReadTeam(const DataFile& file, pugi::xml_node player) {
    std::vector<CharacterDefines::Type> team;
    std::string_view names = player.attribute("team").value();
    while (team.size() < TeamSnapshot::MAX_SLOTS && !names.empty()) {
        const std::string_view name = TakeToken(names, ',');
        team.push_back(CharacterDefines::GetCharacterTypeFromString(name));
        if (team.back() == CharacterDefines::Type::None)
            file.Fail(player, Format("\"{0}\" is no character", name));
    }
    return ServerContent::PackTeam(team, player.attribute("level").as_float(1),
                                   player.attribute("teamLevel").as_int());
}

MessageItem ReadMessage(pugi::xml_node message) {
    MessageItem item;
    item.m_messageType = MessageItem::Admin;
    item.m_messageFlags = MessageItem::IsLocalised;
    item.m_messageCaption = message.attribute("caption").value();
    item.m_messageBody = message.attribute("body").value();
    if (const pugi::xml_attribute product = message.attribute("product"))
        item.m_giftProductId = product.value();
    item.m_giftQuantity = message.attribute("quantity").as_int();
    return item;
}

} // namespace

PlayerSnapshot ServerContent::PackTeam(const std::vector<CharacterDefines::Type>& team, float level,
                                       int32_t characterLevel) {
    using Field = TeamSnapshot::BitPack::Field;
    TeamSnapshot::BitPackBuffer buffer(TeamSnapshot::format1, 0, 0);
    buffer.write(Field::Version, 1);
    buffer.write(Field::Level, static_cast<int32_t>(std::lround((level - 1) * 10)));
    for (std::size_t slot = 0; slot < team.size(); ++slot) {
        const auto at = [slot](Field first) {
            return static_cast<Field>(static_cast<std::size_t>(first) + slot);
        };
        buffer.write(at(Field::CharacterSlot0), static_cast<int32_t>(team[slot]));
        buffer.write(at(Field::CharacterSlotLevel0), characterLevel);
    }
    PlayerSnapshot snapshot;
    snapshot.m_playerData1 = buffer.Data()[0];
    snapshot.m_playerData2 = buffer.Data()[1];
    return snapshot;
}

ServerContent ServerContent::Read(const std::string& path, const std::string& eventsPath) {
    ServerContent content;
    for (const std::string& file : {path, eventsPath})
        if (!file.empty()) content.Add(file);
    if (!content.LiveStrings.empty()) content.LiveStringsHash = ToText(Crc32(content.LiveStringsHash), "X8");
    return content;
}

void ServerContent::Add(const std::string& path) {
    const DataFile file(path);
    for (const pugi::xml_node node : file.Root().children()) {
        const std::string_view kind = node.name();
        if (kind == "player") {
            Players.push_back({node.attribute("id").as_llong(), node.attribute("code").value(),
                               node.attribute("social").value(), node.attribute("name").value(),
                               node.attribute("score").as_llong(), node.attribute("rank").as_int(),
                               ReadTeam(file, node)});
        } else if (kind == "message") {
            Messages.push_back({node.attribute("key").value(), ReadMessage(node)});
        } else if (kind == "refusedWord") {
            RefusedWords.emplace_back(node.attribute("text").value());
        } else if (kind == "liveString") {
            LiveStringEntry entry;
            entry.m_k = node.attribute("name").value();
            entry.m_v = node.attribute("text").value();
            LiveStringsHash += entry.m_k + "=" + entry.m_v + "\n";
            LiveStrings.push_back(std::move(entry));
        } else if (kind == "abTest") {
            Cohort = node.attribute("cohort").value();
            ABTest = node.child_value();
        } else if (kind == "giftCode") {
            std::vector<Reward>& rewards = GiftCodes[ToUpper(node.attribute("code").value())];
            for (const pugi::xml_node reward : node.children("reward"))
                rewards.push_back({reward.attribute("item").value(), reward.attribute("count").value()});
        } else if (kind == "event") {
            Events.Read(file, node);
        } else {
            file.Fail(node, Format("The server has no content of the kind \"{0}\"", kind));
        }
    }
}

} // namespace Zephrun
