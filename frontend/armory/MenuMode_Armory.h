// MenuMode_Armory.h: the armoury. The player looks at his weapons and those that he could have, buys, equips, upgrades and dresses them.
//
// What it shows is an ArmoryView. Whoever changes that, or anything else that a panel shows, marks the screen, which then fills its panels
// once in that frame. So nobody calls a panel to fill it.
//
//     MenuMode_Armory& screen = GetScreen(); // In a panel.
//     screen.ShowPart("barrel");
#pragma once

#include "flow/menus/MenuMode.h"
#include "frontend/armory/XUIArmoryPanel.h"
#include "missions/play/WeaponCriteria.h"

class ArmoryRoom;
class Camera;
class WeaponInstance;
struct MissionWeaponSpec;

class UIElementCollection_Armory final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Armory)

public:
    Ref<ArmoryRoom> room;
    Ref<UIElement> uiElementRotateRegion; ///< where a finger turns the weapon
};

/// In the screen's template.
class MenuMode_ElementCollection_Armory final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Armory)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Armory elements;
};

class MenuMode_Armory final : public MenuModeWith<UIElementCollection_Armory>
{
public:
    /// Null if the player isn't there.
    static MenuMode_Armory* GetInstance();

    // ---- What is shown. Each of these marks the screen

    const ArmoryView& GetView() const { return view; }
    /// All of it, without a panel over it. Its model is loaded if it's another one. Nothing happens if there is no such weapon.
    void ShowWeapon(const std::string& friendlyID);
    /// The camera goes to it. Empty for the whole weapon. Nothing happens if the weapon in view has no such part, or isn't his.
    void ShowPart(const std::string& partType);
    /// None for the weapon. Nothing happens if it isn't for the weapon in view. The back button leads back, too.
    void ShowPanel(ArmoryPanel panel);
    /// Asks him where to go after the mission, with the weapon that he has equipped. The back button leads there, too, while he hasn't
    /// left.
    void ShowAfterMission();
    /// Something else has changed that panels show. For cards and VIP it isn't needed.
    void MarkChanged() { isChanged = true; }

    // ---- The mission for which the player has come

    /// With all that whoever led him here wants.
    const ArmoryRequest& GetRequest() const { return request; }
    /// For which he equips weapons here.
    const std::string& GetMissionType() const { return missionType; }
    /// Only there must a weapon be good enough to be equipped.
    bool IsCampaign() const;
    /// What it asks of the weapon in view. Null for nothing, and if the mission is for weapons of another type.
    std::shared_ptr<const MissionWeaponSpec> GetRequiredStats() const;
    std::shared_ptr<const MissionWeaponSpec> GetRecommendedStats() const;
    /// Required, Suggested or Met: the only answer to whether the part of the weapon in view is good enough.
    CriteriaPanelData::State GetDemand(std::string_view partType) const;
    /// The next part after that one, round and round, which isn't good enough and can be upgraded. Empty for none; an empty type begins
    /// with the first.
    std::string FindLackingPart(std::string_view after = {}) const;
    /// The player's, for this type of mission and the type of weapon in view. Empty if he has none.
    std::string GetEquippedWeapon() const;
    /// The weapon in view, which is his.
    void Equip();
    /// Whether he is on the way to a mission for which the weapon in view, which is his, is good enough.
    bool CanStartMission() const;
    /// Equips the weapon in view and goes there. Nothing happens if he can't.
    void StartMission();

    /// Every template has one of each class.
    template<class Panel>
    Panel& GetPanel() const
    {
        return static_cast<Panel&>(FindPanel(*reflect::TypeOf<Panel>()));
    }

    // ---- The room

    /// Null while its model isn't there. The second is the other one of a pair.
    WeaponInstance* GetLoadedWeapon(int index = 0) const;
    Camera& GetRoomCamera() const;
    /// Whether the finger that was just lifted has turned the weapon: then it was no click, even on a marker.
    bool WasDragged() const;

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    Task<> ProcessExit_Async() override;
    bool CanBeginTransitionIn() override;
    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    XUIArmoryPanel& FindPanel(const reflect::Type& type) const;
    void ShowFirstView();
    /// Null only if there is none at all.
    const WeaponCardDefinition* FindFirstWeapon() const;
    void ChangeView(ArmoryView next);
    void OnLoaded(WeaponInstance* weapon);
    void FillIfChanged();
    void UpdateTouch();
    /// False if the mission is for weapons of another type than the one in view.
    bool IsWeaponAskedFor() const;
    Task<> GoToMission();
    void ShowBackButton();
    void GoBack();
    Task<> Leave();

    ArmoryRequest request;
    std::string missionType;
    ArmoryView view; ///< without a weapon while the player isn't there
    std::vector<Ref<XUIArmoryPanel>> panels;
    std::vector<bool> shownPanels; ///< in the same order. Empty until they are first shown in a visit
    bool isViewNew = false;        ///< panels and lessons don't know it yet
    bool isChanged = false;
    std::int32_t cardsVersion = -1; ///< these two: of what the panels show
    std::int64_t vipVersion = -1;
    bool beganOnControl = false; ///< the last finger
    TaskHandle leaving;
};
