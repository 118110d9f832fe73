// Texts and sprites whose names the game makes of words in the data. Without them, players would read a key or see nothing.
#include "cards/CardFiles.h"
#include "cards/LeagueManager.h"
#include "cards/StarBarManager.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "frontend/boards/LeaderboardInfo.h"
#include "frontend/events/EventRecords.h"
#include "missions/play/arena/ArenaMatchDefinition.h"
#include "player/MetaMissions.h"
#include "standin/ContentCheck.h"
#include "ui/shell/NamesAndIcons.h"

namespace
{

// Runs a check on all cards of one kind. Definition is deduced from the check's second parameter,
// so passing a function also chooses the cards. File and ID are set before each call, so the
// checks themselves only have to report.
template<class Definition>
void CheckCards(ContentMistakes& mistakes, void (*check)(ContentMistakes& mistakes, const Definition& card))
{
    for (const Definition& card : mistakes.content.catalogue.GetAll<Definition>()) {
        mistakes.file = GetFileOf(card);
        mistakes.id = card.friendlyID;
        check(mistakes, card);
    }
}

// The crown "miscCrown_7" needs the text TX_PLAYERCROWN_7_ToolTip and the sprite MET_Icon_Crown_7.
// Cards with another prefix or a sortIndex of 0 are left out.
void CheckCrown(ContentMistakes& mistakes, const MiscCardDefinition& card)
{
    constexpr std::string_view crown = "miscCrown_";
    if (card.sortIndex == 0 || !card.friendlyID.starts_with(crown))
        return; // It isn't in the list of crowns.
    const std::string number = card.friendlyID.substr(crown.size());
    mistakes.ExpectText(fmt::format("TX_PLAYERCROWN_{}_ToolTip", number));
    mistakes.ExpectSprite("friendlyID", "MET_Icon_Crown_" + number);
}

// The text for the mode is always needed. The hint is expected only if the mission types lead to a
// known theme, and the affinity only if there is one. Of several affinities, just the first is
// looked at.
void CheckPerk(ContentMistakes& mistakes, const PerkCardDefinition& perk)
{
    mistakes.ExpectText(perk.GetModeKey());
    if (const auto theme = ThemeManager::GetFirstThemeFromMissionTypes(perk.missionTypes); theme != ThemeManager::Theme::Unknown)
        mistakes.ExpectText(ThemeManager::GetTextKey_PerkFullScreenCardHint(theme));
    if (!perk.playerAffinity.empty())
        mistakes.ExpectText("TX_LOADOUT_Affinity_" + perk.playerAffinity.front());
}

// Both keys are made from the weapon's theme, so a weapon without a known theme has none to check.
// Of the stats, only Damage is looked at.
void CheckWeapon(ContentMistakes& mistakes, const WeaponCardDefinition& weapon)
{
    const ThemeManager::Theme theme = ThemeManager::GetWeaponTheme(weapon);
    if (theme == ThemeManager::Theme::Unknown)
        return;
    mistakes.ExpectText(ThemeManager::GetWeaponTypePremiumPrefix(theme) + weapon.weaponType);
    mistakes.ExpectText(ThemeManager::GetTextKey_WeaponStat(theme, "Damage"));
}

// Two texts per part: for a wpart of "Ammo", they would be TX_WeaponPart_Ammo and
// TX_WeaponPart_Ammo_longdesc.
void CheckPart(ContentMistakes& mistakes, const WeaponPartCardDefinition& part)
{
    mistakes.ExpectText("TX_WeaponPart_" + part.wpart);
    mistakes.ExpectText(fmt::format("TX_WeaponPart_{}_longdesc", part.wpart));
}

// Works on the catalogue rather than on the records of one file, so CheckCards takes each card's
// file from GetFileOf.
const ContentCheck cards([](ContentMistakes& mistakes) {
    CheckCards(mistakes, &CheckCrown);
    CheckCards(mistakes, &CheckPerk);
    CheckCards(mistakes, &CheckWeapon);
    CheckCards(mistakes, &CheckPart);
});

// Names come from a league's place in the file, counted from 0, and not from a field: the third
// needs TX_LEAGUE_Name_2 and League_Shield_2. A league put in between therefore moves the names of
// all after it. Reports name a league by its min.
const ContentCheck leagues([](ContentMistakes& mistakes) {
    const auto& ladder = mistakes.Read<LeagueItem>("Leagues.JSON");
    mistakes.file = "Leagues.JSON";
    for (std::size_t i = 0; i < ladder.size(); ++i) {
        mistakes.id = std::to_string(ladder[i].min);
        mistakes.ExpectText(fmt::format("TX_LEAGUE_Name_{}", i));
        mistakes.ExpectSprite("promotion", fmt::format("League_Shield_{}", i));
    }
});

// The commodity's sprite has to exist both in colour and in grey.
const RecordCheck<LeaderboardInfo> boards("LeaderBoards.JSON", [](ContentMistakes& mistakes, const LeaderboardInfo& board) {
    mistakes.id = board.code;
    mistakes.ExpectText(fmt::format("TX_LEADERBOARD_{}_ButtonText", board.code));
    for (const bool isGrey : {false, true})
        mistakes.ExpectSprite("FID", GetCommodityAtlasSprite(board.commodity, {.ensureGreyscale = isGrey}));
});

// The sprites are asked of the event made from the record, once for overkill and once without. A
// record that makes no event is passed over.
const RecordCheck<EventRecord> events("LBEvents.JSON", [](ContentMistakes& mistakes, const EventRecord& record) {
    mistakes.id = record.code;
    if (const LiveEvent event = record.MakeEvent())
        for (const bool isForOverkill : {false, true})
            mistakes.ExpectSprite("FID", event->GetTrackedCommodityAtlasSprite(isForOverkill));
});

// The usage is a template parameter, so that each bar gets a plain function of its own with the
// two parameters that RecordCheck calls it with. Points are reported as region and index, such as
// "2:5".
template<StarBarManager::Usage usage>
void CheckPoint(ContentMistakes& mistakes, const StarBarManager::RegionRewardInfo& point)
{
    mistakes.id = fmt::format("{}:{}", point.region, point.index);
    mistakes.ExpectSprite("stars", StarBarManager::GetCommodityAtlasSprite(usage, ThemeManager::Theme::Zombie)); // Of what fills the bar.
    // Rewards need a sprite only if the point has no reward pack. From "commodityX:50", the part
    // before the colon names the sprite's commodity.
    for (const std::string& reward : point.rewards)
        if (!point.HasRewardPack() && reward.starts_with("commodity"))
            mistakes.ExpectSprite("rewards", GetCommodityAtlasSprite(reward.substr(0, reward.find(':')), {.ensure3D = true}));
}

// The three files have records of the same type and differ only in what fills the bar.
const RecordCheck<StarBarManager::RegionRewardInfo> stars("StarBar.JSON", &CheckPoint<StarBarManager::Usage::Missions>),
    friends("FriendBar.JSON", &CheckPoint<StarBarManager::Usage::Friends>),
    kills("ZombBar.JSON", &CheckPoint<StarBarManager::Usage::KillCount>);

// The key keeps a colon between mission and stage: stage 2 of a mission "abc" needs the text that
// ends in "Arena_abc:2".
const RecordCheck<ArenaMatchDefinition> matches("ArenaMatchDefs.JSON", [](ContentMistakes& mistakes, const ArenaMatchDefinition& match) {
    mistakes.id = match.friendlyID;
    mistakes.ExpectText(fmt::format("TX_CARTELMESSAGE_Brag_TopLeaderboard_Arena_{}:{}", match.missionUID, match.missionStage));
});

// The name of a region's place is made from its regionID alone, so a new ID needs a new text.
const RecordCheck<MetaCampaignData> regions("Campaign.JSON", [](ContentMistakes& mistakes, const MetaCampaignData& region) {
    mistakes.id = region.regionID;
    mistakes.ExpectText(fmt::format("TX_MISSION_{}_Location", region.regionID));
});

} // namespace
