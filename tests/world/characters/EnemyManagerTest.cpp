/*
 * Checks how EnemyManager turns records into looks, decks, cards and factions, and how it puts an
 * enemy into the world. The fixture's Load writes one data file and runs it through the manager;
 * Looks joins the resulting assets into one line. Looks are dealt in turn, so in several tests the
 * order of the calls decides the result. The last test works with the sample figures instead, and
 * registers the skin factory and loads the looks before it asks for an enemy.
 */
#include "world/characters/EnemyManager.h"

#include <fmt/ranges.h>

#include "content/GameAssetManager.h"
#include "core/Layers.h"
#include "engine/Log.h"
#include "flow/sessions/GameSession.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/EnemyCard.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/death/RagdollDeath2.h"

namespace
{

class EnemyManagerTest : public testing::Test
{
protected:
    EnemyManagerTest() { World::Reset(); }

    /// As at a boot.
    EnemyManager& Load(const char* file, std::string_view records) const
    {
        // Just the named file is written, so each test brings the one kind of record it needs.
        Files::ReplaceInCache(package.path / "data" / file, records);
        PackageFileProvider provider("");
        EnemyManager::Instance()->LoadData(provider);
        provider.Finalize();
        World::Frame(0);
        World::Frame(0);
        return *EnemyManager::Instance();
    }
    static std::string Looks(std::string_view enemy, int most, std::string_view variant)
    {
        // The middle argument limits the number of looks, and 0 sets no new limit.
        return fmt::format("{}", fmt::join(EnemyManager::Instance()->AllEnemyAssets(enemy, most, variant), " "));
    }

    const TemporaryPackageFolder package;
    const LogCapture log;
};

TEST_F(EnemyManagerTest, ResolvesVariantsAndTokensInLooks)
{
    // The record TOKENS defines replacements. HEAD leads to $1 and that to h01, so tokens are
    // followed on. The entries with two or four pieces and the one with an empty name define
    // nothing, which is why BODY and a stay as they are.
    Load("EnemyDefsNew.JSON", R"([
        {"friendlyID": "first", "baseAssetInfo": ["SK:a"]},
        {"friendlyID": "TOKENS", "baseAssetInfo": ["any:HEAD:$1", "any:$1:h01", "any:HEAD:other", "any:BODY", "any::x", "any:a:b:c"]},
        {"friendlyID": "winter", "baseAssetInfo": ["SK:HEAD+BODY"], "variantDecorators": ["snow:furs", "snow:HEAD", "bad"]},
        {"friendlyID": "heir", "baseAssetInfo": ["SK:a", "SK:b"]},
        {"friendlyID": "later", "baseAssetInfo": ["SK:a"], "variantDecorators": ["rain:cape"]}])");
    // The first meaning of a token stays, and the second is reported.
    EXPECT_TRUE(log.Has("TOKENS has the token HEAD, which is there already"));
    struct Case {
        const char* enemy;
        const char* variant;
        const char* looks;
    };
    // For winter two decorators name snow, and the later one counts, itself resolved from HEAD to
    // h01. The enemy heir has none and takes over those read before it, while later has its own
    // and so loses snow. The first record has nothing to inherit.
    const Case cases[] = {
        {"first", "snow", "SK:a"},
        {"winter", "", "SK:h01+BODY"},
        {"winter", "snow", "SK:h01+BODY+h01"},
        {"heir", "snow", "SK:a+h01 SK:b+h01"},
        {"heir", "rain", "SK:a SK:b"},
        {"later", "snow", "SK:a"},
        {"later", "rain", "SK:a+cape"},
        {"nobody", "", ""},
    };
    for (const auto& [enemy, variant, looks] : cases)
        EXPECT_EQ(Looks(enemy, 0, variant), looks) << enemy << variant;
    EXPECT_TRUE(log.Has("friendly ID 'nobody' NOT found"));
}

TEST_F(EnemyManagerTest, DealsLooksInTurn)
{
    EnemyManager& enemies = Load("EnemyDefsNew.JSON", R"([
        {"friendlyID": "guard", "baseAssetInfo": ["1", "2", "3", "4", "5"], "variantDecorators": ["snow:s"]}, {"friendlyID": "bare"}])");
    const auto deal = [&](int count, std::string_view variant) {
        std::string dealt;
        for (int i = 0; i < count; ++i)
            dealt += enemies.GetEnemyDefinition("guard")->NextAssetInfo(variant) + " ";
        return dealt;
    };
    // After the fifth look the deal starts over with the first.
    EXPECT_EQ(deal(6, ""), "1 2 3 4 5 1 ");
    // Asking for the first look doesn't move the turn: the next deal goes on with 2.
    EXPECT_EQ(enemies.GetEnemyDefinition("guard")->FirstAssetInfo(""), "1");
    EXPECT_EQ(deal(3, ""), "2 3 4 ");
    GameSession session("");
    // A new session starts the deal at the first look again.
    enemies.OnSessionStart(session);
    EXPECT_EQ(deal(1, ""), "1 ");
    // The limit of 2 also holds for the deals that follow: one look has been dealt since the
    // session began, so 2 comes next and then 1.
    EXPECT_EQ(Looks("guard", 2, ""), "1 2");
    EXPECT_EQ(deal(3, ""), "2 1 2 ") << "No others are loaded.";
    // A 0 doesn't lift the limit set before.
    EXPECT_EQ(Looks("guard", 0, ""), "1 2");
    // The limit belongs to the variant it was asked for, so snow still has all five.
    EXPECT_EQ(Looks("guard", 0, "snow"), "1+s 2+s 3+s 4+s 5+s");
    EXPECT_EQ(enemies.GetEnemyDefinition("bare")->NextAssetInfo(""), "");

    enemies.SetEnemySkinParts("guard", "SE:", {"a", "b"});
    // The new parts replace the whole list of looks, but the decorator of the enemy remains and is
    // added last.
    EXPECT_EQ(Looks("guard", 0, "snow"), "SE:a+b+s");
    enemies.SetEnemySkinParts("guard", "SK:a+SK:b");
    // The repeated prefix is dropped when the skins are joined, and a single look is dealt again
    // and again.
    EXPECT_EQ(deal(2, ""), "SK:a+b SK:a+b ");

    World::StartTask(enemies.OnBootStart(1));
    EXPECT_EQ(enemies.GetEnemyAssetFactory("guard", ""), nullptr) << "Its file hasn't come yet.";
}

TEST_F(EnemyManagerTest, ReadsTheCardsOfDecks)
{
    // An enemy before the first deck belongs to none and is dropped, as is the entry of another
    // kind. The line deck:C:D adds no deck, so A and B remain.
    const EnemyManager& enemies = Load("EnemyDecks.JSON", R"([{"deckSetID": "yard", "decks": [
        "enemy:lost", "deck:A", "enemy:x|H:10", "deck:B", "enemy:y|LVL:3", "other:z", "deck:C:D", "deck:A", "enemy:last"]}])");
    const auto decks = enemies.GetTokenizedImportEnemyDeck("yard", "enemy", 2);
    ASSERT_EQ(decks.size(), 2);
    // The second deck A replaces the first instead of adding to it. The deck's name and the level
    // asked for are appended to the card.
    EXPECT_EQ(*decks.TryGet("A"), std::vector<std::string>{"enemy:last|DFDK:A|LVL:2"}) << "The later deck of a name counts.";
    const EnemyCard card(decks.TryGet("B")->at(0));
    EXPECT_EQ(card.name + card.defDeck, "yB");
    EXPECT_EQ(card.level, 3) << "It says so itself.";
    EXPECT_TRUE(enemies.GetTokenizedImportEnemyDeck("unknown", "enemy", 0).empty());
}

TEST_F(EnemyManagerTest, ReadsCards)
{
    // The card has an empty value, a repeated key and values that aren't numbers, so it shows what
    // the parser makes of each.
    const EnemyCard card("enemy:guard:x|H:|H:150|WEP:a|WEP:b|AGG:2.5|WEP:c|DPS:5|FRQ:0.25|CNS:1|SC:x|AUD:hum");
    EXPECT_EQ(card.name, "guard");
    // The empty H is passed over, and a single value sets both ends of the range.
    EXPECT_EQ(card.HPMin, 150);
    EXPECT_EQ(card.HPMax, 150);
    EXPECT_EQ(card.weaponIDs, (std::vector<std::string>{"a", "b"})) << "Only those that stand in a row.";
    EXPECT_EQ(card.aggression, 0) << "It isn't a whole number.";
    EXPECT_EQ(card.DPSMax, 5);
    // The frequency is kept in hundredths: 0.25 becomes 25.
    EXPECT_EQ(card.frequency, 25);
    EXPECT_EQ(card.consumeCount, 1);
    EXPECT_EQ(card.scale, 0);
    EXPECT_TRUE(log.Has("friendly ID 'guard' NOT found"));

    // The copy takes a new name and keeps the rest, such as the audio.
    const EnemyCard other(card, "sniper");
    EXPECT_EQ(other.name + other.audio + other.definitionString, "sniperhum");
    // A second value, DPS2, raises the upper end from 5 to 7.
    EXPECT_EQ(EnemyCard("enemy:a|DPS:5|DPS2:7|CSC:3|CNS:1").DPSMax, 7);
}

TEST_F(EnemyManagerTest, TakesTheFirstFactionForUnknownOnes)
{
    EXPECT_EQ(EnemyManager::Instance()->GetFaction("0"), nullptr);
    const EnemyManager& enemies = Load("Faction.JSON", R"([{"factionID": "1"}, {"factionID": "0"}])");
    EXPECT_EQ(enemies.GetFaction("0")->factionID, "0");
    // The first record of the file is the fallback, so it is 1 here and not the 0 that was asked
    // for before.
    EXPECT_EQ(enemies.GetFaction("7")->factionID, "1");
}

TEST(SampleEnemyTest, StandsWhereItIsPut)
{
    const SampleFigures sample;
    GameAssetManager& assets = *GameAssetManager::Instance();
    // Looks start with SK, and this tells the asset manager which factory makes them.
    assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
    EnemyManager& enemies = *EnemyManager::Instance();
    EXPECT_EQ(enemies.InstantiateEnemy("guard", "", {}, {}), nullptr) << "It isn't loaded.";
    // Asking for at most two looks also limits what is dealt below, so no look comes up that
    // hasn't been loaded.
    for (const std::string& look : enemies.AllEnemyAssets("guard", 2, ""))
        SampleFigures::Await(*assets.GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->Load());
    std::vector<std::string> skins;
    for (int i = 0; i < 2; ++i) {
        SceneObject* enemy = enemies.InstantiateEnemy("guard", "", {1, 2, 3}, {});
        ASSERT_TRUE(enemy);
        EXPECT_EQ(enemy->GetTransform().GetPosition(), Vector3(1, 2, 3));
        EXPECT_TRUE(enemy->GetName().starts_with("guard "));
        // Held in a Ref, so that the end of the puppet can be seen after the release.
        const Ref<Ragwalker_Game> puppet = enemy->GetComponentInChildren<Ragwalker_Game>(true);
        constexpr int layer = static_cast<int>(Layers::PuppetCollision);
        // The plus makes a temporary of the constant. EXPECT_EQ takes its arguments by reference,
        // and without it the lambda would have to capture layer.
        puppet->GetSceneObject().VisitSubtree([](const SceneObject& limb) { EXPECT_EQ(limb.GetLayer(), +layer) << limb.GetName(); });
        EXPECT_EQ(puppet->targetRoot->GetSceneObject().GetLayer(), layer);
        // Of the target skeleton the root alone is moved to that layer, and its first child must
        // not follow.
        EXPECT_NE(puppet->targetRoot->GetChildren().front()->GetSceneObject().GetLayer(), layer);
        enemy->GetComponentInChildren<CharacterAvatarRoot>(true)->ReleaseRagDoll();
        // The release is checked after a frame, so that what it destroys has gone by then.
        World::Frame(0);
        EXPECT_FALSE(puppet || enemy->GetComponentInChildren<RagdollDeath2>(true));
        skins.push_back(enemy->RequireComponent<CharacterSkinInstance>().fid);
    }
    // The two enemies were dealt one after the other and so wear different skins.
    EXPECT_NE(skins[0], skins[1]);
    EXPECT_EQ(enemies.InstantiateProp("unknown", true), nullptr);
}

} // namespace
