// ModalDialog_LoadoutStatsOverlay.h: the sum of what the player takes along to a type of mission: what his squad and his perks give, and
// what his weapon can count.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelGearPerkStatSlider;
class XUISalesInfoStat;

class ModalDialog_LoadoutStatsOverlay final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_LoadoutStatsOverlay)

public:
    struct Payload {
        std::string missionType;
        std::string weaponType;
    };
    struct Answer {
    };
    static constexpr bool isSingle = true;
    /// Ends when the player has closed it.
    static Task<> Present(Payload payload);

    Ref<XUIPanelGearPerkStatSlider> squadBuffsPlayer;
    Ref<XUIPanelGearPerkStatSlider> squadBuffsPartner;
    Ref<UIElement> uiElementPerks;                              ///< stands above the next ones, if there are any
    std::vector<Ref<XUIPanelGearPerkStatSlider>> perkSlotBuffs; ///< in the order of the slots
    std::vector<Ref<XUISalesInfoStat>> weaponStatInfo;          ///< lines for which there is no room are left out
    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowSquad() const;
    void ShowPerks() const;
    void ShowWeapon() const;
};
