#include "standin/MessageRegistration.h"

#include "standin/StandIn.h"

namespace
{

std::map<std::string_view, const MessageRegistration*>& GetRegistrations()
{
    static std::map<std::string_view, const MessageRegistration*> registrations;
    return registrations;
}

} // namespace

void ServerMessage::Reply(CardMessage::Texts texts, CardMessage::Numbers numbers)
{
    lines.push_back(JsonValue::Members{
        {"CID", static_cast<int>(MetaMessageResponseID::ResponseGeneric)},
        {"S", JsonValue::List(texts.begin(), texts.end())},
        {"I", JsonValue::List(numbers.begin(), numbers.end())},
    });
}

void ServerMessage::ReplyText(std::string json)
{
    lines.push_back(JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseGeneric)}, {"D", std::move(json)}});
}

ServerPlayer& ServerMessage::GetOther(const MetaID& id)
{
    if (id.Text() == player.id)
        return player;
    const ServerPlayer* other = server.GetPlayers().Find(id.Text());
    if (!other)
        throw ServerRefusal("GracefulFail:There is no such player");
    return others.try_emplace(id.Text(), *other).first->second;
}

MessageRegistration::MessageRegistration(const char* type, Handler handler, Sender sender) : handler(handler), sender(sender)
{
    GetRegistrations()[type] = this;
}

const MessageRegistration* MessageRegistration::Find(std::string_view type)
{
    const auto registration = GetRegistrations().find(type);
    return registration == GetRegistrations().end() ? nullptr : registration->second;
}
