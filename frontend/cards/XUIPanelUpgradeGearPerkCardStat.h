// XUIPanelUpgradeGearPerkCardStat.h: a row that tells one thing that a card gives, and what the next rank would add.
#pragma once

#include "frontend/cards/UpgradeStats.h"
#include "pvp/taunts/PVPTauntDefinition.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIControl;
class XUIButtonHelper;
class XUITauntIcon;

/// Hidden until something is shown.
class XUIPanelUpgradeGearPerkCardStat final : public Widget
{
    REFLECTED_OBJECT(XUIPanelUpgradeGearPerkCardStat)

public:
    enum class ToolTipLayout { left = 0, right = 1 }; ///< on which side of the button it opens

    struct Look {
        Color textColour = UIPalette::cW;
        bool deltaVisible = false;        ///< with what the next rank adds, if that is anything
        std::string toolTipOverride = {}; ///< in place of the item's
    };
    void Show(const UpgradeStatItem& item, const Look& look);
    /// What the next rank adds alone.
    void ShowOnlyDelta(const UpgradeStatItem& item);
    /// Whether a piece of gear is armoured.
    void Show(bool isArmoured);
    /// Something that the player can say in matches once he has the card. Touched, it shows for two seconds how that looks there.
    void ShowTaunt(const PVPTauntDefinition& newTaunt);
    /// It takes no space.
    void Hide() const;
    /// Gives back what it has loaded.
    void CleanUp() { iconLoader.CleanUp(); }

    /// In place of the value.
    void ShowValue(const std::string& value) const { SafeUI::SetText(uiTextBlockValue, value); }
    /// With what the next rank adds, or without it again. Nothing changes if that is nothing.
    void Toggle() const;
    void ShowBackground(bool show) const;
    void SetGridPosition(int row, int column) const;
    /// Empty for none.
    void SetInfoText(const std::string& text);
    void SetToolTipLayout(ToolTipLayout layout) { toolTipLayout = layout; }

    Ref<UIBorder> uiBorderBackground; ///< for every other row
    Ref<UIImage> uiImageIcon;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockName;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockAltValue;   ///< with what the next rank adds
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementExtraHighlight; ///< shows with it
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo;

    void EachFrame() override;
    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    void ShowIcon(const std::string& spriteName, Color colour);
    void ShowTexts(const std::string& name, const std::string& value, const std::string& altValue, bool showAltValue);
    void OnClickInfo(UIControl& control);
    void ShowTauntIcon();
    void ReleaseTauntIcon();

    std::string toolTip;
    ToolTipLayout toolTipLayout = ToolTipLayout::left;
    XUIImageLoader iconLoader;
    std::optional<PVPTauntDefinition> taunt; ///< if the row is about one
    Ref<XUITauntIcon> tauntIcon;             ///< while it shows
    float tauntDisplayTime = 0;              ///< in seconds, for which it still does
};
