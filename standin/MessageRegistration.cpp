/*
 * Keeps the table from message types to handlers, and the means by which handlers build a reply
 * and reach other players. Registrations are static objects that enter themselves when
 * constructed, and Find looks them up later. Reply lines gather in the message, as do the copies
 * of changed players.
 */
#include "standin/MessageRegistration.h"

#include "standin/StandIn.h"

namespace
{

std::map<std::string_view, const MessageRegistration*>& GetRegistrations()
{
    // Made at first use, since the registrations of other files may be constructed before this
    // file's statics.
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

void ServerMessage::AddLine(MetaMessageResponseID kind, const char* member, JsonValue value)
{
    lines.push_back(JsonValue::Members{{"CID", static_cast<int>(kind)}, {member, std::move(value)}});
}

const ServerPlayer& ServerMessage::GetPresent(const ServerPlayer& known) const
{
    const auto other = others.find(known.id);
    // The sender's copy goes first, then a copy from GetOther, then the stored player.
    return known.id == player.id ? player : other == others.end() ? known : other->second;
}

ServerPlayer& ServerMessage::GetOther(const MetaID& id)
{
    CheckPlayer(id.Text());
    // A second copy of the sender would hold changes apart from his own.
    if (id.Text() == player.publicID)
        return player;
    // CheckPlayer has made sure that this isn't null.
    const ServerPlayer& other = *server.GetPlayers().FindPublic(id.Text());
    // An existing copy is kept, with what earlier calls changed.
    return others.try_emplace(other.id, other).first->second;
}

void ServerMessage::CheckPlayer(const std::string& publicID) const
{
    if (publicID.empty() || (publicID != player.publicID && !server.GetPlayers().FindPublic(publicID)))
        throw Declined("There is no such player");
}

MessageRegistration::MessageRegistration(const char* type, Handler handler, Sender sender) : handler(handler), sender(sender)
{
    // The table keeps the pointer and a view of the type, so both must outlive it.
    GetRegistrations()[type] = this;
}

const MessageRegistration* MessageRegistration::Find(std::string_view type)
{
    const auto registration = GetRegistrations().find(type);
    return registration == GetRegistrations().end() ? nullptr : registration->second;
}

std::vector<std::string> MessageRegistration::GetTypes()
{
    std::vector<std::string> types;
    for (const auto& [type, registration] : GetRegistrations())
        types.emplace_back(type);
    return types;
}
