// How players come in.
#include <random>

#include "server/GlobalVersion.h"
#include "server/MetaUTF8String.h"
#include "server/ServerTime.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/StandIn.h"

namespace
{

constexpr std::int32_t firstNumber = 1; ///< of a session's requests
constexpr std::int32_t isNotLinked = 1; ///< to an account of the platform's game services, which there aren't here

const MessageRegistration connect("Connect", [](ServerMessage&) {}, MessageRegistration::Sender::Anybody);

const MessageRegistration createProfile(
    "CreateProfile2",
    [](ServerMessage& message) {
        ServerPlayer& player = message.player;
        player = FromJsonFile<ServerPlayer>(message.server.GetContent() / "server/NewPlayer.json", {.handWritten = true});
        player.id = MakeServerId();
        player.secret = MakeServerId();
        player.session = MakeServerId();
        for (MetaCard& card : player.cards)
            card.iID = MetaID(MakeServerId());
        player.profile["Name"] = MetaUTF8String::Encode(player.profile["Name"].As<std::string>());
        player.profile["InviteID"] = player.id.substr(0, 8);
        player.profile["AdminID"] = player.id.substr(0, 8);
        ServerTime(message.server.GetTime()).ToJson(player.profile["FirstLogin"]);
        std::random_device random;
        JsonValue::List numbers; // From 0 to 100: by them experiments tell players apart.
        for (int i = 0; i < 4; ++i)
            numbers.push_back(random() * (100 * 0x1p-32));
        player.profile["ABRnds"] = std::move(numbers);
        CardRules(message, player).AddUpRatings();
        message.Reply({player.id, player.session, player.secret, player.id}, {firstNumber, isNotLinked});
    },
    MessageRegistration::Sender::Anybody);

const MessageRegistration logIn(
    "LogIn2",
    [](ServerMessage& message) {
        const ServerPlayer* known = message.server.GetPlayers().Find(message.sender);
        if (!known)
            throw ServerRefusal("ForceNewProfile");
        if (message.u.at(0).Text() != known->secret)
            throw std::invalid_argument("The secret is that of another player.");
        known->RefuseIfBanned(message.server.GetTime());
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
    message.ReplyRecord(JsonValue::Parse(message.server.ReadDataFile(message.server.GetData(), name).value(), name));
});

const MessageRegistration profile("Profile", [](ServerMessage& message) {
    JsonMembers& profile = message.player.profile;
    if (const auto role = message.server.FindRole(profile["AdminID"].As<std::string>()))
        profile["NGC4826"] = *role;
    message.tellsAll = true;
});

} // namespace
