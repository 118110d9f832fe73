// LeagueRows.h: the rows of the ladder of leagues.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIGrid;
class XUIButtonHelper;
struct LeagueItem;

/// A league, with what a month in it brings: a touch on the chest tells that.
class XUIPanelLeagueItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelLeagueItem)

public:
    /// Of the player's own it also shows how far he is with so many trophies.
    void Populate(const LeagueItem& leagueItem, bool isActiveLeague, std::int64_t trophies);

    Ref<XUIButtonHelper> buttonCrate;
    Ref<UIBorder> uiImageBackground;
    Ref<UIImage> uiImageLeagueIcon;
    Ref<UIImage> uiImageCrateIcon;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockTrophyRange;
    Ref<UIElement> uiGridGlow; ///< around the player's league
    Ref<UIBorder> uiBorderBGHighlight;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineGlow;
    Ref<UITextBlock> uiTextBlockNext;
    Ref<UIElement> uiElementProgress;
    Ref<UIGrid> uiGridProgress;                     ///< two columns: the filled part and the rest
    std::vector<Ref<UIElement>> uiColouredElements; ///< have one colour, which tells whether it's the player's
    std::int32_t inactiveMarginOffset = 24;         ///< by which the others are narrower on each side, in layout units

protected:
    void WhenBound() override;

private:
    void OnClickCrate();

    std::vector<std::string> rewards;
    RectOffset defaultMargin;
};

/// Tells who is in no league how to get into one.
class XUIPanelLeagueNotQualifiedItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelLeagueNotQualifiedItem)

public:
    void Populate() const;

    Ref<UITextBlock> uiTextBlockPrompt;
};

/// Those above it come down to here with each new month.
class XUIPanelLeagueResetItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelLeagueResetItem)

public:
    void Populate(std::int64_t trophyResetValue) const;

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UIElement> uiElementTrophyLayout;
    Ref<UITextBlock> uiTextBlockTrophies;
    Ref<XUIButtonHelper> buttonInfo;

protected:
    void WhenBound() override;

private:
    void OnClickInfo() const;
};
