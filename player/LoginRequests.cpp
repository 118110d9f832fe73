/*
 * Sends the requests of the login and the boot, and puts what their replies say where the rest of
 * the game looks for it. Each function fills a CardMessage, whose fields are known by position
 * alone, and hands it to SendRequest. Where a reply changes state, a reader bound as `line` writes
 * it to the ProfileManager, the ServerDataManager or the hot constants. RequestLogIn2 takes its
 * secret from the ProfileManager, so an identity has to be there before it is called, be it one
 * that ReadNewProfile has set.
 */
#include "player/LoginRequests.h"

#include "engine/Json.h"
#include "engine/platform/Device.h"
#include "player/ProfileManager.h"
#include "player/UnsavedIdentity.h"
#include "server/GlobalVersion.h"
#include "server/MetaUTF8String.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Permutation = ProfileManager::ProfilePermutationEnum;

namespace
{

const std::string version(GlobalVersion::ClientVersion);

/// What both kinds of login say.
CardMessage MakeLogin(const LoginIDs& ids, std::string name)
{
    // The order must stay as it is: the empty text at index 7 keeps `provider2` at index 8. Both
    // sets of constants must be loaded by now, as their versions are read through the pointers.
    return {.s = Texts{version, std::move(name), Device::GetModel(), Device::GetCountry(), ids.accountID, ids.provider, ids.deviceID, "",
                       ids.provider2},
            .i = Numbers{MetaConstsManager::metaConsts->tweakVersion, MetaHotConstsManager::metaConsts->tweakVersion}};
}

// The numbers are the nonce, then the permutation; `at` throws if the reply is too short.
void ReadLogIn(const JsonValue& line)
{
    const auto reply = line.As<CardMessageResponseGeneric>();
    auto* player = ProfileManager::Instance();
    player->SetSession(MetaID(reply.s.at(0)), MetaID(reply.s.at(1)));
    player->profilePermutation = static_cast<Permutation>(reply.i.at(1));
    // A later login that reports another permutation doesn't clear the flag.
    player->profileLinked |= player->profilePermutation == Permutation::AuthAccountJustLinkedToThisProf;
    ServerDataManager::Instance()->SetMsgNonce(reply.i.at(0));
}

// The texts alternate: 0 and 2 are the profile's id and secret, 1 and 3 belong to the session.
void ReadNewProfile(const JsonValue& line, bool hasAccount)
{
    const auto reply = line.As<CardMessageResponseGeneric>();
    const PlayerIdentity identity{.profileID = MetaID(reply.s.at(0)), .profileSecret = MetaID(reply.s.at(2))};
    const bool isNew = reply.i.at(1) == 1;
    // Comes before the other changes, so that the identity is already kept if a later step throws.
    UnsavedIdentity::Keep(identity);
    auto* player = ProfileManager::Instance();
    player->SetIdentity(identity);
    player->SetSession(MetaID(reply.s.at(1)), MetaID(reply.s.at(3)));
    player->profileCreated |= isNew;
    player->profileLinked |= isNew && hasAccount;
    // 1 marks a new profile, 0 one that was there before; any other number sets none of the flags.
    // With an account, 1 gives created and linked, 0 only recovered.
    player->profileRecovered |= reply.i[1] == 0;
    ServerDataManager::Instance()->SetMsgNonce(reply.i.at(0));
}

std::shared_ptr<RequestHandle> SendProfileRequest(CardMessage message, RequestHandle::Listener listener)
{
    // Both sets of constants settle their tests only when the request has succeeded.
    const auto resolveTests = [] {
        MetaConstsManager::ConcreteABTests();
        MetaHotConstsManager::ConcreteABTests();
    };
    return SendRequest("Profile", std::move(message), std::move(listener), {.succeeded = Bind(resolveTests)});
}

} // namespace

std::shared_ptr<RequestHandle> RequestServerStatus()
{
    return SendRequest("Connect", {.s = Texts{version, Device::GetModel(), Device::GetCountry()}});
}

std::shared_ptr<RequestHandle> RequestLogIn2(const LoginIDs& ids)
{
    CardMessage message = MakeLogin(ids, "");
    // The secret travels among the ids, apart from the texts that both kinds of login share.
    message.u = CardMessage::Ids{ProfileManager::Instance()->GetSecret()};
    return SendRequest("LogIn2", std::move(message), {}, {.line = Bind(&ReadLogIn)});
}

std::shared_ptr<RequestHandle> RequestCreateProfile2(const LoginIDs& ids)
{
    // Whether there is an account is copied into the reader, because `ids` is only a reference and
    // may be gone when the reply comes.
    const auto read = [hasAccount = !ids.accountID.empty()](const JsonValue& line) { ReadNewProfile(line, hasAccount); };
    return SendRequest("CreateProfile2", MakeLogin(ids, MetaUTF8String::Encode("")), {}, {.line = Bind(read)});
}

std::shared_ptr<RequestHandle> RequestQueryGameCentre2(const LoginIDs& ids, RequestHandle::Listener listener)
{
    const auto read = [](const JsonValue& line) {
        // Here the permutation is the first number, not the second as in ReadLogIn. The session,
        // the nonce and `profileLinked` stay as they are.
        ProfileManager::Instance()->profilePermutation = static_cast<Permutation>(line.As<CardMessageResponseGeneric>().i.at(0));
    };
    return SendRequest("QueryGameCentre", {.s = Texts{ids.accountID, ids.provider, "", ids.provider2}}, std::move(listener),
                       {.line = Bind(read)});
}

std::shared_ptr<RequestHandle> RequestProfile2(bool rejoinPvP, RequestHandle::Listener listener)
{
    // The flag goes as the number 1 or 0; RequestProfile sends the same request without any
    // number.
    return SendProfileRequest({.i = Numbers{rejoinPvP}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestProfile(RequestHandle::Listener listener)
{
    return SendProfileRequest({}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestHotTweak(RequestHandle::Listener listener)
{
    // The constants are a text inside the reply, which UpdateData gets whole.
    const auto read = [](const JsonValue& line) { MetaHotConstsManager::UpdateData(line["D"].As<std::string>()); };
    return SendRequest("HotTweak", {.s = Texts{version}}, std::move(listener), {.line = Bind(read)});
}

std::shared_ptr<RequestHandle> RequestServerTime(RequestHandle::Listener listener)
{
    return SendRequest("Time", {}, std::move(listener));
}

void CheckAccepted(const RequestHandle& request)
{
    if (request.ResponseFail())
        throw std::runtime_error(fmt::format("The server has declined {}: {}", request.RequestID(), request.ResponseErrorString()));
}
