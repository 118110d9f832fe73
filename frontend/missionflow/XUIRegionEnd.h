// XUIRegionEnd.h: the end of a region, once its last boss is beaten: what it was about in three pictures, its stars, and the rewards that
// they have brought.
#pragma once

#include "cards/StarBarManager.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIElement;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIMiniCard;

class XUIRegionEndPicture final : public Widget
{
    REFLECTED_OBJECT(XUIRegionEndPicture)

public:
    /// Paths of materials: a drawing that fills the frame, or a beaten boss before a wall.
    void ShowStory(const std::string& material, const std::string& text);
    void ShowBoss(const std::string& portrait, const std::string& text);
    void CleanUp();

    Ref<UIImage> uiImageStory;
    Ref<UIImage> uiImageBoss;
    Ref<UIElement> uiElementTick;
    Ref<UITextBlock> uiTextBlockStory;

protected:
    void WhenBound() override;

private:
    XUIImageLoader story;
    XUIImageLoader boss;
};

class XUIRegionEnd final : public Widget
{
    REFLECTED_OBJECT(XUIRegionEnd)

public:
    /// Regions that tell nothing end with their bosses.
    static bool HasStory(const std::string& region);

    void Populate(const std::string& region);
    /// Gives him the rewards that wait, and ends when he has seen them. Without a server they go on waiting.
    Task<> Collect();
    /// The same after each later mission there, which may have brought him another star.
    static Task<> CollectLater(std::string region);
    /// The same in all regions: the game may have ended before he had them.
    static Task<> CollectMissed();
    void CleanUp();

    Ref<UIImage> uiImageGround; ///< the region itself
    Ref<UITextBlock> uiTextBlockRegion;
    Ref<UITextBlock> uiTextBlockTitle;
    std::vector<Ref<XUIRegionEndPicture>> pictures;
    std::vector<Ref<UIImage>> uiImageStar; ///< from left to right. Regions may have fewer, or more
    Ref<UITextBlock> uiTextBlockStars;
    Ref<UIGrid> uiGridProgress;     ///< two columns: the stars that he has, and the rest
    Ref<UIElement> uiElementReward; ///< shows while one waits
    Ref<UIElement> uiElementRewardCards;
    Ref<XUIButtonHelper> buttonContinue;

protected:
    void WhenBound() override;

private:
    void ShowPictures(const std::string& region);
    void ShowStars(const std::string& region);
    void ShowReward();

    XUIImageLoader ground;
    StarBarManager::Rewards rewards;     ///< which wait. The last one is shown
    std::vector<Ref<XUIMiniCard>> cards; ///< there may be more than are used
};
