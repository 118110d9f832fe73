/*
 * Checks what the menus remember and count about cards: which are new, which rewards are the first
 * of their kind, how many can be upgraded, how far the hero's experience reaches and which star
 * bar rewards are collected. The card tests share one fixture with a perk, a squad card and two
 * weapons, and LogIn switches between players. New cards are looked up by the current player and
 * by the cards he owns. Upgrade counts follow changes of cards, of time and of the catalogue, and
 * badges are told of them from the frame loop.
 */
#include "cards/CardUIStateManager.h"
#include "cards/HeroExperience.h"
#include "cards/StarBarManager.h"
#include "cards/kinds/GearCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/MenuModes.h"
#include "data/PlayerPrefsHelper.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"

namespace
{

class CardUIStateTest : public CardsTest
{
protected:
    CardUIStateTest()
    {
        // Two cards of pCalm complete rank 1, since its last step has level 2, and only that step
        // has a cost. The mission types are given only for the base step.
        Define<PerkCardDefinition>(R"([
            {"friendlyID": "pCalm_1_0", "cardType": "perk", "baseID": "pCalm_1_0", "rank": 1, "unlockRank": 1, "missionTypes": ["pvp", "story"],
                "levelUpID": "pCalm_1_2"},
            {"friendlyID": "pCalm_1_2", "cardType": "perk", "baseID": "pCalm_1_0", "rank": 1, "level": 2, "levelUpID": "pCalm_2_0",
                "levelUpCost": ["commodityCash:5"]},
            {"friendlyID": "pCalm_2_0", "cardType": "perk", "baseID": "pCalm_1_0", "rank": 2}
        ])");
        // This one goes from its first step straight to rank 2, so it can be upgraded without
        // collecting any further cards.
        Define<SquadCardDefinition>(R"([
            {"friendlyID": "sMila_1_0", "cardType": "squad", "baseID": "sMila_1_0", "rank": 1, "unlockRank": 1, "levelUpID": "sMila_2_0",
                "levelUpCost": ["commodityCash:5"]},
            {"friendlyID": "sMila_2_0", "cardType": "squad", "baseID": "sMila_1_0", "rank": 2}
        ])");
        Define<WeaponCardDefinition>(R"([
            {"friendlyID": "weaponRifle", "cardType": "weapon"}, {"friendlyID": "weaponRifleHeavy", "cardType": "weapon"}
        ])");
        UseDefinitions();
        LogIn("first");
    }

    // Logging in starts with an empty profile, so a test has to give the player his cards again
    // after each switch.
    static void LogIn(const char* player)
    {
        ProfileManager::Instance()->BootReset();
        ProfileManager::Instance()->SetIdentity({.profileID = MetaID(player), .profileSecret = MetaID("s")});
    }
    static CardUIStateManager& Manager() { return *CardUIStateManager::Instance(); }
};

class Badge final : public Component, public ICardBadge
{
    REFLECTED_OBJECT(Badge)

public:
    bool CanShow() const override { return IsEnabled(); }
    // Keeps the count of each call, so a test sees both the numbers and how often the badge was
    // told.
    void Show(const UINotifyCounts& counts) override { shown.push_back(counts.info); }

    TRANSIENT std::vector<std::int64_t> shown;
};

} // namespace

DESCRIBE(Badge, Component){};

TEST_F(CardUIStateTest, NewCardsAreRememberedForEachPlayer)
{
    // calm names rank 1 while the player gets rank 2 below. Both have the same baseID and so count
    // as one card.
    const MetaCard calm{.fID = "pCalm_1_0"}, heavy{.fID = "weaponRifleHeavy"};
    EXPECT_FALSE(Manager().GetIsNewCard(calm));
    Manager().AddNewCard(calm);
    EXPECT_FALSE(Manager().GetIsNewCard(calm)) << "The player hasn't got it.";
    Own("pCalm_2_0");
    Own("weaponRifleHeavy");
    Manager().AddNewCard(calm);
    Manager().AddNewCard(heavy);
    EXPECT_TRUE(Manager().GetIsNewCard({.fID = "pCalm_1_2"})) << "Another rank is the same card.";

    LogIn("second");
    EXPECT_FALSE(Manager().GetIsNewCard(calm));
    LogIn("first");
    // A lookup while the profile is still empty must not clear the stored entries, which the check
    // after the cards are back proves.
    EXPECT_FALSE(Manager().GetIsNewCard(calm)) << "There are no cards yet, which may not make it forgotten.";
    Own("pCalm_2_0");
    // The name is the beginning of weaponRifleHeavy, but another card. It doesn't keep the entry
    // of the heavy one alive.
    Own("weaponRifle");
    EXPECT_TRUE(Manager().GetIsNewCard(calm));
    EXPECT_FALSE(Manager().GetIsNewCard(heavy)) << "He has lost it.";
    // The removal has to be stored as well: it must hold after another player has logged in and
    // out.
    Manager().RemoveNewCard(calm);
    LogIn("second");
    Own("pCalm_2_0");
    EXPECT_FALSE(Manager().GetIsNewCard(calm));
    LogIn("first");
    Own("pCalm_2_0");
    EXPECT_FALSE(Manager().GetIsNewCard(calm));

    LogIn("third");
    // A loop that believed this count would look for over two billion entries.
    PlayerPrefsHelper::WriteInt("UI_CUSM_perk_NewCardCount", std::numeric_limits<std::int32_t>::max());
    Own("pCalm_2_0");
    EXPECT_FALSE(Manager().GetIsNewCard(calm)) << "A damaged count holds nobody up.";
}

TEST_F(CardUIStateTest, TellsWhichRewardsAreTheFirstOfTheirKind)
{
    const auto isNew = [](const char* card) { return CardUIStateManager::GetIsNewlyRewardedCard({.fID = card}); };
    EXPECT_FALSE(isNew("sMila_1_0")) << "There is no snapshot.";
    Own("pCalm_1_0");
    Own("weaponRifleHeavy");
    // Takes the snapshot that later questions are compared with, so it has to come after the owned
    // cards and before the rewards.
    CardUIStateManager::PrepareForCardRewards();
    // Names are compared as a whole: pCal is only the beginning of the owned pCalm, and
    // weaponRifle of weaponRifleHeavy. Both are new.
    EXPECT_TRUE(isNew("sMila_1_0") && isNew("weaponRifle") && isNew("pCal_1_0"));
    // Another rank of an owned perk isn't new. Commodities, chests and an empty name don't count
    // as new either, though the player owns none of them here.
    EXPECT_FALSE(isNew("pCalm_2_0") || isNew("weaponRifleHeavy") || isNew("commodityCash") || isNew("miscChest") || isNew(""));
}

TEST_F(CardUIStateTest, BadgesCountUpgradesWhenCardsChange)
{
    auto& badge = SceneObject::Create("Badge").AddComponent<Badge>();
    Manager().AddTrackedNotify(badge, "pvp", "perk", "squad");
    Own("sMila_1_0");
    Own("pCalm_1_0", 1);
    World::Frame(0);
    EXPECT_TRUE(badge.shown.empty()) << "There are no menus.";
    // Badges are told only while a menu is open. The first of the next two frames shows 1, for the
    // squad card, as pCalm has one card of two. The other shows nothing because nothing changed.
    currentMenuMode = MenuModes::map;
    World::Frame(0);
    World::Frame(0);
    // The second card completes the rank, which raises the count to 2.
    Own("pCalm_1_0", 2);
    World::Frame(0);
    EXPECT_EQ(badge.shown, (std::vector<std::int64_t>{1, 2}));
    // pCalm lists pvp and story. "arena" belongs to neither, while "rifle" is accepted under one
    // of them.
    EXPECT_EQ(Manager().GetUpgradeCount("arena", "perk"), 0);
    EXPECT_EQ(Manager().GetUpgradeCount("rifle", "perk"), 1);
    EXPECT_EQ(Manager().GetNotifyCount("mtALL", "perk", "squad").info, 2);

    // The manager must let go of a badge that is destroyed. The change afterwards would reach it
    // otherwise, so getting through the last frame is the test.
    World::Destroy(&badge.GetSceneObject());
    World::Frame(0);
    Own("pCalm_1_0", 3);
    World::Frame(0);
}

TEST_F(CardUIStateTest, EachChangeOfACardIsCountedAlsoWhereOthersDependOnIt)
{
    // Unlocking needs rank 2, so the 2 cards of rank 1 are what makes pBold ready. pMeek has no
    // steps and adds nothing to the count; it serves to change the profile.
    Define<PerkCardDefinition>(R"([
        {"friendlyID": "pBold_1_0", "cardType": "perk", "baseID": "pBold_1_0", "rank": 1, "unlockRank": 2, "missionTypes": ["pvp"],
            "levelUpID": "pBold_1_2"},
        {"friendlyID": "pBold_1_2", "cardType": "perk", "baseID": "pBold_1_0", "rank": 1, "level": 2, "levelUpID": "pBold_2_0",
            "levelUpCost": ["commodityCash:5"]},
        {"friendlyID": "pBold_2_0", "cardType": "perk", "baseID": "pBold_1_0", "rank": 2},
        {"friendlyID": "pMeek", "cardType": "perk"}
    ])");
    UseDefinitions();
    // Separate instance IDs let the player have several copies of one perk, and the same ID again
    // replaces that copy. The count is asked right after each change, without a frame between, so
    // a stale one would show.
    const auto own = [](const char* id, const char* friendlyID, std::int64_t value, std::optional<ServerTime> levelUpTime = {}) {
        ProfileManager::Instance()->AddCard({.fID = friendlyID, .iID = MetaID(id), .value = value, .levelUpTime = levelUpTime});
        return Manager().GetUpgradeCount("pvp", "perk");
    };
    EXPECT_EQ(own("a", "pMeek", 0), 0);
    EXPECT_EQ(own("b", "pBold_1_0", 0), 0);
    // The new copy has enough cards, but b comes before it with none, and b decides for both.
    EXPECT_EQ(own("c", "pBold_1_0", 2), 0) << "The first of them tells how far the perk has come.";
    // Now the first copy has its 2 cards, and b and c both count.
    EXPECT_EQ(own("b", "pBold_1_0", 2), 2);
    EXPECT_EQ(own("a", "pBold_1_0", 0), 0) << "Now this one is the first.";
    Lose("a");
    EXPECT_EQ(Manager().GetUpgradeCount("pvp", "perk"), 2);

    const DateTime now = ServerClock::GetServerTime();
    // Only b is busy, so c is still counted.
    EXPECT_EQ(own("b", "pBold_1_0", 2, ServerTime(now + std::chrono::hours(1))), 1) << "It is being upgraded.";
    // The upgrade ends by time alone, without a change to b. Adding an unrelated perk then has to
    // bring b back into the count.
    ServerClock::SetServerTime(now + std::chrono::hours(2));
    EXPECT_EQ(own("d", "pMeek", 0), 2);
    // No Define came before, so the new catalogue is empty, and counts made with the old one must
    // not survive.
    UseDefinitions();
    EXPECT_EQ(own("d", "pMeek", 1), 0) << "There are no perks any more.";
}

TEST_F(CardUIStateTest, ACardThatCallsItselfAnotherKindCountsAsWhatItIs)
{
    // The definition is a GearCardDefinition whose cardType says "perk". The class decides, so it
    // must not be counted among the perks.
    Define<GearCardDefinition>(R"([
        {"friendlyID": "gHat_1_0", "cardType": "perk", "baseID": "gHat_1_0", "rank": 1, "unlockRank": 1, "levelUpID": "gHat_2_0",
            "levelUpCost": ["commodityCash:5"]},
        {"friendlyID": "gHat_2_0", "cardType": "perk", "baseID": "gHat_1_0", "rank": 2}
    ])");
    UseDefinitions();
    Own("gHat_1_0");
    EXPECT_EQ(Manager().GetUpgradeCount("pvp", "perk"), 0);
}

TEST_F(CardUIStateTest, ExperiencePaysForLevels)
{
    // Level 1 takes 100 experience and level 2 another 200. The cash in the first cost plays no
    // part in the sums.
    Define<HeroCardDefinition>(R"([
        {"friendlyID": "heroHero_1_1", "cardType": "hero", "level": 1, "levelUpID": "heroHero_1_2", "levelUpCost": ["commodityCash:9", "commodityXP:100"]},
        {"friendlyID": "heroHero_1_2", "cardType": "hero", "level": 2, "levelUpID": "heroHero_1_3", "levelUpCost": ["commodityXP:200"]},
        {"friendlyID": "heroHero_1_3", "cardType": "hero", "level": 3, "levelColour": "0000FF"}
    ])");
    UseDefinitions();
    struct Case {
        std::int64_t total;
        std::int32_t level;
        std::int64_t progress, required;
        float normalised;
    };
    // 250 is 100 for the first level and 150 of the next 200. Past the last level the requirement
    // stays that of the step before: 400 - 300 = 100 of 200.
    for (const Case& expected : std::initializer_list<Case>{{99, 1, 99, 100, 0.99f}, {250, 2, 150, 200, 0.75f}, {400, 3, 100, 200, 0.5f}}) {
        const XPProgress progress = GetXPProgress(expected.total);
        EXPECT_EQ(progress.level, expected.level);
        EXPECT_EQ(progress.progressToNextLevel, expected.progress);
        EXPECT_EQ(progress.requiredXPForNextLevel, expected.required);
        EXPECT_FLOAT_EQ(progress.GetNormalised(), expected.normalised);
    }
    // The way back: 100 + 200 for the two levels passed, plus the 40 within the third.
    EXPECT_EQ(GetTotalXP(3, 40), 340);
    EXPECT_EQ(GetTotalXP(1, 40), 40);
    EXPECT_EQ(GetXPProgressColour(3), Color(0, 0, 1, 1));
    // There is no level 4, so its colour is the fallback, magenta.
    EXPECT_EQ(GetXPProgressColour(4), Color(1, 0, 1, 1));

    EXPECT_FALSE(GetLevelUpInfo());
    EXPECT_EQ(GetHeroLevel(), 0);
    Own("heroHero_1_1");
    Own("commodityXP", 310);
    // 310 pays for 100 and 200 and leaves 10. This only says what could be done: the hero is still
    // at level 1, as the last check shows.
    EXPECT_EQ(GetLevelUpInfo()->levelsToUpgrade, 2);
    EXPECT_EQ(GetLevelUpInfo()->workingXP, 10);
    EXPECT_EQ(GetHeroXP(), 310);
    EXPECT_EQ(ProfileManager::Instance()->EvaluateExpression("heroLevel"), 1);
}

TEST_F(CardUIStateTest, StarBarsRememberWhatWasCollected)
{
    using Usage = StarBarManager::Usage;

    // Missions and MissionsMap share their rewards, which come back ordered by stars, so the entry
    // with 10 is first although it was stored last. Without a cardPack the pack is the generic
    // one.
    StarBarManager::StoreRewards(Usage::MissionsMap, {{.region = 1, .stars = 30, .cardPack = "Supply"}, {.region = 1, .stars = 10}});
    const StarBarManager::Rewards& rewards = *StarBarManager::GetForRegion(Usage::Missions, 1);
    EXPECT_EQ(rewards[0].stars, 10);
    EXPECT_EQ(rewards[0].GetRewardPackSetup().packType, CardLayout::PackType::Cardpack_Generic);
    EXPECT_EQ(rewards[1].GetRewardPackSetup().packType, CardLayout::PackType::Cardpack_Supply);
    EXPECT_EQ(StarBarManager::GetForRegion(Usage::Friends, 1), nullptr);

    const ServerTime today = ServerTime::FromSeconds(1'700'000'000);
    // Each bit is one collected reward, here 0 and 33. The shift needs 64 bits: in 32 bits reward
    // 32 could be mistaken for reward 0.
    ProfileManager::Instance()->AddCard({.fID = "miscFriendBar", .iID = MetaID("f"), .genericI = 1 | std::int64_t(1) << 33});
    // One number for each region: region 1 has 8, which is bit 3. Region 2 lies past the end and
    // counts as not collected.
    ProfileManager::Instance()->AddCard({.fID = "miscStarBar", .iID = MetaID("s"), .genericIntA = {0, 8}});
    ProfileManager::Instance()->AddCard({.fID = "miscEventKCBar", .iID = MetaID("k"), .timeStamps = {today}, .genericI = 1});
    EXPECT_TRUE(StarBarManager::GetHasRewardBeenCollected(Usage::Friends, 0, 33));
    EXPECT_FALSE(StarBarManager::GetHasRewardBeenCollected(Usage::Friends, 0, 32)) << "It isn't the first one.";
    EXPECT_TRUE(StarBarManager::GetHasRewardBeenCollected(Usage::MissionsMap, 1, 3));
    EXPECT_FALSE(StarBarManager::GetHasRewardBeenCollected(Usage::Missions, 2, 3));
    EXPECT_FALSE(StarBarManager::GetHasRewardBeenCollected(Usage::KillCount, 0, 0)) << "There is no event.";
    // Static, because the bound function outlives this scope and has to see the later assignment.
    static ServerTime date;
    StarBarManager::findActiveEvent = Bind([](Usage) { return std::optional(StarBarManager::ActiveEvent{.date = date.Time()}); });
    EXPECT_FALSE(StarBarManager::GetHasRewardBeenCollected(Usage::KillCount, 0, 0)) << "That was an earlier event.";
    // The collected bits count only if the card's time stamp is the date of the running event.
    date = today;
    EXPECT_TRUE(StarBarManager::GetHasRewardBeenCollected(Usage::KillCount, 0, 0));
}
