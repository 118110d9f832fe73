/*
 * Checks how a player's squad becomes a number, the codex, and how the manager turns codices into
 * pictures. A request is put in with AddRequest or by an icon that shows the codex; frames must
 * then run until GetProfileIcon returns the texture. Asking for a texture doesn't request it, and
 * the tests rely on that to tell a lost request from a slow one. The catalogue and the manager are
 * reached statically, so each test starts from the fixture's sample cards and icon rig.
 */
#include "ui/widgets/players/ProfileIconManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "content/GameAssetManager.h"
#include "engine/Assets.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/graphics/Texture.h"
#include "player/MetaCard.h"
#include "tests/world/characters/SampleFigures.h"
#include "ui/widgets/players/XUIProfileIcon.h"
#include "world/characters/CharacterSkinEditor.h"

namespace
{

class ProfileIconManagerTest : public testing::Test
{
protected:
    ProfileIconManagerTest()
    {
        CardCatalogue cards;
        // The list is a temporary that lives as long as the loop, so its members can be moved out.
        for (SquadCardDefinition& member :
             FromJsonFile<std::vector<SquadCardDefinition>>("sample/data/SquadCards.JSON", {.handWritten = true}))
            cards.Add(std::move(member));
        CardDefinitionManager::SetCatalogue(std::move(cards));
        GameAssetManager::Instance()->RegisterAssetFactory<CharacterSkinEditor>("SE");
        SceneObject& menus = SceneObject::Create("Menus");
        World::Instantiate(*Assets::Load<SceneObject>("menus/IconRig.json"), &menus.GetTransform());
    }
    /// Null if it takes too long.
    static Texture* Await(std::int64_t codex)
    {
        // 100 frames of 0.01 make one second at most. This only waits: without a request from
        // elsewhere it runs to the end and returns null.
        for (int frame = 0; frame < 100; ++frame) {
            World::Frame(0.01f);
            if (Texture* icon = Manager().GetProfileIcon(codex))
                return icon;
        }
        return nullptr;
    }
    static ProfileIconManager& Manager() { return *ProfileIconManager::Instance(); }

    const SampleFigures sample;
    const LogCapture log;
};

TEST_F(ProfileIconManagerTest, KnowsPlayersByTheirSquads)
{
    // The first number is the low byte and the second the next one: 3 + 5 * 256 = 1283.
    EXPECT_EQ(ProfileIconManager::BuildCodex(3, 5), 1283);
    // Each has only one byte, so 300 wraps to 300 - 256 = 44 and doesn't spill into the second.
    EXPECT_EQ(ProfileIconManager::BuildCodex(300, 0), 44);

    SharedCards squad;
    for (const char* id : {"squadOtto_2_4", "squadRandall_1_0", "squadJun_1_0"})
        squad.push_back(std::make_shared<MetaCard>(MetaCard{.fID = id, .iID = MetaID(id)}));
    const auto build = [&](std::vector<MetaID> chosen) {
        const MetaCard equipment{.assignedIIDs = std::move(chosen)};
        return ProfileIconManager::BuildCodex(&equipment, squad, CardDefinitionManager::GetCatalogue());
    };
    const MetaID otto("squadOtto_2_4"), randall("squadRandall_1_0"), jun("squadJun_1_0");
    EXPECT_EQ(build({otto}), 1) << "By the first of his chain.";
    EXPECT_EQ(build({otto, randall, jun}), 1 + 3 * 256);
    // A chosen card that isn't in the squad leaves 0 in its byte, and the next one keeps its own
    // place.
    EXPECT_EQ(build({MetaID("gone"), jun}), 2 * 256);
    EXPECT_EQ(ProfileIconManager::BuildCodex(nullptr), 0);

    // True takes the low byte, here 1, and false the next one, here 3.
    EXPECT_EQ(ProfileIconManager::BuildSkinPartList(1 + 3 * 256, true), "squadOtto_Head+squadOtto_Body");
    EXPECT_EQ(ProfileIconManager::BuildSkinPartList(1 + 3 * 256, false), "squadRandall_Head+squadRandall_Body");
    EXPECT_EQ(ProfileIconManager::BuildSkinPartList(99, true), "squadMila_Head+squadMila_Body") << "The first stands in.";
    CardDefinitionManager::SetCatalogue({});
    // Without any cards there is no first one to stand in, so the list is empty.
    EXPECT_EQ(ProfileIconManager::BuildSkinPartList(1, true), "");
}

TEST_F(ProfileIconManagerTest, TakesPicturesOneAfterTheOther)
{
    Manager().AddRequest(1);
    // Asking twice for the same codex must do no harm to the one that waits behind it.
    Manager().AddRequest(1);
    Manager().AddRequest(2);
    // The Ref turns false once the texture is destroyed, which is checked after the boot; a plain
    // pointer would dangle there.
    const Ref<Texture> first = Await(1);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->GetWidth(), 256);
    // The second picture isn't ready when the first is, as they are taken in turn.
    EXPECT_FALSE(Manager().GetProfileIcon(2));
    EXPECT_TRUE(Await(2));

    // A boot in the middle of a picture.
    Manager().AddRequest(3);
    // One frame lets the work on the third picture begin, so that the boot interrupts it.
    World::Frame(0.01f);
    Manager().OnBootComplete(1);
    World::Frame(0.01f);
    EXPECT_FALSE(first);
    // The boot drops requests as well as finished pictures, so waiting is in vain until somebody
    // asks again.
    EXPECT_FALSE(Await(3));
    Manager().AddRequest(3);
    EXPECT_TRUE(Await(3)) << "Others still get theirs.";

    auto& icon = Widget::Make<XUIProfileIcon>(*Assets::Load<SceneObject>("templates/players/ProfileIcon.json"),
                                              SceneObject::Create("Board").GetTransform());
    icon.Show(4);
    Manager().OnBootComplete(1);
    // There is no AddRequest for 4 here, so the picture can only come from the icon's own request.
    EXPECT_TRUE(Await(4)) << "Who shows one asks again.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(ProfileIconManagerTest, TriesOnceWhatCannotBeMade)
{
    CardCatalogue cards;
    // A copy of each member, since the catalogue is still in use until the changed one replaces
    // it.
    for (SquadCardDefinition member : CardDefinitionManager::GetCatalogue().GetAll<SquadCardDefinition>()) {
        // No skin part has such a name, so no figure can be put together.
        for (std::string& part : member.skinParts)
            part += "Gone";
        cards.Add(std::move(member));
    }
    CardDefinitionManager::SetCatalogue(std::move(cards));
    const auto count = [this] { return log.Count(LogLevel::Error) + log.Count(LogLevel::Warning); };
    auto& icon = Widget::Make<XUIProfileIcon>(*Assets::Load<SceneObject>("templates/players/ProfileIcon.json"),
                                              SceneObject::Create("Board").GetTransform());
    icon.Show(0);
    EXPECT_FALSE(Await(0));
    const auto first = count();
    EXPECT_GT(first, 0);
    // The icon still shows codex 0, yet another hundred frames add no message: a failure is
    // remembered and not tried in each frame.
    EXPECT_FALSE(Await(0));
    EXPECT_EQ(count(), first);
}

TEST_F(ProfileIconManagerTest, ForgetsWhatNobodyAsksFor)
{
    // Each picture is waited for before the next is requested, so they are last used in the order
    // 0 to 49. A codex without a member of its own still gets a picture, as the first member
    // stands in.
    for (int slot = 0; slot < 50; ++slot) {
        Manager().AddRequest(slot);
        ASSERT_TRUE(Await(slot));
    }
    // Getting a picture counts as use. Now 1 is the one unused for longest, so it has to make room
    // for number 50 while 0 stays.
    Manager().GetProfileIcon(0);
    Manager().AddRequest(50);
    ASSERT_TRUE(Await(50));
    EXPECT_TRUE(Manager().GetProfileIcon(0));
    EXPECT_FALSE(Manager().GetProfileIcon(1));
}

} // namespace
