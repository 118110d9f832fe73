#include "cards/CardDefinitionManager.h"
#include "cards/PurchaseItem.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/FigureLook.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "engine/Json.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"
#include "standin/CardContent.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// A new player, with the sample's cards and loadouts.
class LoadoutRequestsTest : public StandInTest
{
protected:
    // The order counts: the server's folder and the static data must be in place before BootServer
    // runs, and the constructor waits for the boot, so tests begin with the player's cards loaded.
    LoadoutRequestsTest()
    {
        const std::filesystem::path data = "sample/data";
        // The old folder must go first, since the copy throws when a file is already there.
        std::filesystem::remove_all(serverFolder.path / "content/data");
        std::filesystem::copy(data, serverFolder.path / "content/data");
        CardContent content(data);
        CardDefinitionManager::SetCatalogue(std::move(content.catalogue));
        MetaPurchaseManager::SetPurchaseItems(std::move(content.purchases));
        MissionLoadouts::loadoutData.Set(FromJsonFile<std::vector<MissionLoadoutData>>(data / "Loadouts.JSON", {.handWritten = true}));
        MetaConstsManager::isLoaded = true;
        MetaConstsManager::metaConsts->uiMissionGridVisibleTypes = {"rifle", "pistol"};
        MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = {0, 0};
        Player().BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
    }

    /// Until it ends, and the server has answered everything.
    template<class T>
    static auto Run(Task<T> task)
    {
        // The task alone isn't enough to wait for, as it may leave requests in the queue. A task
        // without a result gives a default value, for example null for a card.
        const auto handle = World::StartTask(std::move(task));
        Await(handle);
        AwaitReplies();
        if constexpr (!std::is_void_v<T>)
            return handle.GetResult() ? *handle.GetResult() : T();
    }
    static void AwaitReplies()
    {
        AwaitThat([] { return ServerDataManager::Instance()->RequestsInQueue() == 0; });
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    /// The friendly ids of what is attached to the player's card, as the server knows it.
    static std::string ListAttached(std::string_view card)
    {
        // The holder must exist, as it isn't checked for null. Each slot adds a name or "-" and a
        // space, so "weaponRifle - " means two slots of which the second is empty, and "" means no
        // slots at all.
        std::string names;
        for (const MetaID& id : Player().FindCard(card)->assignedIIDs) {
            const SharedCard attached = Player().FindCard(id);
            names += (attached ? attached->fID : "-") + " ";
        }
        return names;
    }

    // As a member it exists before the constructor's body runs, so it covers the boot as well as
    // the test.
    const LogCapture log;
};

TEST_F(LoadoutRequestsTest, WhoeverHasNoSquadGetsOne)
{
    EXPECT_EQ(GetGearSkinPartsMap("story", {}).member->friendlyID, "squadMila_1_0") << "Already while the server is asked.";
    // These calls find the first request still under way and add none, although they ask for
    // another mission type and for the partner.
    for (int i = 0; i < 5; ++i)
        GetGearSkinPartsMap("pvp", {.partner = true});
    EXPECT_EQ(ServerDataManager::Instance()->RequestsInQueue(), 1) << "One request at a time.";
    Run(ValidateSquadLoadoutAsync());
    for (const char* card : {"equipSquadStory", "equipSquadPVP", "equipSquadArena"})
        EXPECT_EQ(ListAttached(card), "squadMila_1_0 squadOtto_1_0 ") << card;
}

TEST_F(LoadoutRequestsTest, NobodyAsksAgainWhenTheServerDeclines)
{
    // The server answers the assignment with an error. The second call must remember that, or each
    // frame that draws the figure could send another request.
    SetFaults(R"({"faults": [{"message": "AssignIIDs", "error": "GracefulFail:No"}]})");
    GetGearSkinPartsMap("story", {});
    AwaitReplies();
    GetGearSkinPartsMap("story", {});
    EXPECT_EQ(ServerDataManager::Instance()->RequestsInQueue(), 0);
}

TEST_F(LoadoutRequestsTest, PerksGoIntoFreeSlots)
{
    // EquipPerk gives null when there is nothing to send, so only calls that are expected to send
    // something may be dereferenced.
    Await(*EquipPerk("perkCalm_1_0", "story"));
    EXPECT_EQ(ListAttached("equipPerkStory"), "perkCalm_1_0 - - - ");
    EXPECT_EQ(EquipPerk("perkCalm_1_0", "story"), nullptr) << "It is there already.";
    EXPECT_EQ(EquipPerk("perkHunter_1_0", "story"), nullptr) << "The player hasn't got it.";
    Await(*UnequipPerk("perkCalm_1_0", "story"));
    EXPECT_EQ(ListAttached("equipPerkStory"), "- - - - ");
    // Raises the rating that the first slot needs, while the second still needs none.
    MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = {1000, 0};
    Await(*EquipPerk("perkCalm_1_0", "story"));
    EXPECT_EQ(ListAttached("equipPerkStory"), "- perkCalm_1_0 - - ") << "The first slot is closed.";
    // The given list replaces the slots as a whole: one id leaves one slot, without the three
    // empty ones.
    Run(SetMissionPerks({Player().FindCard("perkCalm_1_0")->iID}, "story", "perk"));
    EXPECT_EQ(ListAttached("equipPerkStory"), "perkCalm_1_0 ");

    Run(ValidateSquadLoadoutAsync());
    // The same function takes a member out of the squad. Here no gap stays behind: the other one
    // moves up to the first place.
    Await(*UnequipPerk("squadMila_1_0", "story"));
    EXPECT_EQ(ListAttached("equipSquadStory"), "squadOtto_1_0 ") << "Somebody must play.";
}

TEST_F(LoadoutRequestsTest, WeaponsAreCommitted)
{
    // Nothing has read or changed the local choice so far, so there is nothing to commit and the
    // card stays without slots.
    Run(CommitLocalEquippedWeaponsToProfile_Async());
    EXPECT_EQ(ListAttached("equipWeaponStory"), "") << "Nobody has looked at them yet.";
    EquipWeaponLocal("story", "rifle", "weaponRifle");
    Run(CommitLocalEquippedWeaponsToProfile_Async());
    // One slot for each of the two visible weapon types, in their order: rifle, then pistol. The
    // choice for the story has also filled the loadout for pvp.
    EXPECT_EQ(ListAttached("equipWeaponStory"), "weaponRifle - ");
    EXPECT_EQ(ListAttached("equipWeaponPVP"), "weaponRifle - ");
    CommitLocalEquippedWeaponsToProfile();
    EXPECT_EQ(ServerDataManager::Instance()->RequestsInQueue(), 0) << "Nobody waits for what the server knows already.";
    EXPECT_FALSE(Player().HasCard("equipWeaponZombie"));

    // The loadout of an event is bought when it's needed, and begins like that of the story.
    Run(ValidateSquadLoadoutAsync());
    // The squad's card is bought first, then the weapon's card through the loadout function. Both
    // end up with what the story has.
    Run(GetOrBuyCard("equipSquadZombie"));
    EXPECT_EQ(Run(GetEquipWeaponCardAsync("zombie", true))->fID, "equipWeaponZombie");
    EXPECT_EQ(ListAttached("equipWeaponZombie"), "weaponRifle - ");
    EXPECT_EQ(ListAttached("equipSquadZombie"), "squadMila_1_0 squadOtto_1_0 ");
    EXPECT_EQ(Run(GetEquipWeaponCardAsync("unheardOf", true)), nullptr);
}

TEST_F(LoadoutRequestsTest, BulletsGetTheSkinThatThePlayerHas)
{
    // The card isn't owned yet, so the call reports failure; once it is bought, the same call
    // succeeds.
    EXPECT_FALSE(Run(EquipBulletSkinCardAsync("alien", "bltskinTracer")));
    Run(GetOrBuyCard("bltskinTracer"));
    EXPECT_TRUE(Run(EquipBulletSkinCardAsync("alien", "bltskinTracer")));
    EXPECT_EQ(ListAttached("equipBulletSkinAlien"), "bltskinTracer - ");
    EXPECT_EQ(GetEquippedBulletSkinCardFID("alien"), "bltskinTracer");
    EXPECT_EQ(GetEquippedBulletSkinProjectileID("story"), "");
}

} // namespace
