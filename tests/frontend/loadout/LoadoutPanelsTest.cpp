/*
 * Tests the panels of the loadout one by one, and the dialog that sums them up, on top of the map
 * screen of the running program. ShowPanel makes a panel from its template and puts it on a common
 * desk. A test changes the player's cards through ProfileManager or requests, then calls Populate
 * and reads the elements. Figures load over several frames: Populate starts that, IsLoading tells
 * when it is over, and CleanUp ends it at any time. Describe turns a figure into text, so that
 * look, weapon and weapon skin are compared at once.
 */
#include "ai/brain/AIBrain.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "content/GameAssetManager.h"
#include "devtools/DebugRequests.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "frontend/loadout/ModalDialog_LoadoutStatsOverlay.h"
#include "frontend/loadout/XUIPanelLoadout.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "missions/ArmoryRequest.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/SpawnViewer.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/models/MetaWeaponRoot.h"

namespace
{

using Figures = XUIPanelLoadout_Characters;

/// Lies over the map, in place of what is there.
template<class Panel>
Panel& ShowPanel(const char* name, std::array<int, 2> place, std::array<int, 2> size)
{
    UIRoot& root = *MenuController::ModeUIRoot(MenuModes::map);
    SceneObject* desk = World::FindSceneObject("Desk");
    // The first panel of a test clears the map and makes the desk, later ones find it and lie
    // beside each other. The map's children are switched off before the desk is created, or it
    // would be switched off with them.
    if (!desk) {
        const auto children = root.GetTransform().GetChildren();
        // Goes through a copy, so that the loop doesn't depend on the root's own list while the
        // children change.
        for (Transform* child : std::vector<Transform*>(children.begin(), children.end()))
            child->GetSceneObject().SetActive(false);
        desk = &SceneObject::Create("Desk", &root.GetTransform());
        desk->SetLayer(root.GetSceneObject().GetLayer());
        desk->AddComponent<UIGrid>();
        SceneObject& ground = SceneObject::Create("Ground", &desk->GetTransform());
        ground.SetLayer(desk->GetLayer());
        auto& colour = ground.AddComponent<UIBorder>();
        colour.SetFill(true);
        colour.SetVertexColour({0.09f, 0.12f, 0.17f, 1});
    }
    Panel& panel = Widget::Make<Panel>(*Assets::Load<SceneObject>(fmt::format("templates/loadout/{}.json", name)), desk->GetTransform());
    // The word template is needed because the type of the panel is a parameter here.
    auto& element = panel.GetSceneObject().template RequireComponent<UIElement>();
    element.SetMargin({.left = place[0], .top = place[1]});
    // With the element held at the upper left, the margin is its position in the map's root and
    // the size is taken as given.
    element.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    element.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
    element.SetWidth(size[0]);
    element.SetHeight(size[1]);
    return panel;
}

class LoadoutPanelsTest : public ProgramTest
{
protected:
    LoadoutPanelsTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    static Figures& ShowFigures() { return ShowPanel<Figures>("Figures", {16, 80}, {500, 520}); }
    /// "squadMila_Head+squadMila_Body, weaponRifle", with the weapon's skin behind it, or empty. Crowns are left out.
    static std::string Describe(const SpawnViewer& viewer)
    {
        const AIBrain* brain = viewer.Brain();
        const auto* skin = viewer.GetSceneObject().GetComponentInChildren<CharacterSkinInstance>(true);
        const WeaponController* weapon = brain ? brain->GetWeapon() : nullptr;
        // A figure counts as there when it has both a brain and a skin. Until then the text is
        // empty, which no expectation takes for a figure.
        if (!brain || !skin)
            return "";
        // Without a crown find returns npos, and substr then keeps the whole name.
        const std::string look = skin->fid.substr(0, skin->fid.find("+skProp"));
        const auto* model = weapon ? weapon->GetSceneObject().GetComponentInChildren<MetaWeaponRoot>(true) : nullptr;
        // Both branches make a new string, whose life the reference extends, so it also holds when
        // there is no model.
        const std::string& weaponSkin = model ? model->WeaponSkinID() : "";
        return look + (weapon ? ", " + weapon->GetBaseID() : "") + (weaponSkin.empty() ? "" : " in " + weaponSkin);
    }
    static void EquipPerks(std::initializer_list<const char*> names)
    {
        std::vector<MetaID> ids;
        // An empty name leaves its slot empty, so the perks behind it keep their places.
        for (const char* name : names)
            ids.push_back(*name ? ProfileManager::Instance()->FindCard(name)->iID : MetaID::Empty());
        bool isDone = false;
        // What the task needs comes in as parameters, which live as long as the task. Captures
        // would go with the lambda, which is gone after this statement.
        World::StartTask([](std::vector<MetaID> ids, bool& isDone) -> Task<> {
            EXPECT_EQ(co_await SetMissionPerks(std::move(ids), "story", "perk"), Outcome::Done);
            isDone = true;
        }(std::move(ids), isDone));
        ASSERT_TRUE(AwaitThat([&] { return isDone; }));
    }

    const LogCapture log;
};

// These are the names of the skins and, behind a prefix, the keys of the assets they are loaded
// from.
constexpr const char* mila = "squadMila_Head+squadMila_Body";
constexpr const char* otto = "squadOtto_Head+squadOtto_Body";

} // namespace

// ---- Figures

TEST_F(LoadoutPanelsTest, FiguresComeAndGoFasterThanTheyLoad)
{
    Figures& panel = ShowFigures();
    const auto expectBoth = [&] {
        ASSERT_TRUE(AwaitThat([&] { return !panel.IsLoading(); }));
        EXPECT_EQ(Describe(*panel.spawnViewerPlayer), mila + std::string(", weaponRifle"));
        EXPECT_EQ(Describe(*panel.spawnViewerPartner), otto);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
    };
    // CleanUp must end the loading and the waiting at once, even halfway. The second that follows
    // lets the objects go before they are counted. As the lambda returns a value, it can use
    // EXPECT but not ASSERT.
    const auto leave = [&] {
        panel.CleanUp();
        EXPECT_FALSE(panel.IsLoading());
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        Run(1);
        return World::FindAllLoaded<SceneObject>().size();
    };
    panel.Populate("rifle", "rifle");
    expectBoth();
    // Counted after one complete visit, so that what the first loading leaves for good isn't taken
    // for a leak.
    const auto before = leave();
    for (const int frames : {0, 1, 3, 10, 30}) {
        SCOPED_TRACE(frames);
        // The second Populate comes without a CleanUp between, so it has to replace a loading that
        // may still be under way without leaving a second pair of figures.
        for (int round = 0; round < 2; ++round) {
            panel.Populate("rifle", "rifle");
            for (int i = 0; i < frames; ++i)
                World::Frame(0.01f);
        }
        // 0, 3 and 30 frames are followed by a wait for the complete figures. After 1 and 10 the
        // panel is left as it is, perhaps in the middle of loading.
        if (frames % 3 == 0)
            expectBoth();
        EXPECT_EQ(leave(), before);
    }
    // Both prefixes are checked for both figures: four factories, none of which may still be in
    // use.
    for (const char* look : {mila, otto})
        for (const char* prefix : {"SE0:", "SE1:"})
            EXPECT_EQ(GameAssetManager::Instance()
                          ->GetAssetFactory(prefix + std::string(look), GameAssetManager::assetContextGameSessionAll)
                          ->LoadedRefs(),
                      0);
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(LoadoutPanelsTest, OnlyThePlayerComesAgainForAnotherTypeOfWeapon)
{
    ProfileManager& cards = *ProfileManager::Instance();
    MetaCard rifle = *cards.FindCard("weaponRifle");
    // The skin belongs to the rifle through its ID alone, so the skin's card below is given the
    // same one. The rifle is a changed copy and takes effect when it is added again.
    rifle.assignedIIDs = {MetaID("meadow")};
    cards.AddCards({{.fID = "wpnskinMeadow", .iID = rifle.assignedIIDs.front()}, rifle});
    Figures& panel = ShowFigures();
    panel.Populate("rifle", "rifle");
    ASSERT_TRUE(AwaitThat([&] { return !panel.IsLoading(); }));
    EXPECT_EQ(Describe(*panel.spawnViewerPlayer), mila + std::string(", weaponRifle in wpnskinMeadow"));
    const Ref<AIBrain> player = panel.spawnViewerPlayer->Brain();
    const Ref<AIBrain> partner = panel.spawnViewerPartner->Brain();
    panel.PopulateForWeapon("rifle");
    // The type is the same as before, so nothing may load and the brain must be the very same
    // object, not an equal one.
    EXPECT_FALSE(panel.IsLoading());
    EXPECT_EQ(panel.spawnViewerPlayer->Brain(), player);

    cards.AddCard(MetaCard{.fID = "weaponPistol", .iID = MetaID("pistol")});
    EquipWeaponLocal("rifle", "pistol", "weaponPistol");
    // Nothing was equipped for the shotgun, so the player is expected with his rifle and its skin
    // again. Both times he is loaded anew while the partner's brain stays the same.
    for (const auto& [type, weapon] : {std::pair("pistol", "weaponPistol"), std::pair("shotgun", "weaponRifle in wpnskinMeadow")}) {
        panel.PopulateForWeapon(type);
        EXPECT_TRUE(panel.IsLoading());
        ASSERT_TRUE(AwaitThat([&] { return !panel.IsLoading(); }));
        EXPECT_EQ(Describe(*panel.spawnViewerPlayer), fmt::format("{}, {}", mila, weapon)) << "Without a shotgun he has what there is.";
        EXPECT_EQ(panel.spawnViewerPartner->Brain(), partner);
    }

    panel.Move(Figures::Location::VS);
    const Transform& root = panel.spawnViewerPlayer->objectRoot->GetTransform();
    EXPECT_FLOAT_EQ(root.GetLocalPosition().x, panel.playerVS.x);
    // The angle has been through a rotation and back, hence the tolerance.
    EXPECT_NEAR(root.GetLocalRotation().GetEuler().y, panel.playerVS.turn, 0.01f);
    panel.CleanUp();
}

TEST_F(LoadoutPanelsTest, WhoCantBeLoadedKeepsNobodyWaiting)
{
    // Written before the program starts anew, as the constructor has already started it with the
    // usual cards. The first figure's only part names an asset that doesn't exist, the second
    // figure is complete.
    WriteDataFile("SquadCards.JSON", R"([{"friendlyID": "squadMila_1_0", "cardType": "squad", "baseID": "squadMila_1_0", "rank": 1,
        "unlockRank": 1, "weapon": "weaponNone", "skinParts": ["Head:nobody"]},
        {"friendlyID": "squadOtto_1_0", "cardType": "squad", "baseID": "squadOtto_1_0", "rank": 1, "unlockRank": 1,
        "weapon": "weaponNone", "skinParts": ["Head:squadOtto_Head", "Body:squadOtto_Body"]}])");
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(Await(*DebugRequestAddReward({"miscCrown_0"})));
    Figures& panel = ShowFigures();
    panel.Populate("rifle", "rifle");
    // A part that fails must still end the loading. The wait would run out if the panel counted
    // successes alone.
    ASSERT_TRUE(AwaitThat([&] { return !panel.IsLoading(); }));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_EQ(Describe(*panel.spawnViewerPlayer), "nobody, weaponRifle") << "His crown can be loaded.";
    EXPECT_EQ(Describe(*panel.spawnViewerPartner), otto);
    panel.CleanUp();
}

// ---- Perks

TEST_F(LoadoutPanelsTest, PerkSlotsShowWhatTheyHoldOrLackAndLeadThere)
{
    // The texts below depend on this number: 20 points are enough for a slot that needs 20, but
    // not for one that needs 21.
    ASSERT_EQ(ProfileManager::Instance()->SquadPoints(), 20);
    ASSERT_NO_FATAL_FAILURE(EquipPerks({"perkCalm_1_0"}));
    auto& panel = ShowPanel<XUIPanelLoadout_Perks>("PerkStrip", {540, 80}, {560, 160});
    // Joins the texts of the slots, each followed by a bar. A slot that holds a perk has no text,
    // so the result begins with a bar.
    const auto read = [&] {
        std::string text;
        for (const PerkSlotUI* slot : panel.perkSlots)
            text += slot->buttonAction->GetUITextBlock()->GetText() + "|";
        return text;
    };
    struct Case {
        std::vector<std::int32_t> needed;
        const char* texts;
    };
    // In the second case the list ends after two slots. The third then is locked and the fourth is
    // for VIPs, though neither has a number of its own.
    for (const Case& expected : std::initializer_list<Case>{{{0, 20, 21, 20}, "|Room for a perk|Squad points: 21+|Room for a perk|"},
                                                            {{0, 1500}, "|Squad points: 1,500+|Locked|VIPs only|"}}) {
        MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = expected.needed;
        panel.Populate("rifle");
        EXPECT_EQ(read(), expected.texts);
    }
    // Both requests are sent while the list is built, before the first wait. Nobody calls Populate
    // afterwards: the panel has to notice the change by itself.
    for (const auto& request : std::initializer_list<std::shared_ptr<RequestHandle>>{RequestOffers({"VIP"}), RequestOfferBuy("vip7")})
        ASSERT_TRUE(AwaitThat([&] { return request->ResponseComplete(); }));
    Run(0.1f);
    EXPECT_EQ(read(), "|Squad points: 1,500+|Locked|Room for a perk|") << "He has just become a VIP.";
    // The second slot lacks points, so a touch explains that in a tip. The first one holds a perk
    // and leads to the perks screen, with its index and the mission type in the request.
    Touch(panel.perkSlots[1]->buttonAction->GetSceneObject());
    ASSERT_TRUE(World::FindObject<ModalDialog_ToolTip>());
    Run(0.5f);
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch(panel.perkSlots[0]->buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    const auto& request = MenuController::RequestOf<ArmoryRequest>();
    EXPECT_EQ(request.slot, 0);
    EXPECT_EQ(request.missionType, "rifle");
}

// ---- All on one panel

TEST_F(LoadoutPanelsTest, LessonsHidePartsOfTheWholeLoadout)
{
    auto& panel = ShowPanel<XUIPanelLoadout>("Whole", {16, 80}, {560, 540});
    struct Case {
        const char* key;
        const char* shown;
        bool hasFigures;
    };
    for (const Case& expected :
         {Case{"", "squad perks weapon ", true}, {"hidePerks", "squad weapon ", true}, {"skipCampaignMission", "", false}}) {
        // Answers "1" for the key of this case and nothing for others. The first case thus hides
        // nothing, the second the perks, and the third everything, including the figures.
        LessonServices::lessonValue = Bind([&](std::string_view key) { return std::string(key == expected.key ? "1" : ""); });
        panel.Populate({.missionType = "rifle"});
        std::string shown;
        for (const auto& [name, grid] :
             {std::pair("squad ", &panel.uiGridSquad), {"perks ", &panel.uiGridPerks}, {"weapon ", &panel.uiGridWeapon}})
            shown += (*grid)->GetVisibility() == UIElement::VisibilityType::Visible ? name : "";
        EXPECT_EQ(shown, expected.shown);
        // Asked straight after Populate, when figures that were requested can't be complete yet.
        // In the last case none may be requested at all.
        EXPECT_EQ(panel.characters->IsLoading(), expected.hasFigures);
        if (expected.hasFigures) {
            ASSERT_TRUE(AwaitThat([&] { return !panel.characters->IsLoading(); }));
            EXPECT_EQ(Describe(*panel.characters->spawnViewerPartner), otto + std::string(", weaponPistol")) << "His own one.";
        }
        panel.CleanUp();
    }
}

// ---- The sum

TEST_F(LoadoutPanelsTest, ThePlayerIsWarnedOfPerksThatDontSuitHisFigure)
{
    ProfileManager& player = *ProfileManager::Instance();
    player.AddCard(MetaCard{.fID = "perkHunter_1_0", .iID = MetaID("hunter"), .value = 1});
    // Replaces what a card holds: the copy gets the new IDs and is added in place of the old one.
    const auto attach = [&](const char* holder, std::vector<MetaID> ids) {
        MetaCard card = *player.FindCard(holder);
        card.assignedIIDs = std::move(ids);
        player.AddCard(card);
    };
    attach("equipPerkStory", {MetaID("hunter")});
    // The same perk gives 10% to the first figure and a warning to the second. The squad gets one
    // member each time, so he is the player's figure and there is no partner whose bonuses could
    // show.
    for (const auto& [member, value] : {std::pair("squadMila_1_0", "10%"), std::pair("squadOtto_1_0", "Only for a scout")}) {
        attach("equipSquadStory", {player.FindCard(member)->iID});
        World::StartTask(ModalDialog_LoadoutStatsOverlay::Present({.missionType = "rifle", .weaponType = "rifle"}));
        Run(0.5f);
        auto* sum = World::FindObject<ModalDialog_LoadoutStatsOverlay>();
        ASSERT_TRUE(sum);
        const auto& row = *sum->perkSlotBuffs.front()->detailsStats.front();
        EXPECT_EQ(row.uiTextBlockValue->GetText(), value);
        EXPECT_FALSE(
            sum->squadBuffsPartner->detailsStats.front()->GetSceneObject().RequireComponent<UIElement>().GetIsVisibleInHierarchy());
        EXPECT_EQ(sum->weaponStatInfo[3]->uiTextBlockStatValue->GetText(), "10") << "Hits in a row.";
        // Closed before the next turn, or FindObject could return this sum instead of the new one.
        sum->DoAndroidBackButton();
        Run(0.5f);
    }
}

TEST_F(LoadoutPanelsTest, WhatTheSumCoversComesBackWithTheScreen)
{
    auto& squad = ShowPanel<XUIPanelLoadout_SquadAndWeapon>("SquadAndWeapon", {540, 260}, {560, 56});
    auto& stats = ShowPanel<XUIPanelLoadout_Stats>("StatsButton", {540, 330}, {220, 56});
    // Tells the stats panel what its sum covers. That panel is hidden while the sum is open.
    stats.loadoutSquadAndWeaponUI = &squad;
    Run(0.1f);
    Touch(stats.buttonMenu->GetSceneObject());
    Run(0.5f);
    ASSERT_TRUE(World::FindObject<ModalDialog_LoadoutStatsOverlay>());
    // The sum isn't closed here but swept away by the change of screen. The panel it covered must
    // be active again all the same, or it would be missing when the player comes back.
    MenuController::TransitionToMode(MenuModes::squad);
    ASSERT_TRUE(AwaitMode(MenuModes::squad));
    EXPECT_FALSE(World::FindObject<ModalDialog_LoadoutStatsOverlay>());
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_TRUE(squad.GetSceneObject().IsActive());
}

using LoadoutPanelsPicturesTest = ScreenPictureTest;

TEST_F(LoadoutPanelsPicturesTest, PanelsAndTheirSum)
{
    ProfileManager& player = *ProfileManager::Instance();
    player.AddCard(MetaCard{.fID = "perkHunter_1_0", .iID = MetaID("hunter"), .value = 1});
    MetaCard perks = *player.FindCard("equipPerkStory");
    // The order is that of the slots: the first perk goes into slot 0, the second into slot 1.
    perks.assignedIIDs = {player.FindCard("perkCalm_1_0")->iID, MetaID("hunter")};
    player.AddCard(perks);
    auto& figures = ShowPanel<Figures>("Figures", {16, 80}, {500, 520});
    auto& strip = ShowPanel<XUIPanelLoadout_Perks>("PerkStrip", {540, 80}, {560, 160});
    auto& squad = ShowPanel<XUIPanelLoadout_SquadAndWeapon>("SquadAndWeapon", {540, 260}, {560, 56});
    auto& stats = ShowPanel<XUIPanelLoadout_Stats>("StatsButton", {540, 330}, {220, 56});
    figures.Populate("rifle", "rifle");
    strip.Populate("rifle");
    squad.Populate("rifle", "rifle");
    stats.Populate("rifle", "rifle");
    stats.loadoutSquadAndWeaponUI = &squad;
    // The figures must be complete before they are animated, and the picture needs them too. The
    // fixed times after that bring them to the same pose in each run.
    ASSERT_TRUE(AwaitThat([&] { return !figures.IsLoading(); }));
    Run(3);
    figures.Animate_Player(Figures::Animation::Win);
    figures.Animate_Partner(Figures::Animation::Lose);
    Run(1);
    ExpectPictures("frontend/loadout/LoadoutPanels");

    Touch(stats.buttonMenu->GetSceneObject());
    const auto* sum = World::FindObject<ModalDialog_LoadoutStatsOverlay>();
    ASSERT_TRUE(sum);
    // Hidden as soon as the sum is there, before any further frame, so that it doesn't show
    // through in the picture.
    EXPECT_FALSE(squad.GetSceneObject().IsActive());
    Run(1);
    ExpectPictures("frontend/loadout/LoadoutStats");
    Press(KeyCode::Escape);
    Run(1);
    EXPECT_FALSE(World::FindObject<ModalDialog_LoadoutStatsOverlay>());
    EXPECT_TRUE(squad.GetSceneObject().IsActive());
    figures.CleanUp();
}
