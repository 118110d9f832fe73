/*
 * Fills a mission's card with picture and texts, puts a posed figure into its 3D viewport and lets
 * the card grow over the whole screen. The texts stand as soon as Populate returns, while the
 * figure arrives later from the task that SpawnCharacters starts. That task and
 * ReleaseSpawnViewers share spawnViewerCollection, where -1 means that no place is held. WhenBound
 * has to run first, as it measures the layout that Grow and RestoreUIToDefault work from. Whether
 * the card counts as filled is read from the blocker's active state, not from a flag of its own.
 */
#include "frontend/map/XUIPanelMissionGlobeMission.h"

#include <ranges>

#include "ai/brain/AIBrain.h"
#include "ai/character/AIAction_SetBrainProperties.h"
#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "content/GameAssetManager.h"
#include "core/Rand.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Shader.h"
#include "flow/menus/CharacterViewers.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/map/XUIPanelMissionObjective.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/pictures/CardMotionSway.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;

namespace
{

/// Of missions that name nobody.
constexpr std::string_view usualFigure = "frnVennickSoldier|weaponEnemyAKM|enemy_ui_viewer_boss|0,0,0";
constexpr Color paleColour{20 / 255.f, 1, 1, 1};
// Has to be above the index of whatever lies beside the card, or that would be drawn over the
// grown card.
constexpr int filledZIndex = 20;

/// Not all missions have texts for their cards.
std::string GetTextOr(const std::string& key, const std::string& otherwise)
{
    return TextManager::GetHasMessage(key) ? TextManager::Msg(key) : otherwise;
}

// A cash mission keeps two texts in one story, which are taken apart here and set on two lines. If
// either is empty, the line break is left out.
std::string GetStory(const MetaMissionData& data, std::string_view region)
{
    std::string story = data.ResolvedMapStory(region);
    if (data.resolvedMissionType != MissionWords::cashMissionType)
        return story;
    const auto [species, wanted] = BossStrandHelper::ExtractGrindTexts(std::move(story));
    return species + (species.empty() || wanted.empty() ? "" : "\n") + wanted;
}

// ---- Poses, by the type of the weapon, or by who it is that has none

using namespace AnimationConstants;

// GetPoseAnimVar draws one of the two slots. A kind with a single pose has it in both, so the draw
// needs no special case.
struct Poses {
    std::string_view kind;
    std::array<std::int32_t, 2> poses;
};
// "rifle" has to stay in this table: it's the fallback for unknown kinds, and its entry is used
// without a further test.
constexpr std::array posesByKind{Poses{"pistol", {poseHG0, poseHG0}}, Poses{"rifle", {poseMG0, poseMG1}},
                                 Poses{"npc", {poseNPC0, poseNPC1}},  Poses{"melee", {poseUA0, poseUA0}},
                                 Poses{"homing", {poseRL0, poseRL0}}, Poses{"radio", {poseRM0, poseRM0}},
                                 Poses{"lobbed", {poseUA0, poseUA0}}, Poses{"unarmed", {poseUA0, poseUA0}}};

// Wants exactly three numbers, such as "0,0.5,-1", and otherwise gives the default vector. Parts
// that aren't numbers are skipped before counting, so "1,x,3" has two and falls back.
Vector3 ReadOffset(std::string_view text)
{
    std::vector<float> numbers;
    for (const std::string_view part : StringHelper::Split(text, ","))
        if (const auto number = FromText<float>(part))
            numbers.push_back(*number);
    return numbers.size() == 3 ? Vector3{numbers[0], numbers[1], numbers[2]} : Vector3();
}

/// Of his first look. Empty for whoever isn't made of them, such as a robot.
std::vector<std::string> GetSkinParts(std::string_view enemyID)
{
    constexpr std::string_view prefix = "SK:";
    const auto enemy = EnemyManager::Instance()->GetEnemyDefinition(enemyID);
    std::string look = enemy ? enemy->FirstAssetInfo("") : "";
    if (!look.starts_with(prefix))
        return {};
    // A look such as "SK:a+SK:b" becomes "a+b" here, and then the two parts "a" and "b".
    for (std::size_t at = 0; (at = look.find(prefix, at)) != std::string::npos;)
        look.erase(at, prefix.size());
    const auto parts = StringHelper::SplitParts(look, "+");
    return {parts.begin(), parts.end()};
}

/// As he behaves in missions.
bool IsEnemy(std::string_view enemyID)
{
    const auto definition = EnemyManager::Instance()->GetEnemyDefinition(enemyID);
    // Whoever is unknown counts as an enemy, and so does one without brain properties below.
    if (!definition)
        return true;
    // A local spawn marker reads the AI text, so the answer comes from the marker's own rules and
    // they needn't be repeated here.
    SMk_Spawn spawn;
    spawn.aiOverride = definition->aiString;
    const auto properties = spawn.GetSpawnPointBrainProperties();
    return !properties || properties->isEnemy;
}

} // namespace

void XUIPanelMissionGlobeMission::WhenBound()
{
    imageLoader.Bind(uiImageBackground, true);
    uiParallaxViewport->SetRenderShader(Shader::Find("Zub/GUI/Transparent")); // One sees the picture behind him.
    uiParallaxViewport->SetVisibility(Hidden);
    const UIElement& element = GetUI();
    // Measured once, before anything has grown. A size or offset given to the card later is lost
    // at the next restore.
    defaults = {.width = element.GetWidth(),
                .height = element.GetHeight(),
                .offset = element.GetOffset(),
                .zIndex = element.GetZIndex(),
                .margin = uiElementPanel->GetMargin()};
    uiButtonBlocker->GetSceneObject().SetActive(false);
    alphaState.Capture(GetSceneObject());
}

void XUIPanelMissionGlobeMission::WhenDestroyed()
{
    // The growth holds callbacks bound to this card, so it has to end with it. Whoever still waits
    // for the filled card isn't called.
    growth.Cancel();
    whenFilled.clear();
    ReleaseSpawnViewers();
}

UIElement& XUIPanelMissionGlobeMission::GetUI() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

// ---- What it tells

/// It counts no stars, and what there is to do is the event's.
void XUIPanelMissionGlobeMission::ShowEvent(const MissionEvent& missionEvent)
{
    const std::vector<LiveEvent> events = LeaderboardManager::Instance()->GetActiveEvents();
    // If the event is no longer active, its title and info stay empty and the colours are those of
    // the unknown theme. The difficulty comes from the mission and is shown either way.
    const auto event = std::ranges::find(events, missionEvent.code, [](const LiveEvent& each) { return each->code; });
    const auto [main, secondary, tertiary] =
        ThemeManager::GetEventTitleColours(event == events.end() ? ThemeManager::Theme::Unknown : (*event)->theme);
    uiTextBlockEventTitle->SetText(event == events.end() ? "" : (*event)->GetResolvedName());
    uiTextBlockEventTitle->SetFontColour(main);
    uiTextBlockEventTitle->SetFontSecondaryColour(secondary);
    uiTextBlockEventTitle->SetFontTertiaryColour(tertiary);
    uiTextBlockEventInfoPrompt->SetText(
        TextManager::Msg("TX_EVENTMISSION_Difficulty_Prompt", {{"<VALUE>", GetDifficultyText(missionEvent.difficulty)}}));
    uiTextBlockEventInfo->SetText(event == events.end() ? "" : (*event)->GetLoadingInfo());
}

void XUIPanelMissionGlobeMission::Populate(const MissionInstance& mission, bool isPlayable, bool useTeleTyper, const std::string& infoText)
{
    const MetaMissionData& data = *mission.GetMissionData();
    regionID = mission.regionHash;
    setID = mission.missionHash;
    missionID = mission.stageHash;
    imageLoader.LoadFromPath(data.cardIconPath + data.cardIcon);
    uiImageBackground->SetVertexColour(isPlayable ? Color::white : paleColour);

    uiTextBlockTitle->SetText(UIPalette::Expand(data.ResolvedMapTitle(regionID)));
    UITextTyper::UseTyper(*uiTextBlockTitle, useTeleTyper, true);
    // For region "R1", set "S2" and mission "M3" the key is "TX_MISSION_R1_S2_M3", to which the
    // lines below add "_InfoTitle" or "_Info".
    const std::string key = fmt::format("TX_MISSION_{}_{}_{}", regionID, setID, missionID);
    const std::string objective = mission.objectives.ResolvedObjectiveText(0, false);
    uiTextBlockObjectiveTitle->SetText(UIPalette::Expand(mission.IsEvent() ? GetTextOr(key + "_InfoTitle", objective) : objective));
    // infoText is itself a key and comes first, then the mission's own "_Info" text, then its
    // story.
    uiTextBlockObjectiveInfo->SetText(
        UIPalette::Expand(infoText.empty() ? GetTextOr(key + "_Info", GetStory(data, regionID)) : TextManager::Msg(infoText)));

    // Both cases are set explicitly, so a card that showed an event can be filled again with an
    // ordinary mission, and the other way round.
    uiTextBlockTitle->SetVisibility(mission.IsEvent() ? Hidden : Visible);
    uiElementEventInfo->SetVisibility(mission.IsEvent() ? Visible : Collapsed);
    starsTimelineV2->GetSceneObject().SetActive(!mission.IsEvent());
    for (const XUIPanelMissionObjective* row : missionObjectiveUIs)
        row->GetSceneObject().RequireComponent<UIElement>().SetVisibility(mission.IsEvent() ? Collapsed : Visible);
    if (mission.event) {
        ShowEvent(*mission.event);
        return;
    }
    int stars = 0;
    for (int i = 0; i < MissionObjectives::objectivesPerMission; ++i) {
        const bool wasAchieved = data.GetObjectiveState(i);
        stars += wasAchieved;
        // The loop goes on without a row, because it also counts the stars: with one row and two
        // achieved objectives, two stars still show.
        if (static_cast<std::size_t>(i) >= missionObjectiveUIs.size())
            continue;
        const std::string text = mission.objectives.ResolvedObjectiveText(i, false);
        missionObjectiveUIs[static_cast<std::size_t>(i)]->Populate(text.empty() ? TextManager::Msg("TX_MISSION_Objective_ComingSoon")
                                                                                : text,
                                                                   data.GetObjectiveRewards(i), wasAchieved, {.useBlackScheme = true});
    }
    starsTimelineV2->PlayRange(fmt::format("Stars_{0}_{0}", stars), true);
}

void XUIPanelMissionGlobeMission::ShowObjectives(bool show) const
{
    uiElementObjectives->SetVisibility(show ? Visible : Collapsed);
}

// ---- Its figure

XUIPanelMissionGlobeMission::Figure::Figure(std::string_view description)
{
    // Missing parts become empty and those beyond the fourth are dropped, so the reads below stay
    // in range. "guard|weaponRifle" leaves the behaviour empty and the offset at its default.
    std::vector<std::string_view> parts = StringHelper::Split(description.empty() ? usualFigure : description, "|");
    parts.resize(4);
    enemyID = parts[0];
    weaponID = parts[1];
    behaviour = parts[2];
    if (!CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID))
        weaponID.clear(); // "unarmed", or one that the server doesn't know yet.
    offset = ReadOffset(parts[3]);
}

// Named after the place that is held, such as "missionCard3", so cards with different places don't
// share a character. The name changes with spawnViewerCollection.
std::string XUIPanelMissionGlobeMission::GetFigureID() const
{
    return fmt::format("missionCard{}", spawnViewerCollection);
}

void XUIPanelMissionGlobeMission::SpawnCharacters(const MissionInstance& mission)
{
    // Gives back what an earlier call took, or its number would be overwritten below and the place
    // lost.
    ReleaseSpawnViewers();
    auto* viewers = CharacterViewers::Instance();
    spawnViewerCollection = viewers ? viewers->AllocateSpawnViewerCollection() : -1;
    if (spawnViewerCollection < 0)
        return;
    const auto seed = static_cast<std::uint64_t>(
        std::int64_t{Animator::HashOf(mission.regionHash + mission.missionHash + mission.stageHash)}); // The same with each visit.
    figureLoad = World::StartTask(LoadFigure(Figure(mission.GetMissionData()->loadingScreenEnemy), seed));
}

void XUIPanelMissionGlobeMission::ReleaseSpawnViewers()
{
    // The task is stopped first, as it works with the place and the viewport that are given up
    // below.
    std::exchange(figureLoad, {}).Stop();
    if (spawnViewerCollection < 0)
        return;
    // This also runs from WhenDestroyed, when the viewport and the managers may be gone already,
    // hence the tests.
    if (uiParallaxViewport) {
        uiParallaxViewport->SetVisibility(Hidden);
        uiParallaxViewport->SetViewCamera(nullptr);
    }
    // The character goes before the number is reset, while GetFigureID still gives the name that
    // it was loaded under.
    if (auto* figures = ManagedCharacters::NullableInstance())
        figures->ReleaseManagedCharacter(GetFigureID());
    if (auto* viewers = CharacterViewers::NullableInstance())
        viewers->ReleaseSpawnViewerCollection(spawnViewerCollection);
    // A second call, such as WhenDestroyed after Shutdown, then returns at the test above.
    spawnViewerCollection = -1;
}

// The figure is taken by value, because the coroutine outlives the temporary in SpawnCharacters; a
// reference would dangle after the first wait.
Task<> XUIPanelMissionGlobeMission::LoadFigure(Figure figure, std::uint64_t seed)
{
    try {
        const std::vector<std::string> skinParts = GetSkinParts(figure.enemyID);
        const auto places = CharacterViewers::Instance()->SpawnViewerCollection(spawnViewerCollection);
        auto* viewer = places.empty() || !places.front() ? nullptr : places.front()->GetComponent<SpawnViewer>();
        // The viewport stays hidden in this case, but the place is held until ReleaseSpawnViewers.
        if (skinParts.empty() || !viewer)
            co_return;
        const Ref<SpawnViewer> place = viewer;
        co_await GameAssetManager::Instance()->LoadAnimators();
        co_await ManagedCharacters::Instance()->LoadManagedCharacter(
            GetFigureID(),
            {.skinParts = skinParts, .weaponAsset = WeaponFactory::EncodeAssetKey(figure.weaponID, "all"), .weaponID = figure.weaponID});
        PlaceFigure(figure, *place, seed);
        // Gives the animator a frame to take up the pose that PlaceFigure asked for, before Play
        // is called.
        co_await NextFrame{};
        if (AIBrain* brain = place->Brain())
            if (Animator* animator = brain->OwnerAnim())
                animator->Play(0, 0, 1); // He stands still from the start.
        // Comes last, so nothing is seen of him while he loads or if a step above throws.
        uiParallaxViewport->SetVisibility(Visible);
    } catch (const std::exception&) {
        Log::Exception(figure.enemyID); // The card tells enough without him.
    }
}

void XUIPanelMissionGlobeMission::PlaceFigure(const Figure& figure, SpawnViewer& viewer, std::uint64_t seed)
{
    ManagedCharacters::Instance()->SpawnManagedCharacter(GetFigureID(), viewer, figure.offset, figure.behaviour);
    if (AIBrain* brain = viewer.Brain())
        if (Animator* animator = brain->OwnerAnim()) {
            // The number is set before the flag, so the pose is already chosen when the flag takes
            // effect.
            animator->SetNumber(animVAR_poseSelect, static_cast<float>(GetPoseAnimVar(figure, viewer, seed)));
            animator->SetFlag(animTR_SetState);
        }
    if (auto* camera = viewer.GetSceneObject().GetComponentInChildren<Camera>(true)) {
        camera->GetSceneObject().SetActive(true);
        uiParallaxViewport->SetViewCamera(camera);
    }
}

// Has to follow the spawning, since a weapon counts only if the brain holds one, not just because
// the figure names it. Without one, the id and the side decide: "frnRadioMan" gives "radio",
// another enemy "unarmed" and anyone else "npc".
std::int32_t XUIPanelMissionGlobeMission::GetPoseAnimVar(const Figure& figure, const SpawnViewer& viewer, std::uint64_t seed)
{
    const auto find = [](std::string_view kind) { return std::ranges::find(posesByKind, kind, &Poses::kind); };
    const AIBrain* brain = viewer.Brain();
    const auto* weapon =
        brain && brain->GetWeapon() ? CardDefinitionManager::CardDefinition<WeaponCardDefinition>(figure.weaponID) : nullptr;
    const auto* poses = find(weapon                                              ? weapon->weaponType
                             : figure.enemyID.find("Radio") != std::string::npos ? "radio"
                             : IsEnemy(figure.enemyID)                           ? "unarmed"
                                                                                 : "npc");
    // A weapon type that has no poses of its own takes those of the rifle, so poses can be
    // dereferenced from here on.
    if (poses == posesByKind.end())
        poses = find("rifle");
    // The generator is made anew from the seed, so a mission's figure gets the same slot again.
    // With two slots the index is 0 or 1.
    return poses->poses.at(static_cast<std::size_t>(Rand::RandClass(seed).RandomInt(std::int32_t(poses->poses.size()))));
}

// ---- It fills the screen

bool XUIPanelMissionGlobeMission::IsScaledToFill() const
{
    // True from the start of the growth, not from its end, since ScaleToFill turns the blocker on
    // before the tween runs.
    return uiButtonBlocker->GetSceneObject().IsActiveSelf();
}

// A second call while the card grows ends the growth at once, and the callbacks of both calls run.
// On a card that is already full, just the new one runs.
void XUIPanelMissionGlobeMission::ScaleToFill(bool immediate, Callback<void()> onComplete)
{
    constexpr float duration = 0.5f; // In seconds.

    // An empty callback isn't kept, as EndGrowth calls whatever is in the list.
    if (onComplete)
        whenFilled.push_back(std::move(onComplete));
    if (IsScaledToFill()) {
        EndGrowth();
        return;
    }
    // Divided by the scale to get layout units: at a scalar of 2, an x of 600 becomes 300. It has
    // to be measured before the card is resized.
    const Rect place = UIUtility::CalculateRenderRect2(GetUI(), false);
    const float scalar = UIManager::GetDefinitionScalar();
    from = {place.x / scalar, place.y / scalar, place.width / scalar, place.height / scalar};
    GetUI().SetZIndex(filledZIndex);
    uiButtonBlocker->GetSceneObject().SetActive(true);
    if (immediate) {
        EndGrowth();
        return;
    }
    growth = Tween::Start<float>(GetSceneObject(), {.to = 1,
                                                    .duration = duration,
                                                    .ease = Ease::InOutCubic,
                                                    .step = Bind<&XUIPanelMissionGlobeMission::Grow>(this),
                                                    .done = Bind<&XUIPanelMissionGlobeMission::EndGrowth>(this)});
}

// The tween's own end, an immediate fill and a second call all come through here. Grow(1) sets the
// final size even if the tween was cut short.
void XUIPanelMissionGlobeMission::EndGrowth()
{
    growth.Cancel();
    Grow(1);
    // The list is emptied before anyone is called, so a callback may use ScaleToFill or
    // RestoreUIToDefault without changing the list that is being gone through.
    for (const Callback<void()>& each : std::exchange(whenFilled, {}))
        each();
}

// While the size nears that of the screen, the offset takes back the card's distance from the
// corner: with from.x at 300 and part at 0.5, the card lies 150 to the left of its default.
void XUIPanelMissionGlobeMission::Grow(float part)
{
    const float scalar = UIManager::GetDefinitionScalar();
    // Asked for at each step, so the card ends at the screen's current size even if that changed
    // on the way.
    const Size screen = GetUI().GetRoot()->GetRenderSize();
    UIElement& element = GetUI();
    element.SetWidth(Lerp(from.width, screen.width / scalar, part));
    element.SetHeight(Lerp(from.height, screen.height / scalar, part));
    element.SetOffset(defaults.offset - Vector2{from.x, from.y} * part);
    // Reaches 0 at part 1. Fractions are cut off, so a margin of 15 gives 7 at part 0.5.
    const auto shrink = [part](std::int32_t margin) { return static_cast<std::int32_t>(float(margin) * (1 - part)); };
    const RectOffset& margin = defaults.margin;
    uiElementPanel->SetMargin(
        {.left = shrink(margin.left), .right = shrink(margin.right), .top = shrink(margin.top), .bottom = shrink(margin.bottom)});
}

// Works at any stage of the growth. The tween is cancelled first, or its next step would resize
// the card again, and waiting callbacks are dropped uncalled.
void XUIPanelMissionGlobeMission::RestoreUIToDefault()
{
    growth.Cancel();
    whenFilled.clear();
    UIElement& element = GetUI();
    element.SetWidth(defaults.width);
    element.SetHeight(defaults.height);
    element.SetOffset(defaults.offset);
    element.SetZIndex(defaults.zIndex);
    uiElementPanel->SetMargin(defaults.margin);
    uiButtonBlocker->GetSceneObject().SetActive(false);
}

void XUIPanelMissionGlobeMission::Shutdown()
{
    starMotionSway->SetEnabled(true);
    RestoreUIToDefault();
    imageLoader.CleanUp();
    ReleaseSpawnViewers();
}

#include "frontend/map/XUIPanelMissionGlobeMission.described.h"
