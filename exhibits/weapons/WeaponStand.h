// WeaponStand.h: shows the weapons that there are, as the player has them.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "world/weapons/models/UIWeaponLoader.h"

class UITextBlock;
class WeaponController;
class XUIPanelStatistic;

/// What there is to read of a weapon.
class WeaponPanel final : public Widget
{
    REFLECTED_OBJECT(WeaponPanel)

public:
    void Show(const std::string& weapon, const std::string& skin);

    Ref<UITextBlock> textBlockName;
    Ref<UITextBlock> textBlockType;
    Ref<UITextBlock> textBlockRegions;
    Ref<UITextBlock> textBlockSkin;
    std::vector<Ref<XUIPanelStatistic>> statistics; ///< one for each of partWeaponStatIDList
};

/// Turns one weapon or pair at a time. The arrow keys bring the next one, S another skin.
class WeaponStand final : public Component
{
    REFLECTED_OBJECT(WeaponStand)

public:
    float turnSpeed = 25;  ///< in degrees per second
    Ref<Transform> view;   ///< a camera, which goes where the weapon wants to be looked at from
    Ref<Transform> plinth; ///< grows with the weapon. Made for one that is looked at from a metre away
    Ref<WeaponPanel> panel;

    void EachFrame() override;
    void WhenDestroyed() override { loader.ReleaseWeaponBlocking(); }

    const std::string& GetWeapon() const { return weapon; }
    /// What it shows now, one or two.
    std::vector<WeaponController*> GetWeapons() const;

private:
    void ShowNext(int step);
    void OnLoaded(SceneObject* primary, SceneObject* secondary);
    void ShowSkin();

    TRANSIENT UIWeaponLoader loader;
    std::string weapon; ///< friendly ids. Empty before the player is there, and for no skin
    std::string skin;
    float untilNext = 0; ///< in seconds. Upgrades may end at any time.
};
