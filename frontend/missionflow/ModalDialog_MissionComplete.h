// ModalDialog_MissionComplete.h: how a mission of the campaign has ended, and what it has brought. The level still shows beside it.
#pragma once

#include <optional>

#include "flow/menus/MenuController.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class EventArguments;
class GameSession;
class MissionInstance;
class TimelineController;
class UIImage;
class XUIImageSourceHelper;
class XUIBossResult;
class XUIEventScore;
class XUIMissionAdvert;
class XUIMissionTally;

/// A part of the HUD. The player leaves it by one way at a time: a new level comes first, if he has one, then the next screen. Who wants
/// another screen meanwhile says where that way leads.
class ModalDialog_MissionComplete final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_MissionComplete)

public:
    struct Payload {
        std::shared_ptr<GameSession> gameSession; ///< in which it was played
        std::shared_ptr<MissionInstance> playedMission;
        std::shared_ptr<MissionInstance> missionInstance; ///< as which it counts: usually the same
    };

    static void Show(const std::shared_ptr<MissionInstance>& mission);
    static bool IsShowing() { return FindOpen<ModalDialog_MissionComplete>() != nullptr; }
    /// See ScreenSteps::takeWish.
    static bool TakeWish(const MenuModeData& newWish);

    Ref<UIElement> uiElementContent;                                  ///< all of the usual result
    Ref<XUIBossResult> bossResult;                                    ///< in its place, once a boss is beaten who has a last word
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeaderTitle2; ///< why, or how well
    /// Its range "Play" has the event "MissionCompleteShowingDialog", from which on the buttons work.
    Ref<TimelineController> animTitleTimeline;
    Ref<UIElement> uiElementHiddenTarget; ///< of a live event, if he has found it
    Ref<XUIImageSourceHelper> imageHiddenTarget;
    Ref<UITextBlock> uiTextBlockHiddenTarget;
    Ref<XUIMissionTally> missionTally;
    Ref<XUIEventScore> eventScore; ///< in its place after a mission of a live event
    Ref<XUIMissionAdvert> missionAdvert;
    Ref<UIElement> uiElementEnergyStatic; ///< what it costs to try again
    Ref<UIImage> uiImageEnergyStatic;
    Ref<UITextBlock> uiTextBlockEnergyStatic;
    Ref<XUIButtonHelper> buttonContinue;
    Ref<XUIButtonHelper> buttonRestart;
    Ref<XUIButtonHelper> buttonMissOut; ///< in the place of buttonContinue, once he has been reminded of the advert
    TRANSIENT Payload payload;

    UIElement* GetContinueButton() const;
    /// That of the advert, while it pays for another try.
    UIElement* GetRestartButton() const;

    std::string_view GetTutorialState() const override;
    void EachFrame() override;
    void WhenDestroyed() override;

protected:
    bool EmbeddedInstance() const override { return true; }
    Layers GetLayer() const override { return Layers::ZubUI; }
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { OnClickContinue(); }

private:
    void ShowTitles();
    void ShowHiddenTarget();
    /// The player may try again.
    bool CanRestart() const;
    /// His weapon wasn't at fault.
    bool IsWeaponAdequate() const;
    void ShowAdvertAndRestart();
    void ShowEnergyCost();
    /// Who loses for the first time learns that he can try again, unless his weapon was at fault. Each later defeat tells him of something
    /// else that helps, as long as there is any.
    void StartLesson() const;
    Task<> Present();

    void OnClickContinue();
    void OnClickRestart();
    /// The advert's reminder takes the place of the tally. He can touch nothing until it has come in.
    Task<> BringReminderIn();
    void EnableWatchAdUI(Component* source, EventArguments* arguments);
    /// Nothing if he is on his way already.
    void Leave(Task<std::optional<MenuModeData>> steps);
    /// The steps end with the next screen, or without one if he stays.
    Task<> LeaveAfter(Task<std::optional<MenuModeData>> steps);
    Task<> FadeTo(MenuModeData next);
    Task<std::optional<MenuModeData>> Continue();
    Task<std::optional<MenuModeData>> Restart();
    /// The same mission again, whatever it costs.
    MenuModeData PlayAgain() const;
    /// The advert, and then on his way.
    Task<std::optional<MenuModeData>> Watch();

    std::int64_t energyCostSingle = 0;
    bool isReady = false;   ///< its buttons do something
    bool isLeaving = false; ///< or may be: the player can do nothing else meanwhile
    bool isReminderComing = false;
    bool isBossShown = false;         ///< by bossResult
    std::optional<MenuModeData> wish; ///< where somebody else wants him to go
};
