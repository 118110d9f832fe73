/*
 * Packs each request into a CardMessage, with texts in s, numbers in i and ids in u, and sends it
 * under the name of a command; the caller gets the handle. Two of the requests also read the lines
 * of the answer: one fills a list of copies, the other changes the player of this device. Values
 * are told apart by their places in s, i and u alone, so their order mustn't change on this side
 * only. The last function sends nothing and lists what the expression context knows.
 */
#include "devtools/DebugRequests.h"

#include "engine/Json.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "player/UnsavedIdentity.h"
#include "scripting/expressions/ExpressionContext.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;
using Listener = RequestHandle::Listener;

namespace
{

/// By which the server tells players of its own from those that other servers made. It also stands in the names of identity files.
constexpr const char* serverConfiguration = "ExternalProduction1";

/// From the next boot on, this device plays as whom the line names.
void ChangePlayer(const JsonValue& line)
{
    // The first text is the profile's ID, the second its secret; at throws if there are fewer. All
    // of this is checked before anything changes, so a bad answer leaves the present player in
    // place.
    const Texts texts = line.As<CardMessageResponseGeneric>().s;
    const PlayerIdentity identity{MetaID(texts.at(0)), MetaID(texts.at(1))};
    if (!identity.profileID.Valid() || !identity.profileSecret.Valid())
        throw JsonError("The server names no player.");
    // This has to succeed before the new identity is kept. If it fails, the exception skips both
    // Keep and the restart, and the device stays with its present player.
    if (!PlayerIdentity::DeleteUIDFile()) // Which keeps it under another name.
        throw std::runtime_error("The present player can't be put aside.");
    UnsavedIdentity::Keep(identity);
    // Until the restart the running game goes on as the old player.
    ErrorManager::Instance()->ScheduleRestart({.errorData = "Another player"});
}

} // namespace

std::shared_ptr<RequestHandle> DebugRequestAddReward(Texts rewardStrings, Listener listener)
{
    // The snapshot must be taken before the request is sent, or cards from the reward could
    // already be in it and wouldn't show as new.
    ProfileManager::Instance()->SnapshotCards();
    return SendRequest("DebugAddReward", {.s = std::move(rewardStrings)}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestDeleteCard(const MetaID& internalID, Listener listener)
{
    return SendRequest("DebugRemoveCard", {.u = Ids{internalID}}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestRemoveAllCards(Listener listener)
{
    return SendRequest("DebugRemoveAllCards", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestResetGameCentre(Listener listener)
{
    // This is set before the server has answered, and nothing here puts the old value back if the
    // request fails.
    ProfileManager::Instance()->profilePermutation = ProfileManager::ProfilePermutationEnum::Unknown;
    return SendRequest("DebugResetGameCentre", {}, std::move(listener));
}

RecordRequest<std::vector<ProfileClone>> DebugRequestGetProfileCloneList(Listener listener)
{
    using Clones = std::optional<std::vector<ProfileClone>>;
    const auto handle = std::make_shared<RequestHandleOf<Clones>>("DebugGetProfileCloneList", std::move(listener));
    // The reader holds a share of the handle, so the handle lives as long as the reader does, even
    // if the caller drops his own.
    const auto read = [handle](const JsonValue& line) {
        // The list comes in a line that has a text under "D". Other lines are passed over and
        // leave returnParam as it was.
        if (line["D"].TryGet<std::string>())
            handle->returnParam = ReadRecord<Clones>(line);
    };
    SendRequest(handle, {.s = Texts{serverConfiguration}}, {.line = Bind(read)});
    return handle;
}

std::shared_ptr<RequestHandle> DebugRequestStoreProfileCloneData(std::int32_t scope, std::string name, Listener listener)
{
    // The message can do without u, so an empty list is not the same as leaving it out.
    return SendRequest("DebugStoreProfileCloneData", {.s = Texts{std::move(name)}, .i = Numbers{scope}, .u = Ids()}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestApplyProfileCloneData(std::string optionalName, std::int32_t scope, const MetaID& id,
                                                                 std::int32_t useRBData, Listener listener)
{
    // The scope goes first, then useRBData: scope 3 with the bosses is sent as {3, 1}.
    return SendRequest("DebugApplyProfileCloneData", {.s = Texts{std::move(optionalName)}, .i = Numbers{scope, useRBData}, .u = Ids{id}},
                       std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestApplyNewProfileCloneData(std::string optionalName, std::int32_t scope, const MetaID& id,
                                                                    std::int32_t useRBData, Listener listener)
{
    // The values are laid out as in DebugRequestApplyProfileCloneData. What differs is the
    // command, and that ChangePlayer reads the answer.
    return SendRequest("DebugApplyNewProfileCloneData", {.s = Texts{std::move(optionalName)}, .i = Numbers{scope, useRBData}, .u = Ids{id}},
                       std::move(listener), {.line = Bind(&ChangePlayer)});
}

std::shared_ptr<RequestHandle> DebugRequestDeleteProfileCloneData(std::int32_t scope, const MetaID& id, Listener listener)
{
    // As there is no name to send, s is an empty list here, and the id in u tells which copy goes.
    return SendRequest("DebugDeleteProfileCloneData", {.s = Texts(), .i = Numbers{scope}, .u = Ids{id}}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestAddPost(bool card, std::string title, std::string body, std::string urlOrFriendly,
                                                   const Texts& extras, bool autoAction, Listener listener)
{
    // The first three texts have fixed places, even if they are empty; the extras follow from the
    // fourth on. With two extras, five texts are sent.
    Texts texts{std::move(title), std::move(body), std::move(urlOrFriendly)};
    texts.insert(texts.end(), extras.begin(), extras.end());
    // The two flags become 1 or 0: a card without autoAction is sent as {1, 0}.
    return SendRequest("DebugAddPost", {.s = std::move(texts), .i = Numbers{card, autoAction}}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestTestFunction(std::string ip, Listener listener)
{
    return SendRequest("DebugTestFunction", {.s = Texts{std::move(ip)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestTestFunction2(std::string ip, Listener listener)
{
    return SendRequest("DebugTestFunction2", {.s = Texts{std::move(ip)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestTestFunctionUber(MetaDebugFunction debugFunction, std::optional<Texts> strs, const Numbers& ints,
                                                            std::optional<Ids> metaIDs, Listener listener)
{
    // The number of the function leads and its arguments follow: SpamChatRoom with {20, 5} is sent
    // as {6, 20, 5}.
    Numbers numbers{static_cast<std::int32_t>(debugFunction)};
    numbers.insert(numbers.end(), ints.begin(), ints.end());
    return SendRequest("DebugTestFunctionUber", {.s = std::move(strs), .i = std::move(numbers), .u = std::move(metaIDs)},
                       std::move(listener));
}

std::shared_ptr<RequestHandle> DebugRequestSpamChatRoom(const MetaID& globalChatRoom, const Texts& messages,
                                                        std::int32_t numGlobalChatMessages, std::int32_t numCartelChatMessages,
                                                        Listener listener)
{
    // DebugRequestTestFunctionUber sends its texts as they are, so they have to be encoded here.
    Texts written;
    for (const std::string& message : messages)
        written.push_back(MetaUTF8String::Encode(message));
    return DebugRequestTestFunctionUber(MetaDebugFunction::SpamChatRoom, std::move(written), {numGlobalChatMessages, numCartelChatMessages},
                                        Ids{globalChatRoom}, std::move(listener));
}

std::vector<std::string> DebugResolvedExpressionMap()
{
    // This is asked first because the context is reached through the profile.
    if (!ProfileManager::ProfileValid())
        return {};
    const ExpressionContext& context = ProfileManager::Instance()->GetExpressionContext();
    std::vector<std::string> lines;
    // The values are written out as text now, so the lines don't follow later changes.
    for (const std::string& name : context.ParameterKeys())
        lines.push_back(fmt::format("{} : {}", name, context.GetParameterValue(name)));
    return lines;
}

#include "devtools/DebugRequests.described.h"
