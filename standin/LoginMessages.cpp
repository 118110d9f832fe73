// How players come in, and what the server keeps of their devices.
#include <random>

#include "server/ServerTime.h"
#include "standin/MessageRegistration.h"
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
        player.profile["InviteID"] = player.id.substr(0, 8);
        player.profile["AdminID"] = player.id.substr(0, 8);
        ServerTime(message.server.GetTime()).ToJson(player.profile["FirstLogin"]);
        std::random_device random;
        JsonValue::List numbers; // From 0 to 100: by them experiments tell players apart.
        for (int i = 0; i < 4; ++i)
            numbers.push_back(random() * (100 * 0x1p-32));
        player.profile["ABRnds"] = std::move(numbers);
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
        message.player = *known;
        message.player.session = MakeServerId();
        message.Reply({message.player.session, known->id}, {firstNumber, isNotLinked});
    },
    MessageRegistration::Sender::Anybody);

const MessageRegistration
    queryAccount("QueryGameCentre", [](ServerMessage& message) { message.Reply({}, {isNotLinked}); }, MessageRegistration::Sender::Anybody);

const MessageRegistration profile("Profile", [](ServerMessage& message) { message.tellsAll = true; });

/// Texts that mean something to the client alone, each with the number of its place.
const MessageRegistration setClientData("SetClientData2", [](ServerMessage& message) {
    std::vector<std::string>& texts = message.player.GetCard("miscClientData").genericStringA;
    for (std::size_t k = 0; k < message.i.size(); ++k) {
        const auto place = static_cast<std::size_t>(message.i[k]);
        if (place >= 100)
            throw std::out_of_range("There is no such place for a text.");
        texts.resize(std::max(texts.size(), place + 1));
        texts[place] = message.s.at(k);
    }
});

const MessageRegistration changeLanguage("ProfileLanguageChange", [](ServerMessage& message) {
    message.player.profile["Language"] = JsonValue::Parse(message.s.at(0));
});

const MessageRegistration registerNotifications("RegisterNotificationsFB", [](ServerMessage& message) {
    message.player.profile["PushFBaseID"] = message.s.at(0);
    message.player.profile["PushNotifs"] = message.i.at(0);
    message.player.profile["UtcOffset"] = message.i.at(1);
});

} // namespace
