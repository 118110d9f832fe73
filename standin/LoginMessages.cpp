// How players come in.
#include "server/GlobalVersion.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/StandIn.h"

namespace
{

// The replies of both logins below carry this beside the ids.
constexpr std::int32_t firstNumber = 1; ///< of a session's requests
constexpr std::int32_t isNotLinked = 1; ///< to an account of the platform's game services, which there aren't here

const MessageRegistration connect("Connect", [](ServerMessage&) {}, MessageRegistration::Sender::Anybody);

const MessageRegistration createProfile(
    "CreateProfile2",
    [](ServerMessage& message) {
        ServerPlayer& player = message.player;
        // Assigning the template replaces the whole player, so Begin and the ratings have to come
        // after it or they would be lost.
        player = FromJsonFile<ServerPlayer>(message.server.GetContent() / "server/NewPlayer.json", {.handWritten = true});
        player.Begin(MakeServerId(), message.server.GetTime());
        CardRules(message, player).AddUpRatings();
        message.Reply({player.id, player.session, player.secret, player.id}, {firstNumber, isNotLinked});
    },
    MessageRegistration::Sender::Anybody);

const MessageRegistration logIn(
    "LogIn2",
    [](ServerMessage& message) {
        // Nobody is logged in yet, so the sender here is the profile's id and not a session.
        const ServerPlayer* known = message.server.GetPlayers().Find(message.sender);
        if (!known)
            throw ServerRefusal("ForceNewProfile");
        // A wrong secret isn't a ServerRefusal: it is logged, and the client only learns that the
        // server refused.
        if (message.u.at(0).Text() != known->secret)
            throw std::invalid_argument("The secret is that of another player.");
        known->RefuseIfBanned(message.server.GetTime());
        // The handler works on a copy of the stored player. The new session takes the place of the
        // old one once the handler has returned.
        message.player = *known;
        message.player.session = MakeServerId();
        message.player.hotTweak.clear();
        message.Reply({message.player.session, known->id}, {firstNumber, isNotLinked});
    },
    MessageRegistration::Sender::Anybody);

const MessageRegistration
    queryAccount("QueryGameCentre", [](ServerMessage& message) { message.Reply({}, {isNotLinked}); }, MessageRegistration::Sender::Anybody);

const MessageRegistration sendHotTweak("HotTweak", [](ServerMessage& message) {
    message.player.hotTweak.clear();
    const std::string name = GlobalVersion::HotTweakFileName();
    // If the file is missing, value() throws, and the clearing above is dropped with the rest of
    // the copy.
    message.ReplyRecord(JsonValue::Parse(message.server.ReadDataFile(message.server.GetData(), name).value(), name));
});

const MessageRegistration profile("Profile", [](ServerMessage& message) {
    JsonMembers& profile = message.player.profile;
    // Without a role for that id, the profile stays as it was.
    if (const auto role = message.server.FindRole(profile["AdminID"].As<std::string>()))
        profile["NGC4826"] = *role;
    message.tellsAll = true;
});

} // namespace
