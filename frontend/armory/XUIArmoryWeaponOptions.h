// XUIArmoryWeaponOptions.h: what the player can do with the weapon in view: buy it, take it along, go on to his mission, dress it.
#pragma once

#include <array>

#include "frontend/armory/XUIArmoryPanel.h"

class UIBorder;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPurchaseButton;
struct MissionWeaponSpec;

class XUIArmoryWeaponOptions final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIArmoryWeaponOptions)

public:
    bool IsFor(const ArmoryView& view) const override { return view.IsWholeWeapon(); }
    void Fill(const ArmoryView& view) override;
    void DoUpdate() override;
    void WhenPaused(bool paused) override;

    Ref<UIBorder> uiBorderRarity;
    Ref<UITextBlock> uiTextBlockRarity;
    Ref<UIImage> uiImageTheme; ///< of the events in which a weapon for sale does more damage

    // For the player's mission it isn't good enough: upgrades would help, or wouldn't.
    Ref<UIElement> uiElementNeedsUpgrading;
    Ref<UIElement> uiElementWrongRegion;
    Ref<UITextBlock> uiTextBlockWrongRegionNumber;
    Ref<UITextBlock> uiTextBlockWrongRegionText;
    Ref<XUIButtonHelper> buttonSwapRegionWeapon; ///< leads to a weapon that would help, if there is one

    Ref<XUIButtonHelper> buttonEquip;
    Ref<UITextBlock> uiTextBlockPurchaseTag;
    std::vector<Ref<XUIPurchaseButton>> buttonPurchase; ///< for each of its prices

    Ref<UIElement> uiElementWeaponSkinMode; ///< these open the panels that lie over it
    Ref<XUIButtonHelper> buttonWeaponSkinMode;
    Ref<UITextBlock> uiTextBlockWeaponSkinModeTag;
    Ref<UIElement> uiElementWeaponDuplicateMode;
    Ref<XUIButtonHelper> buttonWeaponDuplicateMode;
    Ref<UITextBlock> uiTextBlockWeaponDuplicateModeTag;

protected:
    void WhenBound() override;

private:
    /// Whether the campaign's mission lets him use the weapon; any other does. Otherwise he is told why not.
    bool ShowDemand(const ArmoryView& view);
    void ShowWrongRegion(const MissionWeaponSpec& required, bool isOtherRegion);
    void ShowRarity(const WeaponCardDefinition& weapon) const;
    void ShowEquip(const ArmoryView& view, bool isGoodEnough);
    void ShowPrices(const WeaponCardDefinition& weapon);
    void HidePrices();
    /// He can't buy it alone: the first button leads to what brings it.
    void ShowWay(const char* text, Callback<void()> action);
    static Task<> SellPack(std::string id);
    /// False if it has no such price.
    bool ShowPrice(std::size_t index, const std::string& purchaseID);

    void OnClickSwapRegionWeapon();
    void OnClickEquip();
    void OnClickPurchase(std::size_t index);
    static Task<> Purchase(std::string weaponID, std::string itemID, std::string context);
    /// The screen may be left meanwhile. A lesson leads him on as after a mission.
    static Task<> ShowNewWeapon(std::string weaponID, bool isLesson);

    std::string betterWeapon;               ///< for his mission. Empty for none
    bool startsMission = false;             ///< the button for taking it along
    std::array<std::string, 2> purchaseIDs; ///< empty where nothing is for sale
    Callback<void()> way;                   ///< what the first button does in place of selling it, if that leads on
    std::string hint;                       ///< the key of what the first button says in place of selling it
    TaskHandle purchase;
};
