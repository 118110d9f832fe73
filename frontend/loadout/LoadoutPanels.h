// LoadoutPanels.h: small panels that show what the player takes along to a type of mission, and lead to where he changes it. Screens place
// them as they like, and fill them at each visit:
//
//     squad->Populate("rifle");
//     squadAndWeapon->Populate("rifle", "shotgun"); // Again whenever he looks at another mission.
//
// They never change a loadout, and show it as it was when they were filled. Their templates are in sample/templates/loadout/. Others of the
// kind: XUIPanelLoadout_Characters, XUIPanelLoadout_Perks, XUIPanelLoadout_Stats.
#pragma once

#include "missions/ArmoryRequest.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UITextBlock;
class XUIButtonHelper;
struct WeaponCardDefinition;

class XUIPanelLoadoutBase : public Widget
{
    REFLECTED_OBJECT(XUIPanelLoadoutBase)

public:
    // Those to which the panels lead. Each knows for which type of mission he has come.

    /// The first slot is for his own figure, the second for his partner. With -1 he chooses there.
    static void OpenSquad(const std::string& missionType, int slot);
    static void OpenPerks(const std::string& missionType, int slot);
    /// At the weapon that he has equipped of that type. The request may name the mission, or what is asked of the weapon.
    static void OpenArmoury(const std::string& missionType, const std::string& weaponType, ArmoryRequest request = {});

    const std::string& GetMissionType() const { return missionType; }

protected:
    std::string missionType;
};

/// A button for the player's figure, and one for his partner.
class XUIPanelLoadout_Squad : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(XUIPanelLoadout_Squad)

public:
    void Populate(std::string newMissionType) { missionType = std::move(newMissionType); }

    Ref<XUIButtonHelper> buttonPlayer;
    Ref<XUIButtonHelper> buttonPartner;

protected:
    void WhenBound() override;
};

/// And one for his weapon.
class XUIPanelLoadout_SquadAndWeapon final : public XUIPanelLoadout_Squad
{
    REFLECTED_OBJECT(XUIPanelLoadout_SquadAndWeapon)

public:
    void Populate(std::string newMissionType, std::string newWeaponType);

    /// Tells the armoury of the mission that he has chosen, or of what a match asks of the weapon. May be empty.
    TRANSIENT Callback<ArmoryRequest()> getDemands;

    Ref<XUIButtonHelper> buttonWeapon; ///< shows the type

protected:
    void WhenBound() override;

private:
    std::string weaponType;
};

/// The name of somebody in the squad. It stays as it was if there is nobody.
class LoadoutMemberPanel : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(LoadoutMemberPanel)

public:
    void Populate(std::string newMissionType);

    Ref<UITextBlock> uiTextBlockName;
    Ref<XUIButtonHelper> buttonChange;

protected:
    void WhenBound() override;
    virtual int GetSlot() const { return 0; }
};

class XUIPanelLoadout_Player final : public LoadoutMemberPanel
{
    REFLECTED_OBJECT(XUIPanelLoadout_Player)
};

class XUIPanelLoadout_Partner final : public LoadoutMemberPanel
{
    REFLECTED_OBJECT(XUIPanelLoadout_Partner)

protected:
    int GetSlot() const override { return 1; }
};

/// The player's weapon of a type: its name, its rarity, and how many wins and kills in a row it can count.
class XUIPanelLoadout_Weapon final : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(XUIPanelLoadout_Weapon)

public:
    void Populate(std::string newMissionType, std::string newWeaponType);

    Ref<UITextBlock> uiTextBlockName;
    Ref<UIBorder> uiBorderRarity;
    Ref<UITextBlock> uiTextBlockRarity;
    std::vector<Ref<XUIButtonHelper>> buttonStats; ///< two, side by side in a grid. Each explains itself
    Ref<XUIButtonHelper> buttonChange;

protected:
    void WhenBound() override;

private:
    /// Null for none.
    void ShowStats(const WeaponCardDefinition* weapon);

    std::string weaponType;
    std::array<std::string, 2> toolTips; ///< of these
};
