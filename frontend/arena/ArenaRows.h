// ArenaRows.h: lines that tell what the arena brings.
#pragma once

#include "missions/play/arena/ArenaPayout.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

/// The icon of a commodity, with so many of it beside it.
void ShowArenaReward(UIImage& icon, UITextBlock& amount, std::string_view commodity, std::int64_t count);

/// A place with its cash and points.
class XUIArenaPayoutRow final : public Widget
{
    REFLECTED_OBJECT(XUIArenaPayoutRow)

public:
    /// The name is a text or its key. Cash also shows if it's none.
    void Populate(const std::string& name, const ArenaPayout::Sum& sum);

    Ref<UITextBlock> uiTextBlockName;
    Ref<UIImage> uiImageCash;
    Ref<UITextBlock> uiTextBlockCash;
    Ref<UIImage> uiImageHeroPoints;
    Ref<UITextBlock> uiTextBlockHeroPoints;
    Ref<UIImage> uiImageClanPoints;
    Ref<UITextBlock> uiTextBlockClanPoints;
};

/// "1st" and "1st place" by the place, from 0 to 3. Empty for all others.
std::string GetArenaRankText(int rank);
std::string GetArenaPlaceText(int rank);

/// One reward of a list.
class XUIPanelArenaRewardsEntryItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelArenaRewardsEntryItem)

public:
    /// It has a look for a left column, and one for a right one.
    static XUIPanelArenaRewardsEntryItem& Create(bool useLeft, Transform& parent);

    // Labels are keys of texts.

    void PopulatePoints(const std::string& labelMsg, std::int64_t amount);
    void PopulateReward(const std::string& labelMsg, std::string_view commodityType, std::int64_t commodityValue);
    void PopulateReward(const std::string& labelMsg, std::string_view commodityType, const std::string& commodityValueStr);
    /// It keeps its place.
    void PopulateEmpty();

    Ref<UITextBlock> uiTextBlockLabel;
    Ref<UIImage> uiImageIcon;
    Ref<UITextBlock> uiTextBlockAmount;
};

/// One result, with up to two commodities.
class XUIPanelArenaResultsEntryItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelArenaResultsEntryItem)

public:
    void PopulatePoints(const std::string& labelMsg, std::int64_t amount);
    void PopulateReward(const std::string& labelMsg, std::string_view commodityType, std::int64_t commodityValue);
    void PopulateReward2(const std::string& labelMsg, std::string_view commodity1Type, std::int64_t commodity1Value,
                         std::string_view commodity2Type, std::int64_t commodity2Value);

    Ref<UITextBlock> uiTextBlockLabel;
    Ref<UIImage> uiImageIcon1;
    Ref<UITextBlock> uiTextBlockAmount1;
    Ref<UITextBlock> uiTextBlockPlus;
    Ref<UIImage> uiImageIcon2;
    Ref<UITextBlock> uiTextBlockAmount2;

private:
    void ShowSecond(bool isShown);
};
