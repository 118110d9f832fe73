/*
 * Answers questions about cartels from the player's profile, the server's constants and cached
 * data. Only OnCartelChanged fetches anything, after it has emptied the caches. The language
 * functions share one list of supported languages and treat bits that aren't exactly one of them
 * as international. Permits are looked up by rank and position, and whatever lies outside the
 * server's lists is forbidden.
 */
#include "frontend/cartels/CartelHelpers.h"

#include "cards/CardServices.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/Highscores.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/GameCulture.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

/// The languages that a cartel can speak, in the server's order.
std::vector<const LanguageInfo*> GetLanguages()
{
    std::vector<const LanguageInfo*> languages;
    for (const std::string& name : MetaConstsManager::metaConsts->languageSortedAvailableList)
        if (const LanguageInfo* info = LanguageManager::Instance()->LanguageDic().TryGet(name); info && info->isSupported2 != 0)
            languages.push_back(info);
    return languages;
}

std::int64_t GetBit(const LanguageInfo& language)
{
    // The shift is unsigned so that bit 63 works too, and the mask keeps it below 64.
    return static_cast<std::int64_t>(std::uint64_t(1) << (language.maskBitIndex & 63));
}

/// Null for international.
const LanguageInfo* FindSingleLanguage(std::int64_t bits)
{
    // The bits must be equal, so two languages together fit none, and neither does 0.
    for (const LanguageInfo* language : GetLanguages())
        if (GetBit(*language) == bits)
            return language;
    return nullptr;
}

std::string GetRefusalText(const std::string& reason, std::string_view part)
{
    // Each part falls back by itself: the reason "Full" gives TX_CARTEL_Error_Full_Title if that
    // text exists, or else TX_CARTEL_GenericError_Title.
    const std::string key = fmt::format("TX_CARTEL_Error_{}_{}", reason, part);
    return TextManager::GetHasMessage(key) ? key : fmt::format("TX_CARTEL_GenericError_{}", part);
}

} // namespace

bool CartelHelpers::GetIsPlayerCartelValid()
{
    const auto* player = ProfileManager::NullableInstance();
    return player && player->GetProfile().cartelUID.Valid();
}

MetaID CartelHelpers::GetPlayerCartelID()
{
    return GetIsPlayerCartelValid() ? ProfileManager::Instance()->GetProfile().cartelUID : MetaID();
}

bool CartelHelpers::GetCanEditCartel(const CartelData* cartelData)
{
    using enum MetaCartelPermitIndex;
    if (!cartelData)
        return false;
    if (ProfileManager::Instance()->GetProfile().specere && (MetaConstsManager::metaConsts->uiBlackSpotMask & bsMaskCartelEdit))
        return false;
    return std::ranges::any_of(std::array{ChangeCartelAccess, ChangeCartelDescription, ChangeCartelIcon},
                               [player = cartelData->GetPlayer()](auto permit) { return CheckCartelMemberPermit(player, permit); });
}

bool CartelHelpers::GetCanInvitePlayerToCartel(const MetaID& viewedCartelUID)
{
    // Who is in no cartel can be invited; only the player's own cartel is ruled out. His permit to
    // invite isn't looked at here, so callers check it separately.
    return GetIsPlayerCartelValid() && (!viewedCartelUID.Valid() || viewedCartelUID != GetPlayerCartelID());
}

// ---- Members

bool CartelHelpers::CheckCartelMemberPermit(MetaCartelRank rank, MetaCartelPermitIndex index)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The rank's value picks the row, so these must stay in the order of MetaCartelRank.
    const std::array permits{&consts.cartelLeaderPermit, &consts.cartelCoLeaderPermit, &consts.cartelElderPermit,
                             &consts.cartelMemberPermit};
    // A negative value becomes huge here and fails the test below, as does a position beyond the
    // end of a short list.
    const auto row = static_cast<std::size_t>(rank);
    const auto column = static_cast<std::size_t>(index);
    return row < permits.size() && column < permits[row]->size() && (*permits[row])[column];
}

bool CartelHelpers::CheckCartelMemberPermit(const MetaCartelMember* member, MetaCartelPermitIndex index)
{
    return member && CheckCartelMemberPermit(member->rank, index);
}

bool CartelHelpers::GetIsOnline(const MetaCartelMember& member)
{
    if (member.lastActive == ServerTime())
        return false;
    // His own entry may be as old as the cache, so its time doesn't count.
    if (member.profileID.Valid() && member.profileID == ProfileManager::Instance()->GetAnalID())
        return true;
    // The others report once in a period, and the cache may be half a period old: with 10 minutes,
    // somebody last active 15 minutes ago is still online.
    return member.lastActive.SpanFromServer() <= CartelDataManager::GetRefreshMemberPeriod() + CartelDataManager::GetCacheLifetime();
}

std::string CartelHelpers::FormatOnlineText(const MetaCartelMember& member)
{
    if (member.lastActive == ServerTime())
        return {};
    return GetIsOnline(member) ? TextManager::Msg("TX_CARTEL_Info_IsOnline") : FormatTimeAgo(member.lastActive.AbsSpanFromServer());
}

int CartelHelpers::Compare(const MetaCartel& x, const MetaCartel& y)
{
    // The member counts are swapped to sort downwards: if the rest is equal, 40 members against 30
    // compares 30 with 40, which is less, so the larger cartel comes first.
    const auto order = std::tuple(x.access, x.minTrophies, y.numMembers) <=> std::tuple(y.access, y.minTrophies, x.numMembers);
    if (order != 0)
        return order < 0 ? -1 : 1;
    return CompareStringsForGameCulture(x.name.text, y.name.text);
}

// ---- Languages

std::vector<std::int64_t> CartelHelpers::GetLanguageChoices()
{
    std::vector<std::int64_t> choices{0};
    for (const LanguageInfo* language : GetLanguages())
        choices.push_back(GetBit(*language));
    return choices;
}

std::int64_t CartelHelpers::ResolveSingleLanguage(std::int64_t languageBits)
{
    return FindSingleLanguage(languageBits) ? languageBits : 0;
}

std::string CartelHelpers::GetResolvedSingleLanguageName(std::int64_t languageBits)
{
    const LanguageInfo* language = FindSingleLanguage(languageBits);
    return TextManager::Msg("TX_LANGUAGE_" + (language ? language->languageName : "International"));
}

bool CartelHelpers::MatchesPlayerLanguage(std::int64_t languageBits)
{
    if (!FindSingleLanguage(languageBits))
        return true;
    const std::vector<const LanguageInfo*> languages = GetLanguages();
    // If the game's language isn't in the server's list, only international cartels match.
    const auto own = std::ranges::find(languages, LanguageManager::Instance()->GameLanguage(), &LanguageInfo::languageName);
    return own != languages.end() && (languageBits & GetBit(**own)) != 0;
}

// ---- What the server says

bool CartelHelpers::JoinClanGracefulFailed(const Reply& reply)
{
    // Other failures get no dialog here, so callers must test the outcome as well.
    if (reply.outcome != Outcome::Declined)
        return false;
    std::string reason = reply.errorText;
    // The reason becomes part of a text key, so "Cartel Full" turns into "CartelFull". The letter
    // is unsigned because std::isspace must not get a negative char.
    std::erase_if(reason, [](unsigned char letter) { return std::isspace(letter); });
    if (!reason.empty())
        ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = GetRefusalText(reason, "Title"),
                                                                .prompts = {GetRefusalText(reason, "Message")},
                                                                .positivePrompt = GetRefusalText(reason, "ButtonText"),
                                                                .fader = DialogBasePayload::FaderType::Dark});
    return true;
}

Task<CartelPtr> CartelHelpers::OnCartelChanged()
{
    (*CardServices::consumeTutorialStep)("joinClan");
    ClearLeaderboardCaches();
    auto* cartels = CartelDataManager::Instance();
    // This must come before the fetch, which might otherwise return the cartel as it was before
    // the change.
    cartels->DropAllCaches();
    co_return co_await cartels->FetchPlayerCartel();
}
