// MenuMode_CampaignMission.h: the missions of a strand up to its last one, with all that the player takes along. He leafs through them,
// mends what his weapon lacks, and begins one.
#pragma once

#include <optional>
#include <string>

#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/GlobalState.h"
#include "flow/menus/MenuMode.h"
#include "missions/data/BossStrandHelper.h"
#include "server/ServerTime.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class Component;
class EventArguments;
class MissionInstance;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelLoadout_Characters;
class XUIPanelLoadout_Perks;
class XUIPanelLoadout_SquadAndWeapon;
class XUIPanelLoadout_Stats;
class XUIPanelMissionLoadingScreen;
class XUIPanelMissionSelectMission;
class XUIPanelWeaponStat;

class UIElementCollection_CampaignMission final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_CampaignMission)

public:
    Ref<UIElement> uiElementMission; ///< all but the loading screen

    Ref<XUIPanelLoadout_Characters> loadoutCharactersUI;
    Ref<XUIPanelLoadout_Perks> loadoutPerksUI;
    Ref<XUIPanelLoadout_SquadAndWeapon> loadoutSquadAndWeaponUI;
    Ref<XUIPanelLoadout_Stats> loadoutStatsUI;

    Ref<UIElement> uiElementObjectiveStars; ///< once all are won, in place of the next one
    Ref<UIElement> uiElementBossProgress;
    Ref<UIImage> uiImageBoss;
    Ref<UIGrid> uiGridBossProgress; ///< a column for each mission but the last one
    Ref<UITextBlock> uiTextBlockBossProgress;
    Ref<UIElement> uiElementBossLocked;
    Ref<UIElement> uiElementBossUnlocked;
    Ref<SceneObject> prefabBossProgressBlank; ///< both have the ranges "Intro" and "Loop"
    Ref<SceneObject> prefabBossProgressFilled;

    Ref<UITextBlock> uiTextBlockMissionName;
    Ref<UITextBlock> uiTextBlockMissionInfo;
    Ref<XUIPanelMissionSelectMission> missionPanel;
    Ref<XUIButtonHelper> buttonMissionPrev;
    Ref<XUIButtonHelper> buttonMissionNext;
    Ref<UIElement> uiElementWeaponCriteria;
    std::vector<Ref<XUIPanelWeaponStat>> weaponCriteriaPanelList;
    Ref<UIElement> uiElementZoneCriteria; ///< the weapon isn't for this region, or he has none of its type
    Ref<UITextBlock> uiTextBlockZoneCriteria;
    Ref<XUIButtonHelper> buttonContinue;

    Ref<XUIPanelMissionLoadingScreen> loadingScreenUI;
};

/// In the screen's template.
class MenuMode_ElementCollection_CampaignMission final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_CampaignMission)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_CampaignMission elements;
};

/// It begins with the strand of the mission that is chosen (MissionSelection). As the map does, it loads what
/// MenuController::gamePlayGameSession plays.
class MenuMode_CampaignMission final : public MenuModeWith<UIElementCollection_CampaignMission>
{
public:
    enum class State { Missions, Loading };
    State GetState() const { return state; }

    /// For lessons. Both are null while a mission is loaded.
    UIElement* GetContinueButton() const;
    UIElement* GetWeaponButton() const;

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override;
    bool GetIsValidForPurchaseConsuming() const override { return state == State::Missions; }
    std::string_view GetTutorialState() const override { return state == State::Missions ? "missionSetup" : "missionLoading"; }

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    void ShowState(State value);
    void ShowMissions();
    /// The lesson chooses for him: he goes on to the mission, or to the weapon that he is to buy.
    Task<> SkipMissions();
    void StartLoading();
    Task<> Load();

    /// Finds the strand, and returns with which mission it begins.
    int FetchMissions();
    void GoToNeighbour(int direction);
    void FocusOnMission(int missionIndex);
    /// Null if its data are faulty, or there is none.
    std::shared_ptr<MissionInstance> MakeMission() const;
    void ShowBossProgress();
    void ShowSteps(int completed, int lastSeen);
    void ShowWeaponCriteria(const MissionInstance& mission);
    void OnWeaponEquipped(Component* source, EventArguments* arguments);

    void OnClickContinue();
    void OnClickWeaponCriteria(XUIPanelWeaponStat& row);
    Task<> Continue(std::shared_ptr<MissionInstance> mission);
    Task<> Improve(std::shared_ptr<MissionInstance> mission, WeaponStatID stat);
    Task<> Play(std::shared_ptr<MissionInstance> mission);

    State state = State::Missions;
    std::string strandID; ///< the set of its pin
    std::vector<CarouselItem> carouselItems;
    int selectedCarouselIndex = 0;
    XUIImageLoader imageLoaderBoss;
    std::optional<ServerTime> timeOfNextWeaponPartUpgrade; ///< then the weapon may be good enough
    TaskHandle start;                                      ///< he is on the way to a mission
    TaskHandle load;

    /// How many missions of a strand the player had won when he last looked at it.
    struct LastSeenBossData {
        std::string regionID, strandID;
        int completedMissions = 0;
    };
    static inline Global<LastSeenBossData> lastSeenBossData;
};
