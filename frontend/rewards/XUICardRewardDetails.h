// XUICardRewardDetails.h: tells of a card that the player has just turned over what it is, and counts up how much he has of it.
#pragma once

#include "cards/CardProgress.h"
#include "frontend/rewards/CardItems.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class TimelineController;
class UIBorder;
class UIElement;
class UITextBlock;
class XUIBragButton;
class XUIPanelCardProgress;
class XUIPanelGearPerkStatSlider;
struct CardLook;

class XUICardRewardDetails final : public Widget
{
    REFLECTED_OBJECT(XUICardRewardDetails)

public:
    /// Nothing shows for cards that explain themselves, such as a subscription. With the key of a text, the player can tell his cartel of
    /// it.
    void Show(const CardItem& item, const std::string& bragText);
    void Hide();
    /// Also lets go of the pictures.
    void CleanUp();

    Ref<UITextBlock> uiTextBlockCardName;
    Ref<UITextBlock> uiTextBlockCardPrompt; ///< that it's new, or can be unlocked or upgraded
    Ref<UIBorder> uiBorderCardRarity;
    Ref<UIImage> uiImageCardImage;     ///< fills from the bottom as the card comes closer to its next rank,
    Ref<UIImage> uiImageCardImageDark; ///< before the same picture
    Ref<UIImage> uiImageCardImageWeapon;
    Ref<UITextBlock> uiTextBlockCardCount; ///< how much came
    Ref<XUIPanelCardProgress> levelProgressUI;
    Ref<UIElement> uiElementSimpleTotal; ///< of a commodity
    Ref<UIImage> uiImageSimpleTotal;
    Ref<UITextBlock> uiTextBlockSimpleTotal;
    Ref<UITextBlock> uiTextBlockCardText; ///< how many more it takes to unlock it
    Ref<UIElement> uiElementCardStats;
    Ref<XUIPanelGearPerkStatSlider> cardStatsUI;
    Ref<XUIBragButton> buttonBrag;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineCardNewOrUpgrade; ///< its range "Animation" plays for each card
    MARKED(SafeUIAttribute) Ref<SceneObject> goCardNewUpgradeFX;              ///< comes with a prompt
    // These rest in the middle of the picture, and follow the line to which it's filled; the effect only while that moves.
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCardImageProgressFX;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCardImageProgressIndicator;

    void EachFrame() override;
    void WhenDestroyed() override;

private:
    /// Of the amount of a commodity, or of the level of a card.
    struct Count {
        std::int64_t from = 0;
        std::int64_t to = 0;
        std::int64_t max = 0; ///< 0 for an amount
        CardProgress::State state = CardProgress::State::Locked;
        float time = 0; ///< seconds since it began
        std::optional<std::int64_t> shown = {};

        /// In seconds.
        float GetDuration() const { return std::min(5.f, 1 + static_cast<float>(to - from) * 0.01f); }
    };

    void ShowPicture(const CardLook& look);
    void ShowCommodity(const CardItem& item);
    void ShowProgress(const CardItem& item, const CardProgress& progress);
    void ShowPrompt(const CardItem& item, const CardLook& look) const;
    void ShowStats(const CardLook& look) const;
    void StartCount(const Count& newCount);
    void ShowCount(double value);
    /// From 0 to 1. A full picture has no line.
    void ShowFill(float ratio, bool isMoving) const;

    XUIImageLoader imageLoader;
    std::optional<Count> count; ///< while it moves
};
