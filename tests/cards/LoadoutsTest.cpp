/*
 * Checks what a player's loadouts add up to: open perk slots, subscription bonuses, boosts,
 * mission buffs, chosen weapons, the looks of figures and event points. The fixture defines a
 * small world of cards, buffs and loadouts, and the tests put cards into holder cards and read the
 * results without a server. Much of the state is static or belongs to singletons, such as tuning
 * values, VIP data and equipped buffs, so the order of steps within a test matters. A change of
 * subscription only counts after a frame has run.
 */
#include "cards/CardServices.h"
#include "cards/MissionWords.h"
#include "cards/ProfileCardsHelper.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/FigureLook.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/MissionBuffs.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "cards/loadouts/PerkSlots.h"
#include "cards/loadouts/PointBoosters.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

namespace
{

class LoadoutsTest : public CardsTest
{
protected:
    LoadoutsTest()
    {
        // The first loadout serves two mission types, so "story" and "rifle" lead to the same
        // cards. No loadout serves "cash".
        MissionLoadouts::loadoutData.Set({
            {"loadoutStory", {"story", "rifle"}, "equipWeapon", "equipSquad", "equipPerk", "equipSkin"},
            {"loadoutPVP", {"pvp"}, "equipWeaponPVP", "equipSquadPVP", "equipPerkPVP", "equipSkinPVP"},
        });
        // The squad rating from which each of the four slots is open. The first needs none.
        MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = {0, 100, 250, 500};
        MetaConstsManager::metaConsts->uiMissionGridVisibleTypes = {"rifle", "pistol"};
        // A perk's values go to its first buff in order: pWide gives "two 10 3" and nothing for
        // "set". Affinities are alternatives, so pScout is content with a Medic or a Scout.
        Define<PerkCardDefinition>(R"([
            {"friendlyID": "pCalm_1_0", "cardType": "perk", "baseID": "pCalm_1_0", "buffs": ["set"], "buffValues": [20]},
            {"friendlyID": "pWide_1_0", "cardType": "perk", "baseID": "pWide_1_0", "rarity": "epic", "buffs": ["two", "set"], "buffValues": [10, 3]},
            {"friendlyID": "pScout_1_0", "cardType": "perk", "baseID": "pScout_1_0", "buffs": ["set"], "buffValues": [5],
                "playerAffinity": ["Medic", "Scout"], "decreaseStat": true}
        ])");
        // The skill "two:12" sets the first variable only, and the second keeps its default of 8.
        // "nonsense" names no buff and adds nothing. Mila's skill is bound to her being the one
        // who plays; Ida's has no condition.
        Define<SquadCardDefinition>(R"([
            {"friendlyID": "sMila_1_0", "cardType": "squad", "baseID": "sMila_1_0", "rank": 1, "affinity": ["Scout"], "skinParts": ["Head:mila", "CrownP:hat"],
                "skills": ["two:12", "nonsense"], "skillConditions": ["Player=$sMila_1_0"]},
            {"friendlyID": "sOtto_1_0", "cardType": "squad", "baseID": "sOtto_1_0", "rank": 1, "affinity": ["Cook"], "skinParts": ["Head:otto"]},
            {"friendlyID": "sIda_1_0", "cardType": "squad", "baseID": "sIda_1_0", "rank": 1, "skills": ["two:4"]}
        ])");
        // One chain of three steps. Only the first names the slot, and the later ones count for
        // the same slot.
        Define<BoostCardDefinition>(R"([
            {"friendlyID": "boost_5", "cardType": "boost", "baseID": "boost_5", "slotNumber": 2, "level": 5, "bonus": 10,
                "levelUpID": "boost_10", "levelUpCost": ["crystals:100"]},
            {"friendlyID": "boost_10", "cardType": "boost", "baseID": "boost_5", "level": 10, "bonus": 20, "levelUpID": "boost_12",
                "levelUpCost": ["crystals:200"]},
            {"friendlyID": "boost_12", "cardType": "boost", "baseID": "boost_5", "level": 12, "bonus": 50, "levelUpCost": ["cash:1"]}
        ])");
        Define<CommodityCardDefinition>(
            R"([{"friendlyID": "commodityEnergy", "cardType": "commodity", "produceFID": "commodityEnergy", "produceRate": 2}])");
        Define<MiscCardDefinition>(R"([
            {"friendlyID": "miscCrown_0", "cardType": "misc"},
            {"friendlyID": "miscCrown_1", "cardType": "misc"},
            {"friendlyID": "miscCrown_12", "cardType": "misc"}
        ])");
        // The order matters where the first suitable weapon is taken: the hidden one stands before
        // the others to show that it is passed over.
        Define<WeaponCardDefinition>(R"([
            {"friendlyID": "hidden", "cardType": "weapon", "weaponType": "rifle", "hideInMenu": true},
            {"friendlyID": "rifle", "cardType": "weapon", "weaponType": "rifle", "buffs": ["two:1.5:2", "set"], "levelBuffID": "copies"},
            {"friendlyID": "heavy", "cardType": "weapon", "weaponType": "rifle"},
            {"friendlyID": "pistol", "cardType": "weapon", "weaponType": "pistol"}
        ])");
        UseDefinitions();
        // Both effects add their first variable to the stat. The default values show in the lists
        // whenever a card gives fewer values than the buff has.
        BuffManager::Instance()->SetBuffList({
            {.friendlyID = "set", .modifyStats = {"PlyDamage"}, .defaultValues = {7}, .effects = {"+[0]"}},
            {.friendlyID = "two", .modifyStats = {"ClipSize"}, .defaultValues = {5, 8}, .effects = {"+[0]"}},
        });
        // From level 1 on, the rifle brings one more "set" buff with 99. A rifle with a value of 0
        // doesn't get it.
        BuffManager::Instance()->SetWeaponLevelBuffs(
            {{.weaponBuffID = "copies", .buffType = "set", .weaponLevels = {1}, .buffValues = {99}}});
    }

    /// Puts these into the card of a loadout. An empty text leaves a slot empty.
    static void Attach(const std::string& holder, const std::vector<std::string>& cards)
    {
        MetaCard card{.fID = holder, .iID = MetaID(holder)};
        for (const std::string& id : cards) {
            card.assignedIIDs.push_back(id.empty() ? MetaID::Empty() : MetaID(id));
            // Keeps the value of a card that is already owned. A card that is new gets 0, even if
            // the profile reports a negative amount for it.
            if (!id.empty())
                Own(id, std::max<std::int64_t>(ProfileManager::Instance()->Commodity(id), 0));
        }
        ProfileManager::Instance()->AddCard(std::move(card));
    }

    /// "two 12 8, set 7"
    static std::string ListBuffs()
    {
        // Lists the buffs in the order in which they were equipped, so the tests also fix the
        // order of skill, perks and weapon.
        std::string text;
        for (const EquippedBuff& buff : BuffManager::Instance()->GetEquippedBuffs()) {
            text += (text.empty() ? "" : ", ") + buff.GetDefinition().friendlyID;
            for (const float value : buff.variables)
                text += fmt::format(" {}", value);
        }
        return text;
    }
    static std::string ListNames(const SharedCards& cards)
    {
        std::string text;
        for (const SharedCard& card : cards)
            text += (card ? card->fID : "-") + " ";
        return text;
    }
};

} // namespace

TEST_F(LoadoutsTest, SlotsOpenWithTheSquadAndForVIPs)
{
    // One bit for each slot, the first slot lowest. A rating of 249 opens two (1 + 2 = 3), and 250
    // adds the third (7). The VIP flag adds the fourth (8) below its rating, and changes nothing
    // where it is open already.
    EXPECT_EQ(GetUnlockedPerkSlotFlags(249, false), 3);
    EXPECT_EQ(GetUnlockedPerkSlotFlags(250, false), 7);
    EXPECT_EQ(GetUnlockedPerkSlotFlags(300, true), 15);
    EXPECT_EQ(GetUnlockedPerkSlotFlags(600, false), 15);

    // One point short of the second slot, so pWide is attached but doesn't count.
    Own("commodityGearPts", 99);
    Attach("equipPerk", {"pCalm_1_0", "pWide_1_0", "", "pScout_1_0"});
    EXPECT_EQ(ListNames(GetMissionPerks("rifle", "perk", false)), "pCalm_1_0 ");
    // The entry in the middle applies here, the only one with a perk slot.
    VIPManager::vipData = {{.vipID = "other"}, {.vipID = "default", .perkSlot = true}, {.vipID = "last"}};
    ProfileManager::Instance()->logInStatus = ProfileManager::LogInStatus::Ended;
    Own("miscSub2");
    // The subscription is noticed in a frame, so without this the fourth slot would still be
    // closed.
    World::Frame(0.01f);
    EXPECT_EQ(ListNames(GetMissionPerks("rifle", "perk", false)), "pCalm_1_0 pScout_1_0 ");
    // The last argument keeps the places of closed and empty slots as null. For a loadout without
    // a card there are no places to keep, so the next result is empty all the same.
    EXPECT_EQ(ListNames(GetMissionPerks(ProfileManager::Instance()->GetCards(), "rifle", "perk", true)), "pCalm_1_0 - - pScout_1_0 ");
    EXPECT_EQ(ListNames(GetMissionPerks("pvp", "perk", true)), "");
    EXPECT_EQ(GetLoadoutCardName("cash", "perk"), "") << "No loadout serves it.";

    ProfileCardsHelper helper;
    // The helper works on the cards it has fetched, so this comes before the question. No squad
    // card has been added, hence no crew.
    helper.FetchProfileCards();
    const auto cards = helper.GetLoadoutCards(LoadoutPanelType::Campaign, ThemeManager::Theme::Unknown);
    EXPECT_EQ(cards.missionType, "rifle");
    EXPECT_EQ(cards.perks->fID, "equipPerk");
    EXPECT_EQ(cards.crew, nullptr);
}

TEST_F(LoadoutsTest, SubscriptionsBringWhatTheServerGrantsToAGroup)
{
    const VIPManager& vip = *VIPManager::Instance();
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    const SharedCard energy = Own("commodityEnergy");
    // Two entries share a group, to show which one wins.
    VIPManager::vipData = {
        {.vipID = "a", .energyRechargeInc = 50}, {.vipID = "b", .energyRechargeInc = 25}, {.vipID = "a", .energyRechargeInc = 75}};
    // No entry has this name, so the player falls back to the second entry.
    consts.exp20Data = MetaABTestString(JsonValue("control"));
    consts.uiVIPEnabled = true;
    EXPECT_FALSE(vip.GetIsEnabled());
    EXPECT_EQ(vip.GetEnergyRecharge(false), 0);
    // With true it tells what a subscription would bring, even to a player without one.
    EXPECT_EQ(vip.GetEnergyRecharge(true), 25) << "Others get the second one.";
    EXPECT_EQ(energy->GetProductionValues()->rate, 2);

    const std::int64_t version = vip.GetCacheVersion();
    ProfileManager::Instance()->logInStatus = ProfileManager::LogInStatus::Ended;
    Own("miscSub2");
    World::Frame(0);
    EXPECT_TRUE(vip.GetIsEnabled());
    EXPECT_NE(vip.GetCacheVersion(), version);
    // The rate of 2 grows by 25 percent. The same card object gives the new rate, so the bonus
    // isn't stored in it.
    EXPECT_EQ(energy->GetProductionValues()->rate, 2.5f);
    consts.exp20Data = MetaABTestString(JsonValue("a"));
    EXPECT_EQ(vip.GetEnergyRecharge(false), 75) << "The last of its group counts.";
    // Losing the card must take the bonus away again, which also needs a frame.
    Lose("miscSub2");
    World::Frame(0);
    EXPECT_EQ(energy->GetProductionValues()->rate, 2);
}

TEST_F(LoadoutsTest, BoostsRiseBetweenTheirSteps)
{
    struct Case {
        const char* step;
        std::int64_t value;
        std::int32_t level;
        float boost;
        float next;
        const char* cost;
    };
    // The value counts levels above the step's own. For boost_5 with 2 that is level 7, two fifths
    // of the way to level 10: the bonus is 10 + 2/5 * 10 = 14 and the cost 100 + 2/5 * 100 = 140.
    // From boost_10 to boost_12 the costs are in different commodities, and the result is empty.
    // The last step has nothing above it.
    for (const Case& expected : std::initializer_list<Case>{{"boost_5", 2, 7, 14, 16, "crystals:140"},
                                                            {"boost_5", 3, 8, 16, 18, "crystals:160"},
                                                            {"boost_5", 4, 9, 18, 20, "crystals:180"},
                                                            {"boost_10", 1, 11, 35, 50, ""},
                                                            {"boost_12", 0, 12, 50, 50, ""}}) {
        SCOPED_TRACE(fmt::format("{} {}", expected.step, expected.value));
        const auto& definition = Get<BoostCardDefinition>(expected.step);
        const SharedCard card = Own(expected.step, expected.value);
        EXPECT_EQ(definition.GetPerkBoostLevel(*card), expected.level);
        EXPECT_FLOAT_EQ(definition.GetPerkBoost(*card), expected.boost);
        EXPECT_FLOAT_EQ(definition.GetNextPerkBoost(*card), expected.next);
        EXPECT_EQ(definition.GetPerkBoostLevelUpCost(*card), expected.cost);
        // Found by its slot among the player's cards, which is why each round takes its step away
        // again.
        EXPECT_FLOAT_EQ(GetPerkBoost(2).bonus, expected.boost);
        Lose(expected.step);
    }
    EXPECT_EQ(GetPerkBoost(2).level, 0) << "He has none.";
}

TEST_F(LoadoutsTest, MissionsBeginWithTheBuffsOfALoadout)
{
    Own("commodityGearPts", 600);
    Own("boost_12"); // Of the third slot.
    Attach("equipSquad", {"sMila_1_0", "sOtto_1_0"});
    Attach("equipPerk", {"pWide_1_0", "", "pCalm_1_0", "pScout_1_0"});
    Attach("equipWeapon", {"rifle"});
    MissionEquipment told;
    // The callback holds a reference to the local variable, which has to be declared before the
    // first mission is initialised.
    missionEquipped->Add(Bind([&](const MissionEquipment& equipment) { told = equipment; }));
    InitialiseMissionPerks("story");
    // The figure's skill, three perks, and the weapon. The boost is that of the third slot, though the second is empty.
    EXPECT_EQ(ListBuffs(), "two 12 8, two 10 3, set 30, set 5, two 1.5 2, set 7");
    // All three "two" buffs add to 0: 12 + 10 + 1.5. The boost of 50 percent has turned pCalm's 20
    // into 30, which concerns another stat.
    EXPECT_EQ(BuffManager::Instance()->ModifyStat(0, BuffManager::ClipSizeHash), 23.5f);
    EXPECT_EQ(GetSquadDef(1), &Get<SquadCardDefinition>("sOtto_1_0"));
    EXPECT_EQ(told.perks, (Map<std::string, std::string>{{"slot0", "pWide_1_0:0"}, {"slot2", "pCalm_1_0:0"}, {"slot3", "pScout_1_0:0"}}));
    EXPECT_EQ(told.boosts, (Map<std::string, std::string>{{"slot2", "12"}}));

    // Otto, a cook, now plays and Mila is the partner. The rifle gets a value of 1, which brings
    // its level buff.
    Attach("equipSquad", {"sOtto_1_0", "sMila_1_0"});
    Own("rifle", 1);
    InitialiseMissionPerks("rifle", "rifle");
    EXPECT_EQ(ListBuffs(), "two 12 8, two 10 3, set 30, two 1.5 2, set 7, set 99") << "That perk is for scouts.";
    // The skill is still in the list, but its condition fails, which leaves 10 + 1.5.
    EXPECT_EQ(BuffManager::Instance()->ModifyStat(0, BuffManager::ClipSizeHash), 11.5f) << "The skill only counts while she plays.";
    EXPECT_EQ(IsPerkAffinityOK("pScout_1_0", "rifle").missing, "Scout");
    // 0 asks for the one who plays, while -1 accepts either place.
    EXPECT_FALSE(IsInSquad("sMila_1_0", 0));
    EXPECT_TRUE(IsInSquad("sMila_1_0", -1));

    Attach("equipSquad", {"sIda_1_0"});
    InitialiseMissionPerks("story");
    EXPECT_TRUE(ListBuffs().starts_with("two 4 8")) << "A skill needs no condition.";

    // The alias wins over the mission type that is passed in. Initialising again also removes the
    // buffs of the mission before.
    CardServices::aliasedMissionType = Bind([] { return std::string("pvp"); });
    InitialiseMissionPerks("rifle", "pistol");
    EXPECT_EQ(ListBuffs(), "") << "The match has another loadout, which is empty.";
    EXPECT_EQ(GetSquadDef(0), nullptr);
}

TEST_F(LoadoutsTest, WeaponsAreEquippedHereFirst)
{
    EXPECT_EQ(GetEquippedLocalWeaponByType("story", "rifle"), "") << "His cards haven't come yet.";
    for (const char* weapon : {"hidden", "rifle", "heavy"})
        Own(weapon);
    Attach("equipWeapon", {"heavy"});
    EXPECT_EQ(GetEquippedProfileWeaponByType("pvp", "rifle", false), "");
    // With true the first owned weapon of the type stands in for a missing choice.
    EXPECT_EQ(GetEquippedProfileWeaponByType("pvp", "rifle", true), "rifle") << "The hidden one is only for want of others.";
    EXPECT_EQ(GetEquippedLocalWeaponByType("story", "rifle"), "heavy");
    EXPECT_EQ(GetEquippedLocalWeaponByType("story", "pistol"), "");

    // What is chosen for the story also fills gaps elsewhere.
    Own("pistol");
    // Until now pvp had no pistol and takes this one. Its rifle stays when the story takes the
    // heavy one, because that place is filled.
    EquipWeaponLocal("story", "pistol", "pistol");
    EquipWeaponLocal("story", "rifle", "heavy");
    EXPECT_EQ(GetEquippedWeaponsForMissionType("pvp"), (Map<std::string, std::string>{{"rifle", "rifle"}, {"pistol", "pistol"}}));
    EquipWeaponLocal("pvp", "rifle", "hidden");
    EquipWeaponLocal("story", "rifle", "hidden");
    EXPECT_EQ(GetEquippedLocalWeaponByType("pvp", "rifle"), "hidden");
    // Here pvp gives up the hidden weapon and follows the story.
    EquipWeaponLocal("story", "rifle", "rifle");
    EXPECT_EQ(GetEquippedLocalWeaponByType("pvp", "rifle"), "rifle");

    // Forgets the local choices with the profile. Otherwise the rifle chosen above would win over
    // the heavy one on the card.
    ProfileManager::Instance()->BootReset();
    for (const char* weapon : {"rifle", "heavy"})
        Own(weapon);
    Attach("equipWeapon", {"heavy"});
    EXPECT_EQ(GetEquippedLocalWeaponByType("story", "rifle"), "heavy") << "Another device may have chosen that.";
    // No pistol is owned since the reset. Once one is, it is equipped without being chosen.
    EXPECT_EQ(GetEquippedLocalWeaponByType("story", "pistol"), "");
    Own("pistol");
    EXPECT_EQ(GetEquippedLocalWeaponByType("story", "pistol"), "pistol") << "It's the first one.";
}

TEST_F(LoadoutsTest, FiguresLookLikeTheirSquad)
{
    using Parts = Map<std::string, std::string>;

    Attach("equipSquad", {"sMila_1_0", "sOtto_1_0"});
    MetaConstsManager::metaConsts->uiCrownsEnabled = true;
    const ServerTime later(ServerClock::GetServerTime() + std::chrono::hours(1)),
        earlier(ServerClock::GetServerTime() - std::chrono::hours(1));
    // A copy from before the crowns are added, which serves below as the cards of a player who has
    // none.
    SharedCards others = ProfileManager::Instance()->GetCards();
    // The time stamp is the end of a crown's time by the server's clock, so the second one has run
    // out and must not show.
    for (const auto& [id, time] : {std::pair("miscCrown_0", later), std::pair("miscCrown_1", earlier), std::pair("miscCrown_12", later)})
        ProfileManager::Instance()->AddCard({.fID = id, .iID = MetaID(id), .timeStamps = {time}});

    EXPECT_EQ(GetGearSkinPartsMap("story", {}).skinParts, (Parts{{"Head", "mila"}, {"CrownP", "hat"}}));
    // The crown takes the place of Mila's hat, as both go into the same slot. The medal has a slot
    // of its own.
    EXPECT_EQ(GetGearSkinPartsMap("story", {.showCrowns = true}).skinParts,
              (Parts{{"Head", "mila"}, {"CrownP", "skPropCrown"}, {"Medal12", "skPropMedal12"}}));
    EXPECT_EQ(GetGearCrownAndMedalPartsList(GetGearSkinPartsMap("story", {.showCrowns = true})),
              (std::vector<std::string>{"skPropCrown", "skPropMedal12"}));
    EXPECT_EQ(GetGearSkinPartsList(others, "story", {.showCrowns = true, .partner = true}), std::vector<std::string>{"otto"});
    EXPECT_EQ(GetGearSkinPartsMap("story", {.partner = true}).member, &Get<SquadCardDefinition>("sOtto_1_0"));
    EXPECT_EQ(GetCrownSkinFromID("miscCrown_5").slot, "MedalClanWP");
    // A number that is too high, a leading zero, a word instead of a number, no number at all, and
    // no text.
    for (const char* none : {"miscCrown_33", "miscCrown_05", "miscCrown_GoldPass", "miscCrown", ""})
        EXPECT_EQ(GetCrownSkinFromID(none).skinPart, "") << none;
}

TEST_F(LoadoutsTest, BoostersBringPointsWhileEquipped)
{
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.leaderboardsEvent_PointBooster_Base = {10};
    consts.leaderboardsEvent_PointBooster_Increment = {5};
    consts.leaderboardsEvent_PointBooster_Max = {30};
    // Mila is equipped, while Otto is merely owned and brings nothing.
    Attach("equipSquad", {"sMila_1_0"});
    Own("sOtto_1_0");
    EXPECT_EQ(GetEventPointBoosterBonus("sMila", "story"), 10);
    EXPECT_EQ(GetEventPointBoosterBonus("sOtto", "story"), 0);
    // The beginning of a name isn't enough: the id without its rank and level has to match.
    EXPECT_EQ(GetEventPointBoosterBonus("sMi", "story"), 0);
    const PointBoosterBonuses bonuses = GetEventPointsBoosterBonuses("sMila", "story");
    // Starts at the base and rises by the increment: 10 + 4 * 5 = 30, which is also the maximum.
    // Mila has rank 1, so the first entry is active.
    EXPECT_EQ(bonuses.byRank, (std::vector{10, 15, 20, 25, 30}));
    EXPECT_EQ(bonuses.activeIndex, 0);

    // One base for each rarity, from the lowest. An epic card takes the third, while the increment
    // and the maximum still have a single entry.
    consts.leaderboardsEvent_PointBooster_Base = {10, 20, 25};
    Attach("equipPerk", {"pWide_1_0"});
    EXPECT_EQ(GetEventPointBoosterBonus("pWide", "story"), 25) << "Its chain is epic.";
}
