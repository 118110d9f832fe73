// MissionRequests.h: what the game asks the server around playing: missions, the arena, raid bosses, live events and rewards. The server
// gives the rewards, and tells what has changed before the request is complete.
#pragma once

#include "server/MetaUTF8String.h"
#include "server/RequestHandle.h"

enum class MetaReason : std::int32_t { Undefined = 0, Quit = 1 };

/// How a mission or a match has ended. Cash is whole units of it.
struct MetaEndMissionData {
    REFLECTED(MetaEndMissionData)

    KEY("w") bool win = false;
    KEY("r") MetaReason reason = MetaReason::Undefined;
    KEY("o") std::optional<std::vector<bool>> objectives; ///< whether each was reached; nothing for the arena
    KEY("h") std::int32_t headShotBase = 0;               ///< cash
    KEY("e") std::int32_t headShotBonus = 0;
    KEY("a") std::int32_t headShots = 0;
    KEY("m") std::int32_t multiKillBase = 0; ///< cash
    KEY("u") std::int32_t multiKillBonus = 0;
    KEY("l") std::int32_t multiKills = 0;
    KEY("c") std::int32_t extraCashBonus = 0;
    KEY("p") std::int32_t clanPointsBonusPercent = 0;
    KEY("hp") std::int32_t heroPointsBonusPercent = 0;
    KEY("v") std::int32_t vipCashBonus = 0;

    // ---- Trophies of a match: beyond those that each victory or defeat brings

    KEY("tw") std::int32_t trophiesWon = 0;
    KEY("tl") std::int32_t trophiesLost = 0;
    KEY("s") std::int32_t keepWinStreak = 0;
    KEY("sr") std::int32_t winStreakRoll = 0;
    KEY("t1") std::int32_t buffTrophies = 0;
    KEY("t2") std::int32_t perkTrophies = 0;
    KEY("t3") std::int32_t squadTrophies = 0;
    KEY("t4") std::int32_t headShotTrophies = 0;
    KEY("t5") std::int32_t trophyHeadShots = 0;

    // ---- The arena

    KEY("k") std::int32_t place = 0; ///< 0 for the best, -1 for none
    KEY("cp") std::int32_t cashPickups = 0;
    KEY("aa") std::int32_t rankCash = 0;
    KEY("ab") std::int32_t winStreakCash = 0;
    KEY("ac") std::int32_t killingSpreeCash = 0;
    KEY("ad") std::int32_t noDeathCash = 0;
    KEY("ae") std::int32_t headShotCash = 0;
    KEY("af") std::int32_t rewardPercent = 0; ///< of other missions: by how many per cent buffs raise the reward
    KEY("st") std::int32_t score = 0;
    KEY("sk") std::int32_t scoreKill = 0;
    KEY("sh") std::int32_t scoreHeadshot = 0;
    KEY("sb") std::int32_t scoreBodyshot = 0;
    KEY("sa") std::int32_t scoreArmshot = 0;
    KEY("sl") std::int32_t scoreLegshot = 0;
    KEY("so") std::int32_t scoreOneShot = 0;
    KEY("sf") std::int32_t scoreFast = 0;
    KEY("sd") std::int32_t scoreLongDistance = 0;
    KEY("sm") std::int32_t scoreMultiKill = 0;
    KEY("sp") std::int32_t scorePerk = 0;

    // ---- What else has happened

    KEY("ps") std::int32_t slowMotions = 0; ///< how often each power was used
    KEY("pc") std::int32_t scanners = 0;
    KEY("po") std::int32_t supercharges = 0;
    KEY("zk") std::int32_t killMedals = 0;
    KEY("bd") std::int64_t raidBossDamage = 0;
    KEY("bn") std::int32_t raidBossHits = 0;
    KEY("bm") float raidBossMult = 0;
    KEY("ht") std::int32_t hiddenTargets = 0;
    KEY("ck") std::int32_t kills = 0; ///< of a story mission
    KEY("ev") bool canPlayEvents = false;
    KEY("hs") float healthStart = 0;
    KEY("he") float healthEnd = 0;
    KEY("dt") float damageReceived = 0;
    KEY("hn") std::int32_t hitsReceived = 0;
    KEY("dm") std::int32_t enemyMisses = 0;
    KEY("dh") std::int32_t enemyHits = 0;
    KEY("ws") std::int32_t winStreakBuff = 0;
    KEY("rb") std::int32_t raidBossChance = 0;
};

/// What somebody has reached in an arena.
struct MetaArenaScores {
    REFLECTED(MetaArenaScores)

    KEY("InternalID2") MetaID internalID2; ///< of the player; not valid for a made-up opponent
    KEY("Name") MetaUTF8String name;
    KEY("Score") std::int32_t score = 0;
    KEY("Kills") std::int32_t kills = 0;
    KEY("Deaths") std::int32_t deaths = 0;
    KEY("HeadPack") std::int64_t headPack = 0; ///< his looks
    KEY("CartelID") MetaID cartelID;
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("CartelIcon") std::int32_t cartelIcon = 0;
    KEY("League") std::int32_t league = 0;
    KEY("Weapon") std::string weapon; ///< that he shows, by its friendly id
    KEY("Level") std::int32_t level = 0;
    KEY("XP") std::int64_t xp = 0;
};

// ---- Missions. They are named by their set and their place in it

/// The energy is that of an arena or event; the pack names a raid boss. Empty and 0 for all others.
std::shared_ptr<RequestHandle> RequestStartMission(std::string missionHash, std::string stageHash, std::string json, std::string rbPack,
                                                   std::int32_t energy, RequestHandle::Listener listener = {});
/// As older servers know it.
std::shared_ptr<RequestHandle> RequestEndMission(const MetaEndMissionData& data, std::string json, RequestHandle::Listener listener = {});
/// The context is "SCA" for the showcase of an arena event.
std::shared_ptr<RequestHandle> RequestEndMission2(const MetaEndMissionData& data, std::string json, std::string context,
                                                  RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestUnlockRegion(std::int32_t region, RequestHandle::Listener listener = {});

/// Of opponents for that mission.
RecordRequest<std::vector<MetaArenaScores>> RequestArenaGetScores(std::string missionHash, std::string stageHash,
                                                                  RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestArenaSetScore(std::string missionHash, std::string stageHash, std::int32_t score, std::int32_t kills,
                                                    std::int32_t deaths, RequestHandle::Listener listener = {});

// ---- Raid bosses

struct MetaRaidBoss {
    REFLECTED(MetaRaidBoss)

    KEY("F") std::int64_t foundTime = 0;  ///< in seconds since 1970; together with slot and level it names the boss
    KEY("E") std::int64_t escapeTime = 0; ///< the same
    KEY("S") std::int32_t slot = 0;
    KEY("C") std::string code;
    KEY("L") std::int32_t level = 0; ///< 0 for the first of a slot
    KEY("B") std::int64_t totalHealth = 0;
    KEY("H") std::int64_t health = 0;
    KEY("T") std::int32_t tokens = 0; ///< these two: the reward
    KEY("X") std::int32_t experience = 0;
    KEY("D") bool done = false;
    KEY("A") std::string attacks; ///< JSON: a list of MetaRBAttack, or empty
};

struct MetaRBAttack {
    REFLECTED(MetaRBAttack)

    KEY("P") std::string profile; ///< of the attacker
    KEY("A") std::int32_t attempts = 0;
    KEY("D") std::int64_t damage = 0;
    KEY("C") bool closed = false; ///< he is done with the boss
};

struct MetaRBData {
    REFLECTED(MetaRBData)

    KEY("TimeStamp") std::int64_t timeStamp = 0; ///< when the event began, in seconds since 1970
    KEY("Bosses") std::vector<MetaRaidBoss> bosses;
    KEY("ChanceStory") float chanceStory = 0; ///< to find one, in per cent
    KEY("ChancePvP") float chancePvP = 0;
    KEY("ChanceArena") float chanceArena = 0;
};
/// What the answers to the four requests have told of one event, the oldest boss first. All but the first tell only of those concerned.
inline Global<MetaRBData> raidBossData;

std::shared_ptr<RequestHandle> RequestRBGetAll(RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestRBGetOne(std::string rbPack, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestRBClose(std::string rbPack, RequestHandle::Listener listener = {});
/// Whether it was this player who has bought the slot, ProfileManager::iDidIt tells afterwards.
std::shared_ptr<RequestHandle> RequestRBBuy(std::int32_t reqSlot, RequestHandle::Listener listener = {});

// ---- Live events

/// Opens the stage of that index.
std::shared_ptr<RequestHandle> RequestBuySkillFill(std::int32_t skillLevel, RequestHandle::Listener listener = {});
/// The overkill is that of the player, or of his whole cartel. Who buys one reads ProfileManager::iDidIt afterwards: if it's false, it was
/// active already.
std::shared_ptr<RequestHandle> RequestPersonalTriggerOverKill(RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestPersonalBuyOverKill(std::int32_t hard, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestCartelTriggerOverKill(RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestCartelBuyOverKill(std::int32_t hard, RequestHandle::Listener listener = {});
/// The one that the track has at that score.
std::shared_ptr<RequestHandle> RequestChallengeReward(std::int32_t track, std::int32_t value, RequestHandle::Listener listener = {});
/// Area 0 has the points of the day, 1 those of a season, with its pool as the section.
std::shared_ptr<RequestHandle> RequestChallengePoints(std::int32_t area, std::int32_t section, std::string id,
                                                      RequestHandle::Listener listener = {});

// ---- Bars and daily rewards

std::shared_ptr<RequestHandle> RequestStarBarReward(std::int32_t region, std::int32_t index, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestZombBarReward(std::int32_t index, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestEventStarBarReward(std::int32_t eventType, std::int32_t index, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestFriendBarReward(std::int32_t index, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestQuestFinish(std::string questUID, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestDailyReward(RequestHandle::Listener listener = {});
/// Days count from 1.
std::shared_ptr<RequestHandle> RequestPickDailyReward(std::int32_t day, std::int32_t index, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestDailyEvent(RequestHandle::Listener listener = {});
