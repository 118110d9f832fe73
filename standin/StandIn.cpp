/*
 * Answers the requests of games over HTTP as a game server does. Serve gets each request first,
 * and a fault may delay, replace or spoil its answer; otherwise Answer chooses by the type, and
 * files go through AnswerWithContent. A sealed message goes on to Reply, which sorts out repeats,
 * and then to Handle, which runs the registered handler on a copy of the player. Handle keeps
 * players and records in its last step, so whatever throws before leaves them as they were. Reply
 * holds the mutex all the while, so messages are handled one after another.
 */
#include "standin/StandIn.h"

#include <sstream>

#include "content/AssetList.h"
#include "core/Hashes.h"
#include "data/Base85.h"
#include "data/Settings.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "player/MetaProfiles.h"
#include "player/Profile.h"
#include "server/DataFile.h"
#include "server/GameServer.h"
#include "server/GlobalVersion.h"
#include "standin/CardGains.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/MessageRegistration.h"
#include "standin/Pictures.h"
#include "standin/SealedRequest.h"
#include "standin/ServerReply.h"
#include "standin/messages/EventMessages.h"
#include "standin/players/LeagueCard.h"

namespace
{

// It goes out with status 200, so a game can tell only by the content that this is no reply.
constexpr std::string_view foreignPage = "<html><body>Welcome to our hotel! Please sign in to use the internet.</body></html>";

// A line is an object with its kind and one more member: for "N" and 8 it is {"CID": kind, "N":
// 8}. Callers that use "D" give JSON as text within the JSON, not as an object.
JsonValue MakeLine(MetaMessageResponseID kind, const char* member, JsonValue value)
{
    return JsonValue::Members{{"CID", static_cast<int>(kind)}, {member, std::move(value)}};
}

// An error has the shape of any other reply: a list, here of one line.
std::string WriteError(std::string_view error)
{
    return JsonValue(JsonValue::List{MakeLine(MetaMessageResponseID::ResponseError, "Str", MetaUTF8String::Encode(error))}).ToText();
}

/// Each under its identifier.
Map<std::string, std::string> WriteCards(const ServerPlayer& player)
{
    Map<std::string, std::string> cards;
    // As text, two states of a card can be compared whole, and AddChanges sends the same text on.
    for (const MetaCard& card : player.cards)
        cards[card.iID.Text()] = ZubJson::ToJson(card, ZubJson::JsonLib::MapperJson);
    return cards;
}

/// The lines that make the first player of the second.
void AddChanges(const ServerPlayer& before, const ServerPlayer& player, bool tellsAll, JsonValue::List& lines)
{
    if (tellsAll || player.profile != before.profile)
        lines.push_back(MakeLine(MetaMessageResponseID::ResponseProfile, "D", JsonValue(player.profile).ToText()));

    for (const auto& [set, stat] : player.missionStats) {
        const std::string json = ZubJson::ToJson(stat, ZubJson::JsonLib::MapperJson);
        const MetaMissionStat* old = before.missionStats.TryGet(set);
        if (tellsAll || !old || json != ZubJson::ToJson(*old, ZubJson::JsonLib::MapperJson))
            lines.push_back(MakeLine(MetaMessageResponseID::ResponseMetaMissionStats, "D", json));
    }

    const Map<std::string, std::string> oldCards = WriteCards(before);
    const Map<std::string, std::string> cards = WriteCards(player);
    // Cards that are gone come before new and changed ones. If the cards were 1 and 2, and are now
    // a changed 2 and a new 3, one line removes 1, and then a single line brings 2 and 3.
    for (const auto& [id, card] : oldCards)
        if (!cards.contains(id))
            lines.push_back(MakeLine(MetaMessageResponseID::ResponseRemoveCard, "D", JsonValue(JsonValue::Members{{"IID", id}}).ToText()));
    JsonValue::List carriers;
    for (const auto& [id, card] : cards) {
        const std::string* oldCard = oldCards.TryGet(id);
        if (tellsAll || !oldCard || *oldCard != card)
            carriers.push_back(JsonValue::Members{{"IID", id}, {"J", card}});
    }
    // If all is to be told, the line goes out even without cards, as an empty list.
    if (tellsAll || !carriers.empty())
        lines.push_back(MakeLine(MetaMessageResponseID::ResponseCards, "D", JsonValue(std::move(carriers)).ToText()));
}

/// More than any game sends. The answer says what was too much.
void CheckSize(const CardMessage& message)
{
    constexpr std::size_t maxEntries = 10'000, maxText = 65'536;

    const CardMessage::Texts texts = message.s.value_or(CardMessage::Texts());
    // The kinds are counted apart and the limit itself is allowed: 10,000 texts beside 10,000
    // numbers pass, 10,001 texts don't.
    if (std::max({texts.size(), message.i ? message.i->size() : 0, message.u ? message.u->size() : 0}) > maxEntries)
        throw Declined(fmt::format("A message has at most {} arguments of a kind", maxEntries));
    if (std::ranges::any_of(texts, [&](const std::string& text) { return text.size() > maxText; }))
        throw Declined(fmt::format("A text has at most {} bytes", maxText));
}

/// The others change nothing that could be paid twice, and games don't always give them numbers of their own.
bool IsCounted(std::string_view type, const MessageRegistration& registration)
{
    // "LootProbQ" ends with Q, so it isn't counted, and neither the check in Reply nor lastNumber
    // takes notice of it.
    return registration.sender == MessageRegistration::Sender::Player && !type.ends_with("Q");
}

/// A game that can't read its own profile could never log in again. Throws JsonError or std::invalid_argument.
void CheckProfile(const ServerPlayer& player)
{
    // The object is dropped at once: only whether reading it throws matters. Handle does this
    // before it keeps anybody, so a broken profile never replaces a good one.
    ZubJson::ToObject<Profile>(JsonValue(player.profile).ToText(), ZubJson::JsonLib::MapperJson);
}

/// A profile may have moved to another device: what counts is who others know by that id.
void NoteGains(ServerMessage& message, ServerPlayer& player)
{
    // Null for a player whom this message has just made: there is nothing to compare him with.
    if (const ServerPlayer* before = message.server.GetPlayers().FindPublic(player.publicID)) {
        // What comes from a sale raises neither boost nor standings, but it still counts as
        // received.
        if (!message.isSale)
            NoteBoost(message, *before, player);
        player.CountReceived(*before);
        LeagueCard::Keep(message, *before, player);
        if (!message.isSale && CardGains::Note(message, *before, player))
            RaiseStandings(message, player);
    }
}

/// Only the quickest answer of a probe sets a game's clock. If the server's was moved on meanwhile, the next one has to: games that go on
/// would stay in the old day. A game that is ahead, as those that play without a window may be, keeps its time.
void AddTimeSync(DateTime sent, DateTime now, JsonValue::List& lines)
{
    constexpr std::chrono::minutes longestDelay{60};
    // A message sent at 12:00 gets the line at 13:01, but not at 13:00. If the game's clock is
    // ahead, the difference is negative and nothing is sent.
    if (now - sent > longestDelay)
        lines.push_back(MakeLine(MetaMessageResponseID::ResponseTimeSync, "D", R"({"TimeDiff":60})"));
}

/// As the last message has left it, even if the server has ended meanwhile.
const std::filesystem::path& OpenFolder(const std::filesystem::path& folder)
{
    // This has to come before anything reads the folder, or the files could be those of a
    // half-done change.
    FileChanges::Finish(folder);
    return folder;
}

/// The time in that file, or else now, which the file has from then on.
DateTime KeepStart(const std::filesystem::path& file, DateTime now)
{
    // A missing file reads as empty text, which is no number, so it is written anew like one that
    // can't be read.
    if (const auto seconds = FromText<std::int64_t>(Files::Read(file).value_or("")))
        return DateTime(std::chrono::seconds(*seconds));
    Files::Replace(file, ToText(UnixTimeSeconds(now)));
    return now;
}

/// The game goes on as far as it can.
void LogMistakes(const std::filesystem::path& data)
{
    for (const std::string& mistake : CardContent::FindMistakes(data))
        Log::Error(mistake);
}

} // namespace

// The members are made in the order of their declaration, which matters here: the folder is put in
// order before others read it, GetTime needs the faults, and the web server comes last because
// requests may arrive as soon as it exists. The parameter content has been moved from, so the
// later ones use the member.
StandIn::StandIn(std::filesystem::path content, const std::filesystem::path& folder, std::uint16_t port)
    : content(std::move(content)), folder(OpenFolder(folder)), faults(folder / "Faults.json"),
      start(KeepStart(folder / "Start.txt", GetTime())), players(folder, this->content / "server/Players.json", GetTime()), records(folder),
      packs(this->content, folder / "packs"), lastRequest(std::chrono::steady_clock::now()),
      web([this](const WebServerRequest& request, LoopbackConnection& connection) { Serve(request, connection); }, port)
{
    LogMistakes(this->content / "data");
}

DateTime StandIn::GetTime() const
{
    // The faults can move the server's time ahead, so whatever has to agree with the rest of the
    // server asks here and not the clock.
    return readClock() + faults.GetTimeAhead();
}

DataFolder StandIn::GetData() const
{
    return {content / "data", start, GetTime()};
}

bool StandIn::Lists(const char* file, std::string_view name) const
{
    // The file is read at each call, so a change counts without a new start. Names are parted by
    // white space, and a missing file lists nobody.
    std::istringstream list(Files::Read(folder / file).value_or(""));
    return std::any_of(std::istream_iterator<std::string>(list), {},
                       [&](const std::string& each) { return each == "all" || each == name; });
}

bool StandIn::IsTester(const ServerPlayer& player) const
{
    return Lists("Testers.txt", player.GetText("AdminID"));
}

std::optional<std::int32_t> StandIn::FindRole(std::string_view adminID) const
{
    std::istringstream file(Files::Read(folder / "Staff.txt").value_or(""));
    std::int32_t role = 0;
    // Each turn takes an id and a number, and the first entry for an id wins. Reading ends at the
    // first entry that has no number.
    for (std::string id; file >> id >> role;)
        if (id == adminID)
            return role;
    return std::nullopt;
}

void StandIn::Serve(const WebServerRequest& request, LoopbackConnection& connection)
{
    lastRequest = std::chrono::steady_clock::now();
    const std::string type = GetMessageType(request);
    const ServerFault fault = faults.Take(type, request.line);
    // The delay is in seconds: 1.5 waits for 1500 milliseconds. If the client hangs up meanwhile,
    // the message is never handled.
    if (fault.delay > 0 && connection.WaitForClose(static_cast<int>(fault.delay * 1000)))
        return;
    // Nothing has been handled yet, so for the server this request never was. With ReplyLost
    // below, the message is done and only the game doesn't know.
    if (fault.failure == ServerFailure::RequestLost)
        return;
    if (!fault.status.empty()) {
        connection.Write(HttpAnswer(fault.status, ""));
        return;
    }
    if (fault.failure == ServerFailure::ForeignPage) {
        connection.Write(HttpAnswer("200 OK", foreignPage));
        return;
    }

    // A fault with an error takes the place of the handling, so the message changes nothing.
    const std::optional<std::string> body = fault.error.empty() ? Answer(type, request) : SealReply(WriteError(fault.error));
    // AnswerWithContent gives a whole HTTP answer, while the body of the others still has to be
    // wrapped in one.
    const std::string answer = type == "content" || type == "cdn" ? AnswerWithContent(request)
                               : body                             ? HttpAnswer("200 OK", *body)
                                                                  : HttpAnswer("404 Not Found", "");
    // The cut is in the middle of the body. If the blank line begins at 100 and the answer has 300
    // bytes, the body has the 196 from 104 on, and (100 + 300) / 2 + 2 = 202 leaves the headers
    // and 98 of them.
    if (fault.failure == ServerFailure::CutOff)
        connection.Write(std::string_view(answer).substr(0, (answer.find("\r\n\r\n") + answer.size()) / 2 + 2));
    else if (fault.failure == ServerFailure::Nonsense)
        connection.Write(HttpAnswer("200 OK", std::string(100, '\x7F')));
    else if (fault.failure != ServerFailure::ReplyLost)
        connection.Write(answer);
}

std::optional<std::string> StandIn::Answer(const std::string& type, const WebServerRequest& request)
{
    // The time is in tenths of a second: 1,700,000,000,250 milliseconds become 17,000,000,002.
    // Handle reads the time in a message's header in the same unit.
    if (type == "TC2")
        return fmt::format("{}|{}", Settings::Get("serverProbeAnswer"), UnixTimeMilliseconds(GetTime()) / 100);
    if (type == "BootTweak") {
        packs.Update(); // The developer may have changed something before this game began.
        const std::string name(GetParameter(request, "?v="));
        const std::optional<std::string> file = ReadDataFile(GetData(), name);
        if (!file)
            return std::nullopt;
        JsonValue line =
            MakeLine(MetaMessageResponseID::ResponseGeneric, "S", JsonValue::List{name, Base85V2::Encode(PackDataFile(*file))});
        return SealReply(JsonValue(JsonValue::List{std::move(line)}).ToText());
    }
    // Events that are taken get an empty body with status 200. Nothing at all, here as elsewhere
    // in this method, becomes a 404.
    if (type == "events")
        return events.Take(request.body) ? std::optional(std::string()) : std::nullopt;
    const std::optional<std::string> text = OpenRequest(request);
    // Only a request that could be opened reaches Reply. What Reply refuses is still sealed and
    // sent with status 200.
    return text ? std::optional(SealReply(Reply(type, *text))) : std::nullopt;
}

std::string StandIn::AnswerWithContent(const WebServerRequest& request) const
{
    const bool isPicture = GetMessageType(request) == "cdn"; // They lie apart from the packs.
    const std::string root = isPicture ? fmt::format("/cdn/{}/Res/", GameServer::ServerShortName()) : "/content/";
    const std::size_t begin = request.line.find(root);
    if (begin == request.line.npos)
        return HttpAnswer("404 Not Found", "");
    std::string path = request.line.substr(begin + root.size());
    // From "GET /content//a/b HTTP/1.1" the root leaves "/a/b HTTP/1.1", this line "/a/b" and the
    // next one "a/b". Without a space, the minimum keeps erase from throwing.
    path.erase(std::min(path.find(' '), path.size()));
    // A path that begins with a slash is absolute, and joining it to a folder would drop the
    // folder.
    path.erase(0, path.find_first_not_of('/'));
    std::optional<std::string> file;
    if (StaysInFolder(path))
        file = isPicture || path.starts_with("store/") ? ReadPicture(content, path) : Files::Read(packs.GetRoot() / path);
    return file ? AnswerWithFile(request, *file) : HttpAnswer("404 Not Found", "");
}

std::optional<std::string> StandIn::ReadDataFile(const DataFolder& data, const std::string& name) const
{
    std::optional<std::string> file = data.Read(name);
    const std::vector<std::string> versions = packs.GetVersionMap();
    // Only the file with the settings is changed, and only if there are packs to tell of. Any
    // other goes out as it was read.
    if (!file || name != GlobalVersion::TweakFileName() || versions.empty())
        return file;
    JsonValue settings = JsonValue::Parse(*file, name);
    auto& members = *settings.TryGet<JsonValue::Members>();
    // The port may be any free one, so the address is known only while the server runs and is put
    // in at each reading.
    members["cdnRootURLArray"] = JsonValue::List{GetAddress() + "content/"};
    members["appIDOverridePatchVersionMap"] = JsonValue::List(versions.begin(), versions.end());
    return settings.ToText();
}

std::string StandIn::Reply(const std::string& type, std::string_view text)
{
    const std::lock_guard lock(mutex);
    try {
        const auto header = FromJson<CardMessageHeader>(text);
        const auto message = FromJson<CardMessage>(text);
        CheckSize(message);
        // Of the header only n, p and k go into this text, so a repeat that differs in r or t is
        // still known as the same request.
        const std::string request = type + WriteRequest(message, {.n = header.n, .p = header.p, .k = header.k});
        // This comes before the session is looked up, so it also finds the reply to a message that
        // has changed the session.
        if (header.r > 0)
            if (const ServerPlayer* player = players.FindByLastRequest(request))
                return player->lastReply;
        const MessageRegistration* registration = MessageRegistration::Find(type);
        if (!registration)
            throw std::runtime_error("No file in standin/ has a MessageRegistration for this message.");
        const ServerPlayer* sender = players.FindBySession(header.p);
        // If the last number is 7, then 8 goes on to be handled. 7 gets the kept reply if it is
        // the same request, and is handled if it is another. 6 with another request is declined.
        if (sender && IsCounted(type, *registration) && header.n <= sender->lastNumber) {
            if (sender->lastRequest == request)
                return sender->lastReply;
            // A game gives the number of a declined request to its next one. That number has counted if the request was done at first, and
            // the reply was lost.
            if (header.n < sender->lastNumber)
                throw Declined("This was done already");
        }
        return Handle(type, *registration, message, header, request);
    } catch (const ServerRefusal& refusal) {
        // The words of a refusal reach the game as they are, so handlers write them for it.
        return WriteError(refusal.what());
    } catch (const std::exception&) {
        // Here the details stay in the log, and the game gets the same text whatever went wrong.
        Log::Exception(type);
        return WriteError("Server refused");
    }
}

std::string StandIn::Handle(const std::string& type, const MessageRegistration& registration, const CardMessage& message,
                            const CardMessageHeader& header, const std::string& request)
{
    const ServerPlayer* known = players.FindBySession(header.p);
    // Only messages registered for another kind of sender may come without a known session; they
    // begin with an empty player.
    if (!known && registration.sender == MessageRegistration::Sender::Player)
        throw ServerRefusal("Already logged in"); // On another device, since each login ends the session before.
    if (known)
        known->RefuseIfBanned(GetTime());

    // The handler changes this copy, while known stays as it was, to compare with further down.
    ServerPlayer player = known ? *known : ServerPlayer();
    ServerMessage handled{.server = *this,
                          .sender = header.p,
                          .player = player,
                          .records = ServerRecords::Changes(records),
                          .s = message.s.value_or(CardMessage::Texts()),
                          .i = message.i.value_or(CardMessage::Numbers()),
                          .u = message.u.value_or(CardMessage::Ids())};
    // Only the copy forgets this. The state in known is still needed below, to find what the game
    // hasn't heard.
    player.asTold.clear();
    if (type.starts_with("Debug") && !IsTester(player))
        throw Declined("Only testers may do that");
    registration.handler(handled);
    // Without known, the reply has no number and no list of changes, just what the handler has put
    // into it, and lastNumber isn't set from this message.
    if (known && player.session != known->session)
        known = nullptr; // Another session begins, whose requests are counted anew.
    // This comes before the checks and the comparison below, so whatever it changes is checked and
    // told with the rest.
    if (known && WriteCards(*known) != WriteCards(player))
        CardRules(handled).AddUpRatings();
    CheckProfile(player);
    NoteGains(handled, player);
    for (auto& [id, other] : handled.others)
        NoteGains(handled, other);

    JsonValue::List lines;
    // A message with n 7 is answered with 8, which is above the 7 kept as lastNumber, so a message
    // with that number passes the check in Reply.
    if (known)
        lines.push_back(MakeLine(MetaMessageResponseID::ResponseOpen, "N", header.n + 1));
    std::ranges::move(handled.lines, std::back_inserter(lines));
    if (!handled.rewards.empty()) {
        MetaVeryRawRewards rewards;
        for (const std::vector<std::string>& pack : handled.rewards) {
            rewards.friendlyIDs.insert(rewards.friendlyIDs.end(), pack.begin(), pack.end());
            // Empty packs get no number. The packs {a, b}, {} and {c} give the list a, b, c, and
            // "1" with a and b, "2" with c.
            if (!pack.empty())
                rewards.friendlyIDs2[std::to_string(rewards.friendlyIDs2.size() + 1)] = pack;
        }
        lines.push_back(
            MakeLine(MetaMessageResponseID::ResponseVeryRawRewards, "D", ZubJson::ToJson(rewards, ZubJson::JsonLib::MapperJson)));
    }
    if (known) {
        // If messages of others have changed him since his last reply, the comparison begins with
        // what his game was told then, so that those changes are in the lines too.
        AddChanges(known->asTold.empty() ? *known : known->asTold.front(), player, handled.tellsAll, lines);
        AddHotTweakNews(player, lines);
        AddTimeSync(DateTime(std::chrono::milliseconds(header.t * 100)), GetTime(), lines);
    }
    std::vector<ServerPlayer> changed;
    for (auto& [id, other] : handled.others)
        changed.push_back(RememberTold(std::move(other)));
    const std::string reply = JsonValue(std::move(lines)).ToText();
    // Without an id there is no player to keep, but the records are still written.
    if (!player.id.empty()) {
        player.lastRequest = request;
        // A repeat of the request gets exactly this text, without being handled again.
        player.lastReply = reply;
        player.lastAsked = UnixTimeSeconds(GetTime());
        if (known && IsCounted(type, registration))
            player.lastNumber = header.n;
        changed.push_back(std::move(player));
    }
    // The others, the player and the records are handed over together, after all that may refuse
    // the message.
    players.Keep(std::move(changed), handled.records.Write());
    return reply;
}

void StandIn::AddHotTweakNews(ServerPlayer& player, JsonValue::List& lines) const
{
    // A missing file counts as an empty one. The first digest is only remembered; a different one
    // later brings the line, but doesn't replace it, so later replies bring the line too.
    std::string settings = MD5Digits(ReadDataFile(GetData(), GlobalVersion::HotTweakFileName()).value_or(""));
    if (player.hotTweak.empty())
        player.hotTweak = std::move(settings);
    else if (player.hotTweak != settings)
        lines.push_back(JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseNewHotTweaks)}});
}

ServerPlayer StandIn::RememberTold(ServerPlayer other) const
{
    CheckProfile(other);
    const ServerPlayer* known = players.Find(other.id); // Null for one that the message has made.
    // The oldest state that his game knows is kept. If others change him from A to B and then to
    // C, A stays, and his next reply tells the way from A to C. If nothing has changed, nothing is
    // noted.
    if (known && other.asTold.empty() && ToJson(other) != ToJson(*known))
        other.asTold = {*known};
    return other;
}
