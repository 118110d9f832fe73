// How players come in.
#include "server/GlobalVersion.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/DataTimes.h"
#include "standin/StandIn.h"
#include "standin/messages/PlayerEvents.h"
#include "standin/players/ServerAccount.h"

using Permutation = ServerAccount::Permutation;

namespace
{

// Lets players in: finds or makes a profile, opens a session for it, and answers with what the
// game needs to go on. CreateProfile2 gives back the profile that an account owns already, or
// makes a new one and links it. LogIn2 takes a player whose id and secret the game has kept. Known
// players pass through BeginSession in both, which puts a copy of the profile with a fresh session
// into the message. Profile then tells the other parts of the server that the player has come in.
constexpr std::int32_t firstNumber = 1;        ///< of a session's requests
constexpr std::int32_t isNew = 1, isKnown = 0; ///< whether the profile was made for this login

/// From now on nobody else can log in with the session that the player had.
void BeginSession(ServerMessage& message, const ServerPlayer& known)
{
    // Comes first, so that a banned player gets no new session.
    known.RefuseIfBanned(message.server.GetTime());
    message.player = known;
    message.player.session = MakeServerId();
    // Fits the firstNumber of the replies: the requests of the new session are counted from 1
    // again.
    message.player.lastNumber = 0;
    message.player.hotTweak.clear();
    if (!message.player.profile.contains("Random2")) // As those of earlier versions.
        message.player.ChooseSample();
}

const MessageRegistration connect("Connect", [](ServerMessage&) {}, MessageRegistration::Sender::Anybody);

const MessageRegistration createProfile(
    "CreateProfile2",
    [](ServerMessage& message) {
        ServerPlayer& player = message.player;
        const std::string account = ServerAccount::GetID(message, message.s.at(4), message.s.at(5));
        // An account that has a profile gets that one back, so the same account doesn't end up
        // with two.
        if (const ServerPlayer* owner = ServerAccount::FindOwner(message, account)) {
            BeginSession(message, *owner);
            message.Reply({player.id, player.session, player.secret, player.publicID}, {firstNumber, isKnown});
            return;
        }
        // Begin has to come before the link and the reply, which both need the ids of the new
        // player.
        player = ReadWithTimes<ServerPlayer>(message.server.GetContent() / "server/NewPlayer.json", message.server.GetTime());
        player.Begin(MakeServerId(), message.server.GetTime());
        CardRules(message, player).AddUpRatings();
        ServerAccount::Link(message, account);
        message.Reply({player.id, player.session, player.secret, player.publicID}, {firstNumber, isNew});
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
        // Link is given only the message, so the player has to be in it before.
        BeginSession(message, *known);
        const auto link = ServerAccount::Link(message, ServerAccount::GetID(message, message.s.at(4), message.s.at(5)));
        // These three results refuse the login; any other goes to the game as a number.
        switch (link) {
        case Permutation::AuthAccountNotLinkedProfLinked:
            throw ServerRefusal("ProfileError4");
        case Permutation::AuthAccountLinkedProfNotLinked:
            throw ServerRefusal("ProfileError5");
        case Permutation::AuthAccountLinkedProfLinkedToOther:
            throw ServerRefusal("ProfileError7");
        default:
            message.Reply({message.player.session, known->publicID}, {firstNumber, static_cast<std::int32_t>(link)});
        }
    },
    MessageRegistration::Sender::Anybody);

const MessageRegistration queryAccount(
    "QueryGameCentre",
    [](ServerMessage& message) {
        const auto link = ServerAccount::Link(message, ServerAccount::GetID(message, message.s.at(0), message.s.at(1)));
        message.Reply({}, {static_cast<std::int32_t>(link)});
    },
    MessageRegistration::Sender::Anybody);

const MessageRegistration sendHotTweak("HotTweak", [](ServerMessage& message) {
    message.player.hotTweak.clear();
    const std::string name = GlobalVersion::HotTweakFileName();
    message.ReplyRecord(JsonValue::Parse(message.server.ReadDataFile(message.server.GetData(), name).value(), name));
});

const MessageRegistration profile("Profile", [](ServerMessage& message) {
    JsonMembers& profile = message.player.profile;
    // NGC4826 is written only if a role is found, and before the event, so that whoever handles
    // CameIn sees it.
    if (const auto role = message.server.FindRole(profile["AdminID"].As<std::string>()))
        profile["NGC4826"] = *role;
    PlayerEventRegistration::TellAll(PlayerEvent::CameIn, message);
    message.tellsAll = true;
});

} // namespace
