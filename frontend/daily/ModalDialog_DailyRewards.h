// ModalDialog_DailyRewards.h: calendars, one after the other, from which the player collects the day's reward. ShowDailyRewards opens it.
#pragma once

#include "frontend/daily/BackgroundTheme.h"
#include "frontend/daily/DailyCalendar.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/pictures/XUIObjectLoader.h"
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

class SpawnViewer;
class UIImage;
class XUICountdown;
class XUIPanelDayReward;
class XUIPanelReward3D;
class XUIPurchaseButton;

/// It fills the screen, as there may be none behind it yet. What costs nothing can only be left by collecting it, unless that fails.
class ModalDialog_DailyRewards final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_DailyRewards)

public:
    struct Payload {
        std::vector<DailyCalendar> calendars; ///< at least one
        bool isBetweenScreens = false;
    };
    using Answer = bool; ///< means nothing
    static Task<> Present(Payload payload);

    Ref<UIElement> uiElementContentRoot; ///< all of it. It's hidden while rewards are shown
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockSubTitle;
    Ref<XUIButtonHelper> buttonBack;
    Ref<XUIButtonHelper> buttonClose;
    std::vector<Ref<XUIPanelDayReward>> dayRewards; ///< the first days of a week

    // The last day of the week.
    Ref<UITextBlock> uiTextBlockFinalRewardLabel;
    Ref<UIImage> uiImageFinalRewardCollected;
    Ref<XUIPanelReward3D> finalReward;

    Ref<XUICountdown> textBlockCollectPrompt; ///< to the next day, with the next one around it
    Ref<UIElement> uiElementPrompt;
    Ref<XUIPurchaseButton> buttonCollect;
    Ref<UIElement> uiElementCollectButtonHighlight;

    // Behind all that.
    Ref<SceneObject> bkgndParent;
    Ref<UIImage> uiImageBackground;
    Ref<SceneObject> stage; ///< with the next one
    Ref<UIElement> uiElementFigure;
    Ref<SpawnViewer> spawnViewer;
    Ref<class Camera> figureCamera;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override;

private:
    DailyCalendar& GetCalendar() { return payload.calendars[index]; }
    void ShowCalendar();
    void ShowTheme();
    void ShowDays(bool hidesNew);
    void ShowButtons();
    void ShowNextEvent();

    void OnClickCollect();
    Task<> Collect(std::int64_t day);
    Task<std::optional<RewardTable>> Claim(DailyCalendar::Cost cost);
    /// The player has them already.
    Task<> ShowCollected(RewardTable rewards, std::int64_t day);
    void HideContent();
    void OnChooseReward();
    Task<> Choose(std::int64_t day);

    void LoadBackground();
    Task<> LoadFigure();

    std::size_t index = 0;           ///< of the calendar that is shown
    std::string finalRewardID;       ///< whose model is there, or is being loaded
    bool hasFailed = false;          ///< so that the player can leave
    std::int64_t renewedSecond = -1; ///< of unscaled time
    TaskHandle collecting;           ///< or choosing
    TaskHandle figureLoad;
    XUIObjectLoader bkgndLoader;
    Ref<SceneObject> background;
    BackgroundTheme theme;
    XUIRemoteImageLoader backgroundImageLoader;
};
