/*
 * Holds what the server has told about the player and answers questions from it. OnCreate()
 * registers HandleMessages(), through which lines of replies replace the profile, change cards and
 * mission stats, or go on to handlers registered elsewhere. A boot starts with BootReset();
 * SetIdentity() and SetSession() then change whose name messages bear, both through
 * UpdateSender(). What expressions see follows the version of the cards, so other changes have to
 * call RenewParameters().
 */
#include "player/ProfileManager.h"

#include "core/Rand.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Json.h"
#include "engine/NumberText.h"
#include "engine/platform/Preferences.h"
#include "player/ProfileRegistration.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/BadWordChecker.h"

using enum MetaMessageResponseID;

namespace
{

// Answers the hook of the word checker from the role, so that the checker needn't know of
// profiles.
const HookFiller<ProfileManager> isTrusted(BadWordChecker::isPlayerTrusted,
                                           [](const ProfileManager& player) { return player.GetProfile().IsStaff(); });

} // namespace

void ProfileManager::OnCreate()
{
    ServerDataManager::Instance()->RegisterLineHandler(Bind<&ProfileManager::HandleMessages>(this));
}

void ProfileManager::BootReset()
{
    // Makes SafeToRequest() false from here on, while the rest is being cleared.
    logInStatus = LogInStatus::Stopped;
    CardStore::Clear();
    profile = {};
    missionStats.clear();
    // Profile and mission stats are no part of the version of the cards, so the parameters of the
    // former player have to be marked as old here.
    RenewParameters();
    veryRawRewards.reset();
    newHotTweak = false;
    iDidIt = false;
    profilePermutation = ProfilePermutationEnum::Unknown;
    // The number and the empty session have to be set before SetIdentity(), which passes both on
    // to the sender. With the old session still there, messages would go on under it.
    sessionRandom = std::to_string(Rand::Unrepeatable().RandomInt(10'001));
    sessionID = {};
    SetIdentity({});
    ProfileResetRegistration::ResetAll();
    ServerDataManager::Instance()->Initialise();
}

void ProfileManager::SetIdentity(const PlayerIdentity& newIdentity)
{
    identity = newIdentity;
    PlayerPrefsHelper::profileID = identity.profileID.Text();
    UpdateSender();
}

void ProfileManager::SetSession(MetaID session, MetaID analytics)
{
    sessionID = std::move(session);
    analID = std::move(analytics);
    UpdateSender();
}

void ProfileManager::UpdateSender() const
{
    // A session goes before the profile, and "NewUser" stands for a player who has neither yet.
    const MetaID& sender = sessionID.Valid() ? sessionID : identity.profileID;
    ServerDataManager::Instance()->SetSender(sender.Valid() ? sender.Text() : "NewUser", sessionRandom);
}

bool ProfileManager::SafeToRequest() const
{
    return logInStatus == LogInStatus::Ended && !ServerDataManager::Instance()->ServerErrorFatal();
}

bool ProfileManager::ProfileValid()
{
    // The order matters: both services are known to exist before Instance() and SafeToRequest()
    // use them.
    return ValidInstance() && ServerDataManager::ValidInstance() && Instance()->SafeToRequest();
}

bool ProfileManager::IsProfileSecured() const
{
    using enum ProfilePermutationEnum;
    // True for 2, 3, 4, 6 and 7. The comparisons here and in
    // DoesProfilePermutationInferSocialAccount() rest on the order of the enumerators, so a new
    // one can't be put in just anywhere.
    return profilePermutation >= NoAuthAccountProfLinked && profilePermutation != AuthAccountLinkedProfNotLinked;
}

bool ProfileManager::IsProfileSecuredAgainstCurrentSocialAccount() const
{
    using enum ProfilePermutationEnum;
    // 4 and 7 are left out: those profiles are linked, but not to the account that is signed in.
    return profilePermutation == AuthAccountJustLinkedToThisProf || profilePermutation == AuthAccountLinkedToThisProf;
}

bool ProfileManager::DoesProfilePermutationInferSocialAccount() const
{
    return profilePermutation >= ProfilePermutationEnum::AuthAccountJustLinkedToThisProf;
}

void ProfileManager::HandleMessages(const JsonValue& dataLine)
{
    const auto kind = static_cast<MetaMessageResponseID>(dataLine["CID"].As<std::int32_t>());
    switch (kind) {
    case ResponseNewHotTweaks:
        newHotTweak = true;
        break;
    case ResponseProfile:
        // The record is read completely before it is assigned, so an exception leaves the old
        // profile. The new one replaces it as a whole.
        profile = ReadRecord<Profile>(dataLine);
        RenewParameters();
        break;
    case ResponseCard:
        AddCard(ReadRecord<MetaCard>(dataLine).Unwrap());
        break;
    case ResponseRemoveCard:
        RemoveCard(ReadRecord<JsonValue>(dataLine)["IID"].As<MetaID>());
        break;
    case ResponseCards: {
        // All cards are read and unwrapped before the first is added, so a damaged one leaves the
        // store unchanged.
        auto received = ReadRecord<std::vector<MetaCard>>(dataLine);
        for (MetaCard& card : received)
            card = card.Unwrap();
        AddCards(std::move(received));
        break;
    }
    case ResponseIDidIt:
        iDidIt = true;
        break;
    case ResponseVeryRawRewards:
        veryRawRewards = ReadRecord<MetaVeryRawRewards>(dataLine);
        break;
    case ResponseMetaMissionStats: {
        auto stat = ReadRecord<MetaMissionStat>(dataLine);
        // The key is looked up before the move takes `stat` apart. A set that is already known is
        // replaced, not merged.
        missionStats[stat.hash] = std::move(stat);
        RenewParameters();
        break;
    }
    case ResponseCommand:
        RunCommand(dataLine["D"].As<std::string>());
        break;
    default:
        ResponseRegistration::Handle(kind, dataLine);
    }
}

// A command that isn't among these does nothing.
void ProfileManager::RunCommand(std::string_view command)
{
    if (command == "CAMSD" || command == "CASMSD" || command == "CACMSD") {
        missionStats.clear();
        RenewParameters();
    } else if (command == "CPREFS") {
        Preferences::DeleteAll();
        Preferences::Save();
    }
}

const MetaMissionStat& ProfileManager::GetMissionStatOrBlank(std::string_view hash) const
{
    // Static, because a reference is returned and has to outlast the call.
    static const MetaMissionStat blank;
    const MetaMissionStat* stat = GetMissionStat(hash);
    return stat ? *stat : blank;
}

std::optional<MetaMissionStat> ProfileManager::CopyMissionStat(std::string_view hash) const
{
    const MetaMissionStat* stat = GetMissionStat(hash);
    return stat ? std::optional(*stat) : std::nullopt;
}

float ProfileManager::Random(std::size_t index) const
{
    return index < profile.abRnds.size() ? profile.abRnds[index] : 0;
}

// A role picks its mask, and the index picks the bit: a mask of 6 allows ChatBan (1) and Shout
// (2). A role that isn't listed gets 0, and so may do nothing.
bool ProfileManager::CheckPermit(MetaUserPermitIndex index)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const auto getMask = [&]() -> std::int64_t {
        switch (Instance()->profile.role) {
        case 0:
            return consts.permit0F;
        case 4730:
            return consts.permit4730F;
        case 5148:
            return consts.permit5148F;
        case 6307:
            return consts.permit6307F;
        case 8514:
            return consts.permit8514F;
        default:
            return 0;
        }
    };
    return getMask() >> static_cast<int>(index) & 1;
}

// Other roles than 0 skip all limits. A common player first has to be older than
// `chatDirectPMHideDays`; after that an active "miscCrown_DirectPM" card forbids it, unless
// `chatDirectPMRestrictDays` is 0 or less.
bool ProfileManager::CanDirectPM() const
{
    if (profile.role != 0)
        return true;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (profile.firstLogin.SpanFromServer() < std::chrono::days(consts.chatDirectPMHideDays))
        return false;
    return consts.chatDirectPMRestrictDays <= 0 || !IsMiscCardActive("miscCrown_DirectPM");
}

std::int64_t ProfileManager::Commodity(std::string_view friendlyID) const
{
    const SharedCard card = FindCard(friendlyID);
    return card ? card->value : 0;
}

float ProfileManager::CommodityProduction(std::string_view friendlyID) const
{
    const SharedCard card = FindCard(friendlyID);
    return card ? static_cast<float>(card->value) + card->ProductionValue() : 0;
}

ServerTime::Span ProfileManager::GetMiscCardTimeSpan(std::string_view cardID) const
{
    // Starting from zero keeps cards that have ended from giving a negative span: of -2 and 3
    // hours the result is 3, of -2 alone it is zero.
    auto longest = ServerTime::Span::zero();
    for (const SharedCard& card : MiscCards())
        if (card->fID == cardID && !card->timeStamps.empty())
            longest = std::max(longest, card->timeStamps[0].SpanToServer());
    return longest;
}

std::uint64_t ProfileManager::GetCrownMask(const SharedCards& cards)
{
    constexpr std::string_view crown = "miscCrown_";
    std::uint64_t mask = 0;
    for (const SharedCard& card : cards) {
        if (!card->fID.starts_with(crown) || card->timeStamps.empty() || !card->timeStamps[0].IsInTheFuture())
            continue;
        // Names such as "miscCrown_DirectPM" have no number after the prefix, and set no bit.
        const std::optional<std::int32_t> number = FromText<std::int32_t>(std::string_view(card->fID).substr(crown.size()));
        // The mask has 64 bits, and a shift beyond them would be undefined. Crowns 0 and 5
        // together give 33.
        if (number && *number >= 0 && *number < 64)
            mask |= std::uint64_t(1) << *number;
    }
    return mask;
}

std::int64_t ProfileManager::GetNumericGlobalVersion()
{
    return FromText<std::int64_t>(GlobalVersion::Version).value_or(0);
}

std::int64_t ProfileManager::GetNumericClientVersion(std::string_view version)
{
    // `npos` is the greatest value, so the minimum is whichever mark is found, or the first of
    // both. Both have three characters: "1.2_WW345" gives 345.
    const std::size_t start = std::min(version.find("_WW"), version.find("_SL"));
    return start == version.npos ? 0 : FromText<std::int64_t>(version.substr(start + 3)).value_or(0);
}

std::int32_t ProfileManager::AttributeRemapValue(std::int32_t raw, const std::vector<std::int32_t>& from,
                                                 const std::vector<std::int32_t>& to)
{
    // Points without a partner in the other list aren't used. Writing `i + 1` instead of
    // subtracting keeps empty lists from wrapping around.
    for (std::size_t i = 0; i + 1 < std::min(from.size(), to.size()); ++i) {
        // Passing this test means that the two points differ, so the division below is never by
        // zero.
        if (from[i] <= raw && raw < from[i + 1]) {
            // Reckoned in 64 bits, since the product may not fit into 32. From {10, 20} to {100,
            // 200}, 15 gives 100 + 100 * 5 / 10 = 150; fractions are cut off.
            const std::int64_t rise = std::int64_t(to[i + 1]) - to[i];
            return static_cast<std::int32_t>(to[i] + rise * (std::int64_t(raw) - from[i]) / (std::int64_t(from[i + 1]) - from[i]));
        }
    }
    return raw;
}

#include "player/ProfileManager.described.h"
