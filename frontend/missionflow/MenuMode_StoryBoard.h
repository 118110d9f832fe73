// MenuMode_StoryBoard.h: tells a short story between missions, page by page. Which one, a StoryRequest says.
#pragma once

#include <string>
#include <vector>

#include "engine/Tween.h"
#include "flow/menus/MenuMode.h"
#include "frontend/missionflow/StoryRequest.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class SpawnViewer;
class UITextBlock;
class XUIButtonHelper;
class XUITextEntry;

class UIElementCollection_StoryBoard final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_StoryBoard)

public:
    Ref<UITextBlock> uiTextBlockStory;
    Ref<UITextBlock> uiTextBlockCharacterName;
    Ref<UITextBlock> uiTextBlockCharacterInfo;
    Ref<XUIButtonHelper> buttonContinue;
    Ref<XUIButtonHelper> buttonCancel;          ///< the other answer, if the story ends with a question
    Ref<XUITextEntry> buttonEditText;           ///< for the player's name
    Ref<XUIButtonHelper> buttonDismiss;         ///< all the rest of the screen
    Ref<SceneObject> timelineParent;            ///< above the faction's background
    Ref<SpawnViewer> spawnViewer;               ///< for who speaks
    Ref<TimelineController> timelineMessageBox; ///< "Empty" hides the box, and "StoryBoxAppear" shows it
};

/// In the screen's template.
class MenuMode_ElementCollection_StoryBoard final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_StoryBoard)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_StoryBoard elements;
};

/// What a page's tags say: NAME and RANK of who speaks, both keys of texts, and ENEMY, the faction behind him. The first page also says who
/// he is, for the whole story: SPAWN is a number from 0 to 3 for somebody whom the scenario has; for others there are SKIN, WEAPON and
/// ANIM.
///
/// The timeline of a faction's background has the range "Play", and "CharacterOnscreen" for later pages. He and the text appear once its
/// object "Event - CharacterAppear" becomes active. In that of the faction "-1", the image "MugShot" shows the boss of new orders.
class MenuMode_StoryBoard final : public MenuModeWith<UIElementCollection_StoryBoard>
{
public:
    /// The story in which the player gives himself his first name, as the lesson that goes on wants it, or else "enterName", which begins.
    static StoryRequest BeginNaming();
    // For lessons. Null while another screen is shown, and the second one also once there is a name.
    static UIElement* GetContinueButton();
    static UIElement* GetEnterNameButton();

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    std::string_view GetTutorialState() const override { return "story"; }
    bool CanBeginTransitionIn() override { return !figureLoad.IsRunning(); }
    Task<> ProcessExit_Async() override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    struct Figure {
        std::string skin;
        std::string weapon;
        std::string animation;
    };

    void ShowPage();
    void FadeText(float from, float to, Callback<void()> done);
    void OnClickContinue();
    void OnClickCancel();
    void OnBack();
    void Leave();

    /// Whether he is asked how he likes the game.
    bool IsRating() const { return story.type >= StoryType::RateGame; }
    void Rate(bool isYes) const;
    void ShowNameEntry();
    void OnNameChanged();
    Task<> TakeName();

    void ShowBackground(const std::string& faction);
    void PlaceBackground(const SceneObject& original, const char* range);
    TimelineEventCallbackData::ReturnType OnBackgroundEvent(const TimelineEventCallbackData& event);

    /// Takes what the page says of him out of its text.
    static Figure TakeFigure(std::string& text);
    void ChooseFigure(const std::string& spawn, const Figure& figure);
    Task<> LoadFigure(Figure figure);
    /// Then the box with the text appears, too.
    void ShowFigure();
    void SpawnFigure();

    StoryRequest story;
    std::vector<std::string> pages;
    std::size_t page = 0;
    Tween textFade;
    bool isTurning = false; ///< the text fades out
    TaskHandle naming;

    std::string scenarioFigure; ///< for whom the scenario has a place of that name. Otherwise he's put together
    TaskHandle figureLoad;
    bool isFigureLoaded = false;
    bool isFigureShown = false;

    XUIObjectLoader backgroundLoader;
    Ref<SceneObject> background;
    XUIImageLoader bossLoader;
};
