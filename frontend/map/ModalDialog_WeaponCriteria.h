// ModalDialog_WeaponCriteria.h: tells the player where his weapon falls short of a mission, and what he can do about it.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelWeaponCriteria;
struct MissionWeaponSpec;

class ModalDialog_WeaponCriteria final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_WeaponCriteria)

public:
    /// What its two buttons offer. Where he can proceed, the weapon is only one that he shouldn't take.
    enum class Actions {
        Armory,
        Armory_Proceed,
        Equip_Proceed,
        Equip_Armory,
        Upgrade,
        Upgrade_Proceed,
        Unknown ///< nothing
    };
    struct Payload {
        std::string missionType;
        std::shared_ptr<const MissionWeaponSpec> recommendedStats = {};
        std::shared_ptr<const MissionWeaponSpec> requiredStats = {};
        std::string recWeaponID = {}; ///< the friendly id of what he would equip
        Actions actions = Actions::Unknown;
    };
    enum class Answer {
        None,
        ActionA, ///< the first of the two, such as "Equip"
        ActionB
    };
    static Task<Answer> Ask(Payload payload);

    Ref<UITextBlock> uiTextBlockPrompt;
    std::vector<Ref<XUIPanelWeaponCriteria>> weaponCriteriaPanelList;
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIButtonHelper> buttonPrimary;
    Ref<XUIButtonHelper> buttonSecondary;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = Answer::None;

    std::string_view GetTutorialState() const override { return "weaponCriteria"; }
    /// What it offers first, for lessons. Null until the dialog has come, as the button grows with it.
    UIElement* GetUpgradeButton() const;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void Close(Answer value);
};
