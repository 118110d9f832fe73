/*
 * Tells a story page by page, with a speaker and a moving background, and takes the player's
 * answer where the story asks for one. Begin splits the text into pages, and ShowPage takes the
 * tags out of each, which choose the names, the figure and the background. Figure and background
 * load side by side, and ShowFigure brings in the speaker and the text box when the background's
 * timeline calls for him, or from Update if there is no timeline. OnClickContinue turns the pages,
 * and after the last one Leave acts by the type of the story and chooses the next screen.
 */
#include "frontend/missionflow/MenuMode_StoryBoard.h"

#include "ai/brain/AIBrain.h"
#include "content/AssetRef.h"
#include "content/GameAssetManager.h"
#include "core/EnumHelper.h"
#include "core/FlowAnalytics.h"
#include "core/Helper.h"
#include "core/Rand.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/missionflow/GameRating.h"
#include "frontend/missionflow/NewRegion.h"
#include "frontend/missionflow/StoryText.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionSelection.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/PlayerNaming.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;

namespace
{

const MenuModeRegistration<MenuMode_StoryBoard> registration(MenuModes::storyBoard);

constexpr const char* figureID = "StoryBoard"; ///< of the managed character

/// Some players begin with a name that they may keep.
bool IsNameProposed()
{
    return StringHelper::EqualsIgnoreCase(MetaConstsManager::metaConsts->exp13Data.Value(), "populated");
}

/// Any of the texts "TX_TUTORIAL_SampleFirstName1", "...2" and so on.
std::string ChooseSample(const std::string& prefix)
{
    constexpr int most = 99;
    // Counting ends at the first gap: with texts 1, 2, 3 and 5, only the first three can be
    // chosen. If there is none at all, number 1 is still asked for.
    int count = 0;
    while (count < most && TextManager::GetHasMessage(fmt::format("{}{}", prefix, count + 1)))
        ++count;
    return TextManager::Msg(fmt::format("{}{}", prefix, count > 0 ? 1 + Rand::RandomInt(count) : 1));
}

std::string GetText(const std::optional<std::string>& key)
{
    // A missing tag gives an empty text, which clears the name or rank left by the page before.
    return key ? TextManager::TokenisedMsg(*key) : "";
}

} // namespace

StoryRequest MenuMode_StoryBoard::BeginNaming()
{
    // The lesson has to be started before its step is read. The step "enterName" gives the key
    // "TX_STORY_enterName", with "_random" added if a name is proposed. Analytics gets the key
    // without that ending.
    TutorialManager& lessons = *TutorialManager::Instance();
    if (!lessons.IsKeySet("enterName"))
        lessons.StartTutorial("enterName");
    const std::string step(lessons.GetActiveTutorialID());
    const std::string story = "TX_STORY_" + (step.empty() ? "enterName" : step);
    lessons.RecordAnalyticsEvent(story);
    return {.key = story + (IsNameProposed() ? "_random" : ""), .type = StoryType::EnterName};
}

UIElement* MenuMode_StoryBoard::GetContinueButton()
{
    const auto* screen = MenuController::RawLogicMode<MenuMode_StoryBoard>();
    return screen && MenuController::GetMode() == MenuModes::storyBoard ? screen->elements.buttonContinue->GetUI() : nullptr;
}

// Null as soon as Continue is enabled, that is, once the typed name is valid. A caller can thus
// tell whether the player still has to type.
UIElement* MenuMode_StoryBoard::GetEnterNameButton()
{
    const auto* screen = MenuController::RawLogicMode<MenuMode_StoryBoard>();
    if (!screen || MenuController::GetMode() != MenuModes::storyBoard || screen->story.type != StoryType::EnterName ||
        screen->elements.buttonContinue->IsEnabled())
        return nullptr;
    return &screen->elements.buttonEditText->GetSceneObject().RequireComponent<UIElement>();
}

// ---- A visit

std::vector<std::string> MenuMode_StoryBoard::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_StoryBoard.prefab"};
}

void MenuMode_StoryBoard::Awake()
{
    MenuMode::Awake();
    const auto goOn = Bind<&MenuMode_StoryBoard::OnClickContinue>(this);
    elements.buttonContinue->WhenClicked(goOn);
    // A disabled Continue leads the same way. On the last page of the naming, a click with an
    // invalid name therefore still reaches TakeName, and GiveFirstName decides about it.
    elements.buttonContinue->SetDisabledEventHandler(
        Bind(this, [](MenuMode_StoryBoard& self, UIControl& /*button*/) { self.OnClickContinue(); }));
    elements.buttonCancel->WhenClicked(Bind<&MenuMode_StoryBoard::OnClickCancel>(this));
    elements.buttonEditText->onChange = Bind<&MenuMode_StoryBoard::OnNameChanged>(this);
    elements.buttonDismiss->WhenClicked(goOn);
}

void MenuMode_StoryBoard::Begin(int prevMode)
{
    // The request is read first, because nearly everything below depends on its type.
    story = MenuController::RequestOf<StoryRequest>();
    FlowAnalytics::LogAnalyticsEvent("storyBegin", EnumHelper::EnumName(story.type));
    MenuMode::Begin(prevMode);
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_StoryBoard::OnBack>(this));
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Frontend);
    if (story.type == StoryType::Win || story.type == StoryType::Fail)
        Sound::Stop("Group/Music"); // Only the wind is heard.

    // These flags may be left from an earlier visit. ShowPage reads isFigureShown, and ShowFigure
    // does nothing while it's set, so they have to be reset before the first page.
    isFigureLoaded = isFigureShown = isTurning = false;
    elements.timelineMessageBox->PlayRange("Empty", true);
    // ShowPage reads the first page even if the key is empty, so SplitPages has to return at least
    // one.
    pages = StoryText::SplitPages(story.key.empty() ? "" : TextManager::TokenisedMsg(story.key));
    page = 0;
    ShowNameEntry();
    ShowPage();
}

void MenuMode_StoryBoard::Update()
{
    const bool hasTimeline = background && background->GetComponent<TimelineController>();
    // Without a timeline there is no event to wait for, so the figure comes when both loads are
    // over. The test holds in later frames too, but ShowFigure acts only the first time.
    if (!hasTimeline && !backgroundLoader.GetIsLoading() && !figureLoad.IsRunning())
        ShowFigure(); // Nothing else calls him.
}

void MenuMode_StoryBoard::End(int nextMode)
{
    // The end of a fade turns the page, and TakeName can change the screen. Neither may happen
    // once this screen is left.
    textFade.Cancel();
    naming.Stop();
    elements.buttonEditText->StopTyping();
    World::Destroy(background);
    background = nullptr;
    backgroundLoader.CleanUp();
    bossLoader.CleanUp();
    elements.spawnViewer->ReleaseItem();
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_StoryBoard::OnBack>(this));
    MenuController::HideBackgroundImage();
    MenuMode::End(nextMode);
}

Task<> MenuMode_StoryBoard::ProcessExit_Async()
{
    // Gives back the character that LoadFigure has loaded under the same ID.
    co_await ManagedCharacters::Instance()->ReleaseManagedCharacter(figureID);
}

// ---- A page

void MenuMode_StoryBoard::ShowPage()
{
    // This is a copy, so the page itself keeps its tags. The text is set only after all tags have
    // been taken from the copy.
    std::string text = pages[page];
    elements.uiTextBlockCharacterName->SetText(GetText(StoryText::TakeTag(text, "NAME")));
    elements.uiTextBlockCharacterInfo->SetText(GetText(StoryText::TakeTag(text, "RANK")));
    const std::string spawn = StoryText::TakeTag(text, "SPAWN").value_or("");
    const std::string faction = StoryText::TakeTag(text, "ENEMY").value_or("");
    // The figure is used only on the first page, but the call is needed on each one, because it
    // takes its tags out of the text.
    const Figure figure = TakeFigure(text);
    elements.uiTextBlockStory->SetText(text);
    FadeText(0, 1, {});

    // The answers to a rating have texts of their own, made from the key of the question:
    // "TX_STORY_RateGame2" gives "TX_STORY_RateGame2_Yes" here and "TX_STORY_RateGame2_No" for the
    // other button.
    const bool isOrder = story.type == StoryType::NewOrders;
    elements.buttonContinue->SetText(TextManager::TokenisedMsg(IsRating()                           ? story.key + "_Yes"
                                                               : story.type == StoryType::EnterName ? "TX_MISSIONINTRO_Button_Done"
                                                               : isOrder                            ? "TX_MISSIONINTRO_Button_LetsGo"
                                                                                                    : "TX_MISSIONINTRO_Button_OK"));
    elements.buttonCancel->SetVisibility(IsRating() ? Visible : Collapsed);
    if (IsRating())
        elements.buttonCancel->SetText(TextManager::TokenisedMsg(story.key + "_No"));
    // With new orders, Continue stays away until ShowFigure brings it. The dismiss button works
    // from the start, so the player needn't wait for the scene.
    elements.buttonContinue->SetVisibility(isOrder && !isFigureShown ? Collapsed : Visible);
    elements.buttonDismiss->EnableButton(isOrder);
    if (page == 0)
        ChooseFigure(spawn, figure);
    else if (spawn.empty() && MetaConstsManager::metaConsts->onboardingCharSkin.empty())
        elements.spawnViewer->ReleaseItem(); // Nobody speaks any more.
    ShowBackground(isOrder ? "-1" : faction);
}

void MenuMode_StoryBoard::FadeText(float from, float to, Callback<void()> done)
{
    constexpr float duration = 0.5f; // In seconds.

    // The fade before may still be running, and two of them would both set the alpha of the same
    // text.
    textFade.Cancel();
    textFade = Tween::Start<float>(
        elements.uiTextBlockStory->GetSceneObject(),
        {.from = from,
         .to = to,
         .duration = duration,
         .ease = Ease::OutCubic,
         .time = TweenTime::Real,
         .step = Bind(this, [](MenuMode_StoryBoard& self, float alpha) { SafeUI::SetAlphaGeneric(self.elements.uiTextBlockStory, alpha); }),
         .done = std::move(done)});
}

void MenuMode_StoryBoard::OnClickContinue()
{
    // A second click during the fade would start it anew, so it's ignored until the next page is
    // there.
    if (isTurning)
        return;
    if (page + 1 >= pages.size()) {
        Leave();
        return;
    }
    isTurning = true;
    // The page changes only when the old text has faded out, and ShowPage then fades in the new
    // one. With three pages, page goes from 0 to 2, and the next click leaves.
    FadeText(1, 0, Bind(this, [](MenuMode_StoryBoard& self) {
                 self.isTurning = false;
                 ++self.page;
                 self.ShowPage();
             }));
}

void MenuMode_StoryBoard::OnClickCancel()
{
    // In a rating this button means no, which has to be recorded before the screen is left. While
    // naming, it appears only after a name was declined, and then nothing is recorded.
    if (IsRating())
        Rate(false);
    LeaveForMap();
}

void MenuMode_StoryBoard::OnBack()
{
    // The back button does what a visible Cancel would do, or else what Continue does. In a naming
    // without a valid name it thus has no effect.
    if (elements.buttonCancel->GetUI()->GetVisibility() == Visible)
        OnClickCancel();
    else if (elements.buttonContinue->IsEnabled()) // He has typed a name, if that is asked for.
        OnClickContinue();
}

void MenuMode_StoryBoard::Leave()
{
    // Cases that break go to the map by LeaveForMap below, and those that return have their own
    // way. For the naming that is TakeName, which is started only once at a time, so repeated
    // clicks don't send the name twice.
    switch (story.type) {
    case StoryType::EnterName:
        if (!naming.IsRunning())
            naming = StartCoroutine(TakeName());
        return;
    case StoryType::RateGame:
    case StoryType::RateGameGood:
    case StoryType::RateGameBad:
        Rate(true);
        break;
    case StoryType::Intro:
        MenuController::TransitionToMode(MenuModes::map, {}); // There he goes on to the mission.
        return;
    case StoryType::Fail:
    case StoryType::NewOrders:
    case StoryType::Unlock:
        // The selection has to be written before the screen leaves for the map, so that the region
        // and mission type of the story are already chosen there.
        MissionSelection::regionID = story.region;
        MissionSelection::rawMissionType = story.missionType;
        MissionSelection::ChangeSetup().lastPlayable = 999; // Whichever is the last one.
        break;
    case StoryType::Win:
        break;
    }
    LeaveForMap();
}

// ---- What the player answers

void MenuMode_StoryBoard::Rate(bool isYes) const
{
    // Only a yes to RateGameBad counts as a complaint, which opens the feedback box. A yes to the
    // other two questions opens the rating address.
    GameRating::Take(
        {.question = std::string(EnumHelper::EnumName(story.type)), .isYes = isYes, .isComplaint = story.type == StoryType::RateGameBad});
}

void MenuMode_StoryBoard::ShowNameEntry()
{
    const bool isNaming = story.type == StoryType::EnterName;
    // An earlier naming may have left the button disabled, so it's enabled for every story, and
    // OnNameChanged then decides for a naming.
    elements.buttonContinue->EnableButton();
    elements.buttonEditText->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isNaming ? Visible : Collapsed);
    if (!isNaming)
        return;
    XUITextEntry::Options options = GetPlayerNameOptions();
    options.placeholder = TextManager::TokenisedMsg("TX_TUTORIAL_EnterName");
    if (IsNameProposed())
        options.text = ChooseSample("TX_TUTORIAL_SampleFirstName") + " " + ChooseSample("TX_TUTORIAL_SampleLastName");
    elements.buttonEditText->Show(std::move(options));
    // Called by hand, so that Continue fits the text with which the entry begins, be it a proposed
    // name or none.
    OnNameChanged();
}

void MenuMode_StoryBoard::OnNameChanged()
{
    if (story.type == StoryType::EnterName)
        elements.buttonContinue->EnableButton(IsFirstNameValid(elements.buttonEditText->GetText()));
}

Task<> MenuMode_StoryBoard::TakeName()
{
    TutorialManager& lessons = *TutorialManager::Instance();
    // Typing ends before the text is read. The name is kept as a copy, because it's needed again
    // after the wait, when the entry may hold something else.
    elements.buttonEditText->StopTyping();
    const std::string name = elements.buttonEditText->GetText();
    if (!co_await GiveFirstName(name)) {
        // A name that is invalid in itself leaves the screen as it is, so that the player can
        // correct it. A valid one that was declined also brings the Cancel button, by which he can
        // leave without a name.
        if (IsFirstNameValid(name)) { // The server has declined it, and may decline others.
            lessons.BlockMissionFinger();
            elements.buttonCancel->SetText(TextManager::Msg("TX_STORY_NameLater"));
            elements.buttonCancel->SetVisibility(Visible);
        }
        co_return;
    }
    // Read before the step is cleared, since clearing may change which keys are set.
    const bool leadsToProfile = lessons.IsKeySet("gotoProfile");
    // The active step is cleared if it's one of the two that ask for the name. Otherwise
    // "enterName" is named directly, so another lesson that happens to be active isn't ended.
    lessons.ConsumeAndClear(lessons.IsKeySet("enterName") || leadsToProfile ? std::string(lessons.GetActiveTutorialID()) : "enterName");
    if (!leadsToProfile || !MenuController::IsRegistered(MenuModes::profileView)) {
        LeaveForMap();
        co_return;
    }
    // The next lesson gets its chance to start before the profile opens.
    lessons.CheckStartTutorial();
    MenuController::TransitionToMode(MenuModes::profileView);
    MenuController::RemovePreviousMode(MenuModes::storyBoard); // The way back doesn't ask him for a name again.
}

// ---- What moves behind it

void MenuMode_StoryBoard::ShowBackground(const std::string& faction)
{
    const FactionData* found = EnemyManager::Instance()->GetFaction(faction);
    // An unknown faction keeps the background that is already there.
    if (!found)
        return;
    // Only a page that names its faction begins the scene anew.
    const char* range = page == 0 || !faction.empty() ? "Play" : "CharacterOnscreen";
    // The range is chosen now and not when the prefab arrives, because the player may have turned
    // the page by then. It points to a literal, so it stays valid for the callback.
    backgroundLoader.LoadFromPath(found->bgrdAnimPrefab, Bind(this, [range](MenuMode_StoryBoard& self, AssetRef& asset) {
                                      if (const auto* original = asset.GetAsset<SceneObject>())
                                          self.PlaceBackground(*original, range);
                                  }));
}

void MenuMode_StoryBoard::PlaceBackground(const SceneObject& original, const char* range)
{
    World::Destroy(background);
    SceneObject& parent = *elements.timelineParent;
    // The copy is made inactive and switched on only at the end, when its widgets are bound, its
    // layer is set and its timeline has a listener. Otherwise it could be seen half prepared.
    background = &World::InstantiateInactive(original, &parent.GetTransform());
    Widget::BindAll(*background);
    Helper::SetLayer(*background, parent.GetLayer(), true);
    // Only new orders show the picture of the boss, and only in a background that has a place of
    // that name.
    if (story.type == StoryType::NewOrders)
        if (const SceneObject* boss = Helper::FindInChildren(background, "MugShot")) {
            bossLoader.Bind(boss->GetComponent<UIImage>(), true);
            bossLoader.LoadFromPath(story.bossImage, {}, story.bossFallbackImage);
        }
    if (auto* timeline = background->GetComponent<TimelineController>()) {
        timeline->eventCallback.Add(Bind<&MenuMode_StoryBoard::OnBackgroundEvent>(this));
        // A timeline may refuse the range for later pages, and then plays from the start.
        if (!timeline->PlayRange(range))
            timeline->PlayRange("Play");
    }
    background->SetActive(true);
}

TimelineEventCallbackData::ReturnType MenuMode_StoryBoard::OnBackgroundEvent(const TimelineEventCallbackData& event)
{
    if (event.eventType != TimelineEvent::EventTypes::OnEnable || event.GetTimelineEvent()->GetName() != "Event - CharacterAppear")
        return TimelineEventCallbackData::ReturnType::Continue;
    // ShowFigure acts only once in a visit. If it ran before the figure is loaded, he would be
    // missing for the whole story, so the timeline is held at this event meanwhile.
    if (figureLoad.IsRunning())
        return TimelineEventCallbackData::ReturnType::Pause;
    ShowFigure();
    return TimelineEventCallbackData::ReturnType::Continue;
}

// ---- Who speaks

MenuMode_StoryBoard::Figure MenuMode_StoryBoard::TakeFigure(std::string& text)
{
    // An empty tag counts like a missing one, and both give the default.
    const auto take = [&text](std::string_view tag, const std::string& otherwise) {
        const std::string value = StoryText::TakeTag(text, tag).value_or("");
        return value.empty() ? otherwise : value;
    };
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    Figure figure;
    figure.weapon = take("WEAPON", "UNARMED");
    // Its value isn't used, but the tag has to be taken or it would stay in the text.
    take("WEAPONSKIN", "");
    figure.skin = take("SKIN", consts.onboardingCharSkin);
    figure.animation = take("ANIM", consts.onboardingCharAnim);
    return figure;
}

void MenuMode_StoryBoard::ChooseFigure(const std::string& spawn, const Figure& figure)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const bool isCalled = story.type == StoryType::NewOrders || story.type == StoryType::Unlock;
    // SpawnFigure goes by whether this is empty, so a name from an earlier story must not remain.
    scenarioFigure.clear();
    // Only the digits 0 to 3 have a figure of their own: "2" gives "MenuMode_StoryBoard_2", while
    // "7" gives "MenuMode_StoryBoard_0". The length is tested too, because "12" as a string also
    // lies between "0" and "3". New orders and unlocks ignore the tag and load a figure instead.
    if (!spawn.empty() && !isCalled)
        scenarioFigure = "MenuMode_StoryBoard_" + (spawn.size() == 1 && spawn >= "0" && spawn <= "3" ? spawn : "0");
    else if (isCalled || !(consts.onboardingCharSkin.empty() || consts.onboardingCharAnim.empty()))
        figureLoad = StartCoroutine(LoadFigure(figure));
}

// The figure is passed by value, because this task goes on after ShowPage, to which the original
// belongs, has returned.
Task<> MenuMode_StoryBoard::LoadFigure(Figure figure)
{
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await ManagedCharacters::Instance()->ReleaseManagedCharacter(figureID); // A restart may have left him.
    // Both spellings mean no weapon, and the asset key and the weapon ID have to use the same one.
    const std::string weapon = figure.weapon == "unArmed" ? "UNARMED" : figure.weapon;
    co_await ManagedCharacters::Instance()->LoadManagedCharacter(figureID, {.skinParts = {figure.skin},
                                                                            .weaponAsset = WeaponFactory::EncodeAssetKey(weapon, "all"),
                                                                            .weaponID = weapon,
                                                                            .animID = figure.animation});
    // Set only after the whole load. If a step before it throws, SpawnFigure sees no loaded figure
    // and leaves him out.
    isFigureLoaded = true;
}

void MenuMode_StoryBoard::ShowFigure()
{
    // The flag is set before the spawning is tried, so a failure isn't repeated by Update in each
    // frame.
    if (std::exchange(isFigureShown, true))
        return;
    try {
        SpawnFigure();
    } catch (const std::exception&) {
        Log::Exception(story.key); // The story can be told without him.
    }
    // Reached after a failure as well. Without it, new orders would have no Continue button and
    // the text box would stay in its empty range.
    elements.buttonContinue->SetVisibility(Visible);
    elements.timelineMessageBox->PlayRange("StoryBoxAppear");
}

void MenuMode_StoryBoard::SpawnFigure()
{
    SpawnViewer& viewer = *elements.spawnViewer;
    // A figure named by the story goes before a loaded one. If there is neither, nobody appears
    // and the text stands alone.
    if (scenarioFigure.empty()) {
        if (isFigureLoaded)
            ManagedCharacters::Instance()->SpawnManagedCharacter(figureID, viewer, {});
        return;
    }
    viewer.SpawnUICharacter(scenarioFigure);
    AIBrain* brain = viewer.Brain();
    if (Animator* animator = brain ? brain->OwnerAnim() : nullptr) {
        animator->SetNumber(AnimationConstants::animVAR_poseSelect, -1);
        animator->SetNumber(AnimationConstants::animVAR_SuccessState, 0);
        // The trigger comes last, when both values for the new state are in place.
        animator->SetFlag(AnimationConstants::animTR_SetState);
    }
}

#include "frontend/missionflow/MenuMode_StoryBoard.described.h"
