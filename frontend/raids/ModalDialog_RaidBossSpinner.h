// ModalDialog_RaidBossSpinner.h: a wheel that turns to tell whether the player has found a raid boss. ShowFoundRaidBoss opens it.
#pragma once

#include "analytics/AnalyticsDataManager.h"
#include "frontend/events/EventItem.h"
#include "frontend/raids/RaidSlots.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class TimelineController;
class UIButton;
class UIImage;

/// What it shows was rolled long ago: the boss may be gone when it stops. Per cents are those of the wheel, from above and clockwise.
class ModalDialog_RaidBossSpinner final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_RaidBossSpinner)

public:
    struct Payload {
        MetaRBFound roll;
        LiveEvent event;
        RaidBossDiscoveryLocation discoveryLocation = RaidBossDiscoveryLocation::arena;
        bool respin = false; ///< after a miss he is offered another try
    };
    using Answer = std::optional<MetaRBFound>; ///< the boss that he fights now; another than the roll's after another try
    static Task<Answer> Turn(MetaRBFound roll, LiveEvent event, RaidBossDiscoveryLocation where);

    enum class State : std::int32_t { Init = 0, Finding = 1, Discovered = 2, Escaped = 3 };
    State GetState() const { return state; }
    /// Ends the sound of turning. For the events of timelines.
    CALLABLE void StopSFX();

    // While it's turning, or before.
    Ref<UIElement> uiElementFind;
    Ref<UIElement> uiElementSearching;
    Ref<UITextBlock> uiTextBlockSearching;
    Ref<UIElement> uiElementNotFound;
    Ref<UITextBlock> uiTextBlockNotFound;
    Ref<UIElement> uiElementIncrease; ///< by how much the chance grows after a miss
    Ref<UITextBlock> uiTextBlockIncreasePrompt;
    Ref<UITextBlock> uiTextBlockIncreaseValue;
    Ref<UITextBlock> uiTextBlockVIPBonusPrompt;
    Ref<UITextBlock> uiTextBlockVIPBonusValue;
    Ref<UIElement> uiElementVIPBonusDisabled;

    // The wheel, and what lies on it.
    Ref<UITextBlock> uiTextBlockChanceValue;
    Ref<UIElement> uiElementSpinnerSpin;
    Ref<UIImage> uiImageSpinnerFG;
    Ref<UIImage> uiImageSpinnerFGVIP;
    Ref<UIImage> uiImageSpinnerFGIncrease;

    // The boss.
    Ref<UIImage> uiImageBoss;
    Ref<UITextBlock> uiTextBlockBossName;
    Ref<UITextBlock> uiTextBlockBossLevel;

    Ref<XUIButtonHelper> buttonActionLeft;
    Ref<class XUIPurchaseButton> buttonActionRight;
    Ref<UIElement> uiElementActionRightInfo;
    Ref<UITextBlock> uiTextBlockActionRightInfo;
    Ref<UIButton> buttonDialogBlocker; ///< all of the dialog
    Ref<TimelineController> timeline;  ///< has the ranges "Block", "Find" and "Discovered"

    float durationAutoFindTimer = 1; ///< seconds until it turns
    float durationSpinner = 4;       ///< for so many seconds, and as many times around

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowComplete() override;
    void OnPreHide() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override;

private:
    void ShowInit();
    Task<> TurnWheel();
    void Stop();
    void ShowDiscovered();
    Task<> ShowEscaped();
    void OfferRespin();
    Task<> Respin();
    /// As parts of the whole dialog lie under the finger.
    void OnTouch();
    void Close(bool isFighting);
    void ShowSearching(bool isSearching) const;
    void ShowButtons(const std::string& left, const std::string& right);
    void ShowInfo(const std::string& text) const;
    void ShowChance(float chance) const;
    float GetIncrease() const;

    State state = State::Init;
    TaskHandle running; ///< what moves
    TaskHandle asking;  ///< for another try
    XUIImageLoader imageLoaderPortrait;

    static inline Global<std::int32_t> globalInstanceCount; ///< how many players have seen since the start
};
