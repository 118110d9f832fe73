/*
 * Decides which menu follows a mission and whether it counts as won. Decide tries the cases in a
 * fixed order: a story to tell after a defeat, an arena, a match against others, then everything
 * else. Offers for a defeat come from two tables, searched by mission type or, for a boss, by the
 * weapon that the mission asks for. A due offer is broadcast, and the last case also keeps it in
 * the session.
 */
#include "flow/sessions/MissionOutcome.h"

#include "cards/MissionWords.h"
#include "core/Rand.h"
#include "flow/FlowServices.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/SessionMission.h"

namespace
{

struct WeaponOffer {
    std::string_view weapon;
    const char* offerType;
};

constexpr WeaponOffer missionOffers[] = {{MissionWords::rifleMissionType, "DieRifle"},
                                         {MissionWords::shotgunMissionType, "DieShotgun"},
                                         {MissionWords::pistolMissionType, "DieHandgun"},
                                         {MissionWords::automaticMissionType, "DieAutomatic"}};
constexpr WeaponOffer bossOffers[] = {{MissionWords::rifleMissionType, "DieRifleBoss"},
                                      {MissionWords::automaticMissionType, "DieAutomaticBoss"},
                                      {MissionWords::pistolMissionType, "DieHandgunBoss"},
                                      {MissionWords::shotgunMissionType, "DieShotgunBoss"}};

std::string FindOffer(std::span<const WeaponOffer> offers, std::string_view weapon, const std::string& otherwise)
{
    const auto found = std::ranges::find(offers, weapon, &WeaponOffer::weapon);
    return found == offers.end() ? otherwise : found->offerType;
}

// A boss whose weapon isn't in the table leaves the current offer as it was. Mission types without
// an entry get "DieStory"; the others get their weapon's offer, or "DieAmmo" when the draw is 1.
std::string ChooseOffer(const SessionMission& mission, const std::string& current)
{
    const std::string type = mission.MissionType();
    if (type == MissionWords::bossMissionType)
        return FindOffer(bossOffers, mission.MinimumWeaponType(), current);
    const std::string offer = FindOffer(missionOffers, type, "");
    if (offer.empty())
        return "DieStory";
    return Rand::RandomInt(2) == 1 ? "DieAmmo" : offer;
}

void AnnounceOffer(const std::string& offerType)
{
    if (!offerType.empty())
        FlowServices::offerBecameDue->Broadcast("offerBecameDue", offerType);
}

/// The first time that it is lost.
bool HasStoryToTell(const SessionMission& mission, bool win)
{
    const std::string story = mission.GetStoryFail();
    // The callback stands last, so it isn't asked after a win, without a story, or when objective
    // 0 had been reached before.
    return !win && !story.empty() && !mission.CachedObjectiveState(0) && !(*FlowServices::checkAndSetStoryDone)(story);
}

} // namespace

MissionOutcome MissionOutcome::Decide(GameSession& session, SessionMission& mission, bool win)
{
    if (HasStoryToTell(mission, win)) {
        mission.showMissionComplete = false;
        // Only a boss announces an offer beside the story, and the session's own offerType stays
        // untouched. Without a matching weapon the empty text keeps AnnounceOffer silent.
        if (mission.MissionType() == MissionWords::bossMissionType)
            AnnounceOffer(FindOffer(bossOffers, mission.MinimumWeaponType(), ""));
        return {false, MenuModes::storyBoard, (*FlowServices::tellDefeat)(mission.GetStoryFail())};
    }
    if (mission.MissionType() == MissionWords::arenaMissionType) {
        // The place replaces the win that was passed in: place 1 is a defeat even if win was true.
        const int place = mission.UpdateMissionScorecard();
        FlowServices::showFinalScorecard->Broadcast("showFinalScorecard");
        return {place == 0, MenuModes::arenaMission};
    }
    // Leaves before the offers, so a lost match against others makes none due.
    if (mission.IsPVP())
        return {win, session.AliasedMissionInstance() ? MenuModes::missionComplete : MenuModes::pvp1v1Lobby};
    if (!win) {
        session.offerType = ChooseOffer(mission, session.offerType);
        AnnounceOffer(session.offerType);
    }
    return {win, MenuModes::missionComplete};
}
