// MessageRegistration.h: how the stand-in server answers messages. Each feature has a file of them.
//
//     const MessageRegistration consume("Consume", [](ServerMessage& message) {
//         message.player.GetCard("medicine").value -= message.i.at(0);
//     });
//
// What has changed of the player goes into the reply by itself. A handler that throws has changed nothing: Declined("Too dear") tells the
// client why, and anything but a ServerRefusal is logged and told as "Server refused".
#pragma once

#include <map>
#include <stdexcept>

#include "data/ZubJson.h"
#include "server/CardMessage.h"
#include "standin/ServerRecords.h"
#include "standin/players/ServerPlayer.h"

class StandIn;

/// Its text is what the client gets: one of the errors that ServerDataManager knows, perhaps with ":" and a detail. After
/// those that IsDecline knows the game goes on, after all others it has to log in again.
class ServerRefusal : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// For what the player can't do: only this request has failed, and his game goes on.
class Declined : public ServerRefusal
{
public:
    explicit Declined(const std::string& reason) : ServerRefusal("GracefulFail:" + reason) {}
};

/// A request, and what becomes of it.
struct ServerMessage {
    const StandIn& server;
    std::string sender;   ///< a session, or else the profile of a player who isn't logged in, or "NewUser"
    ServerPlayer& player; ///< a copy, which is kept if the handler returns
    /// What a feature keeps, of a player by his public id: records.Get<PostBox>(player.publicID).messages.clear();
    ServerRecords::Changes records;
    CardMessage::Texts s; ///< like the two others, empty if the request has none
    CardMessage::Numbers i;
    CardMessage::Ids u;

    JsonValue::List lines = {}; ///< for the request itself, in the reply
    bool tellsAll = false;      ///< the reply has all of the player, whatever has changed
    bool isSale = false;        ///< what it brings was paid for: it counts on no board and in no event
    /// What the player was given, as the reply tells it beside the cards themselves: first what was in no pack, then each pack.
    std::vector<std::vector<std::string>> rewards = {};
    std::map<std::string, ServerPlayer> others = {}; ///< by the ids by which they log in

    void Reply(CardMessage::Texts texts, CardMessage::Numbers numbers = {});
    /// For a request that wants a record: a value that is described, or a JsonValue.
    template<class T>
    void ReplyRecord(const T& record)
    {
        ReplyText(ZubJson::ToJson(record, ZubJson::JsonLib::MapperJson));
    }

    /// A line for the whole game and not for the request alone. Most kinds have a record in "D", which AddRecord writes.
    void AddLine(MetaMessageResponseID kind, const char* member, JsonValue value);
    template<class T>
    void AddRecord(MetaMessageResponseID kind, const T& record)
    {
        AddLine(kind, "D", ZubJson::ToJson(record, ZubJson::JsonLib::MapperJson));
    }

    /// Another player, by his public id. Of him a copy is kept, too, and what has changed he learns with his next reply. Throws a
    /// ServerRefusal if there is none.
    ServerPlayer& GetOther(const MetaID& id);
    /// That player as the message has changed him so far.
    const ServerPlayer& GetPresent(const ServerPlayer& known) const;
    /// Throws a ServerRefusal if nobody has that public id.
    void CheckPlayer(const std::string& publicID) const;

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
    /// Of all messages.
    static std::vector<std::string> GetTypes();

    const Handler handler;
    const Sender sender;
};
