// MessageRegistration.h: how the stand-in server answers messages. Each feature has a file of them.
//
//     const MessageRegistration consume("Consume", [](ServerMessage& message) {
//         message.player.GetCard("medicine").value -= message.i.at(0);
//     });
//
// What has changed of the player goes into the reply by itself. A handler that throws has changed nothing: a ServerRefusal tells the
// client why, and anything else is logged and told as "Server refused".
#pragma once

#include <map>
#include <stdexcept>

#include "data/ZubJson.h"
#include "server/CardMessage.h"
#include "standin/ServerPlayer.h"
#include "standin/ServerRecords.h"

class StandIn;

/// Its text is what the client gets: one of the errors that ServerDataManager knows, perhaps with ":" and a detail. After "GracefulFail"
/// the game goes on, after all others it has to log in again.
class ServerRefusal : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// A request, and what becomes of it.
struct ServerMessage {
    const StandIn& server;
    std::string sender;   ///< a session, or else the profile of a player who isn't logged in, or "NewUser"
    ServerPlayer& player; ///< a copy, which is kept if the handler returns
    /// The same for what belongs to no single player: records.Get<Cartel>(id).members.push_back(player.id);
    ServerRecords::Changes records;
    CardMessage::Texts s; ///< like the two others, empty if the request has none
    CardMessage::Numbers i;
    CardMessage::Ids u;

    JsonValue::List lines = {}; ///< for the request itself, in the reply
    bool tellsAll = false;      ///< the reply has all of the player, whatever has changed
    /// What the player was given, as the reply tells it beside the cards themselves: first what was in no pack, then each pack.
    std::vector<std::vector<std::string>> rewards = {};
    std::map<std::string, ServerPlayer> others = {};

    void Reply(CardMessage::Texts texts, CardMessage::Numbers numbers = {});
    /// For a request that wants a record: a value that is described, or a JsonValue.
    template<class T>
    void ReplyRecord(const T& record)
    {
        ReplyText(ZubJson::ToJson(record, ZubJson::JsonLib::MapperJson));
    }

    /// Another player, of whom a copy is kept, too. What has changed of him he learns with his next reply.
    ServerPlayer& GetOther(const MetaID& id);

private:
    void ReplyText(std::string json);
};

class MessageRegistration
{
public:
    using Handler = void (*)(ServerMessage& message);
    /// Messages that anybody may send come before the login, and the server doesn't count them. Their player is empty: a handler that gives
    /// him an identifier has logged him in.
    enum class Sender { Player, Anybody };

    MessageRegistration(const char* type, Handler handler, Sender sender = Sender::Player);

    /// Null for one that the server doesn't know.
    static const MessageRegistration* Find(std::string_view type);

    const Handler handler;
    const Sender sender;
};
