// XUIPanelArmory.h: a weapon on a wall of them, or on its own: whose it is, whether it's taken along and good enough, and until when its
// parts are upgraded.
//
//     panel->SetEventHandler(Bind<&Wall::OnClick>(this));
//     panel->Populate({.weapon = &weapon, .requiredStats = mission->MinimumWeaponSpec()});
#pragma once

#include <memory>
#include <optional>

#include "engine/Callback.h"
#include "server/ServerTime.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIBorder;
class UIControl;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUICountdown;
enum class CardRarity : std::int32_t;
struct MissionWeaponSpec;
struct WeaponCardDefinition;

class XUIPanelArmory final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelArmory)

public:
    struct Setup {
        const WeaponCardDefinition* weapon = nullptr;
        std::string missionType = {}; ///< for which he takes weapons along. Empty if it doesn't matter
        std::shared_ptr<const MissionWeaponSpec> requiredStats = {};
        std::shared_ptr<const MissionWeaponSpec> recommendedStats = {}; ///< counts only beside the required ones
        bool forceAsLocked = false;
        bool isSelected = false;
        bool showEquippedState = false;
    };
    /// Of the player's cards as they are now: whoever shows it does so again when they have changed. Nothing happens without a weapon.
    void Populate(const Setup& newSetup);
    void SetSelected(bool selected);
    bool GetIsSelected() const { return setup.isSelected; }
    /// Null before it was filled. Valid until the boot after the next.
    const WeaponCardDefinition* GetWeaponDefinition() const { return setup.weapon; }
    /// Whether a warning shows that the weapon isn't good enough.
    bool RequirementShowing() const;
    /// Whether it would look different now for other reasons than its parts.
    bool UINeedsUpdate() const;

    /// Is told of clicks.
    void SetEventHandler(Callback<void(XUIPanelArmory& panel)> onClick) { onClickPanel = std::move(onClick); }
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;
    /// Gives back its picture.
    void CleanUp();

    /// For its label. Mythical weapons have none.
    static CardRarity GetRarity(const WeaponCardDefinition& weapon);
    /// When the last upgrade is delivered that is under way. Those of its thermal part don't count.
    static std::optional<ServerTime> MaximumWeaponStatUpgradeTime(const WeaponCardDefinition& weapon);

    Ref<XUIButtonHelper> button;
    Ref<UIElement> baseElement;
    Ref<UIElement> uiElementBackground;
    Ref<UIElement> uiElementBackgroundSelected;
    Ref<UIElement> uiElementPanelSelectedStrip;
    Ref<UIBorder> uiBorderRarity;
    Ref<UIImage> uiImageWeapon;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockZone;
    Ref<XUICountdown> countdownUpgrade;
    Ref<UIImage> uiImageAlert;
    Ref<UIImage> uiImageLocked;
    Ref<UIImage> uiImageEquipped;
    Ref<UIElement> uiElementOwned;

protected:
    void WhenBound() override;

private:
    enum class Alert { None, Recommended, Required };

    void LetGo() override;
    void Refresh() { Populate(Setup(setup)); }
    void ShowState();
    void ShowDelivery();
    Alert FindAlert() const;
    void OnClick(UIControl& control);

    Setup setup;
    bool isOwned = false;
    XUIImageLoader weaponImageLoader;
    Callback<void(XUIPanelArmory& panel)> onClickPanel;
};
