// MenuOverlay_Tutorial.h: what a lesson shows above whatever screen is there: a finger on what the player should touch, and a message.
//
// It shows LessonPrompts::GetPrompt. While the finger shows, nothing but its target can be touched, unless the lesson allows everything.
// Whenever the target can't be touched there is no finger, and everything else can be: so no lesson locks the player in.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/shell/lessons/TutorialTarget.h"

class TimelineController;
class UIElement;
class UITextBlock;
class UITextTyper;
class XUIButtonHelper;
struct TutorialPrompt;
enum class MenuModes : std::int32_t;

/// Beside the UIRoot "UIRoot:Tutorial" of the menus, which follows the target to its layer, and lies above everything there.
class MenuOverlay_Tutorial final : public Widget
{
    REFLECTED_OBJECT(MenuOverlay_Tutorial)

public:
    /// Null without menus.
    static MenuOverlay_Tutorial* GetInstance();

    /// On which the finger is, or null.
    UIElement* GetTrackingElement() const { return trackingElement; }
    bool IsMessageShown() const { return isMessageShown; }
    /// The player has touched the message, or anything else if it waits for that: he sees the whole text, and then what follows.
    void OnClickContinue();

    Ref<UIElement> uiGridMessage; ///< stands at the foot of the screen, or at its top if the target is there
    Ref<UITextBlock> uiTextBlockMessage;
    std::vector<Ref<UIElement>> uiImageCharacters; ///< who may say it, by TutorialPrompt::portrait
    Ref<XUIButtonHelper> xuiButtonLessonContinue;
    Ref<UIElement> uiGridPointer;                ///< its pivot is the tip of the finger, which points up
    Ref<TimelineController> timelineHighlighter; ///< has the range "show"

    void EachFrame() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    void WhenBound() override;

private:
    struct Target {
        UIElement* element = nullptr;
        UIElement* touched = nullptr; ///< what has to be allowed, or null if it takes no touches as other elements do
        FocusOrientation side{};
        bool hidesMessage = false;
        Rect place;                 ///< in scaled units
        bool isBottomStrip = false; ///< of the HUD, where the message itself stands
    };
    /// The first target that the player can touch now.
    Target FindTarget(const TutorialPrompt& prompt);
    std::optional<Target> CheckTarget(const TutorialPlace& place) const;
    /// From parts of the screen to scaled units.
    Rect Scale(Rect rect) const;
    /// The message's own button, while that shows.
    Target FindContinueButton() const;
    void Allow(UIElement* only);
    void ShowFinger(const Target& target);
    void ShowMessage(const TutorialPrompt* prompt, const Target& target);
    void PlaceMessage(const Target& target);
    void PlaceRoot(const Target& target);

    Ref<UIElement> trackingElement;
    Ref<UIElement> lastTarget;      ///< the same, but stays while there is none
    Ref<UIElement> allowedElement;  ///< the only one, as this has set it
    std::uint32_t foundTargets = 0; ///< in the last frame, a bit for each of the prompt's
    int shownPrompt = -1;           ///< its version
    float popupTimer = 1;           ///< until the message may show, in real seconds: first the player sees the finger
    MenuModes screen{};             ///< in the last frame
    bool isMessageShown = false;
    bool isMessageHidden = false; ///< as its target wants
    std::string shownMessage;     ///< as the prompt has it
};
