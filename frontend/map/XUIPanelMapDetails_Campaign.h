// XUIPanelMapDetails_Campaign.h: the missions of a strand, one at a time, with a button that begins it.
#pragma once

#include <string>

#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "frontend/map/MapPanels.h"
#include "missions/data/BossStrandHelper.h"
#include "server/ServerTime.h"

class EventArguments;
class MissionInstance;
class UIElement;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelMissionSelectMission;
class XUIPanelWeaponCriteria;

class XUIPanelMapDetails_Campaign final : public XUIMapDetails
{
    REFLECTED_OBJECT(XUIPanelMapDetails_Campaign)

public:
    /// The player has touched the pin of that set.
    void OpenStrand(const std::string& setID);
    /// A region is shown: opens what he will want to play next, if anything. In a new region it's not what he played last.
    void OpenFirst(bool isNewRegion);
    /// He has chosen that mission of the strand, such as "mdeRifle:2", so it's the one that he finds here the next time.
    static void Remember(const std::string& setID, const BossStrandHelper::Strand& strand, const std::string& mission);

    /// What leads to that mission of the strand that is shown: the button that begins it, or the arrow to its side. Null if it's of another
    /// strand.
    UIElement* FindWayTo(std::string_view setID, std::string_view missionID) const;
    /// Null before any was shown.
    const CarouselItem* GetMission() const;

    Ref<UITextBlock> uiTextBlockMissionHeader;
    Ref<UITextBlock> uiTextBlockMissionName;
    Ref<UITextBlock> uiTextBlockMissionInfo;
    Ref<UITextBlock> uiTextBlockGrindMissionSpecies; ///< these two only of missions for cash
    Ref<UITextBlock> uiTextBlockGrindMissionWanted;
    Ref<XUIPanelMissionSelectMission> missionPanel;
    Ref<XUIButtonHelper> buttonMissionPrev;
    Ref<XUIButtonHelper> buttonMissionNext;
    Ref<UIElement> uiElementWeaponCriteria;
    Ref<UITextBlock> uiTextBlockWeaponCriteria;
    std::vector<Ref<XUIPanelWeaponCriteria>> weaponCriteriaPanelList;
    Ref<XUIButtonHelper> buttonContinue;
    Ref<XUIButtonHelper> buttonPrepare; ///< leads to the screen with all missions of the strand

    XUIButtonHelper* GetContinueButton() const override;
    void DoUpdate() override;
    void WhenDestroyed() override;

protected:
    void WhenBound() override;

private:
    /// With the mission that he played last, if it's one of them, or the next one that he can win.
    void ShowStrand(const std::string& setID, bool forceLastPlayable);
    void FocusOnMission(int missionIndex);
    void GoToNeighbour(int direction);
    /// Null if its data are faulty.
    std::shared_ptr<MissionInstance> MakeMission() const;
    void PopulateMissionDetails(const MissionInstance& mission);
    void PopulateMissionWeaponCriteria(const MissionInstance& mission);
    void OnWeaponEquipped(Component* source, EventArguments* arguments);
    void OnClickContinue();
    Task<> Continue(std::shared_ptr<MissionInstance> mission);

    std::string selectedBossStrand; ///< the set of its pin
    std::vector<CarouselItem> carouselItems;
    int selectedCarouselIndex = 0;
    std::optional<ServerTime> timeOfNextWeaponPartUpgrade; ///< then the weapon may be good enough
    TaskHandle start;

    static inline Global<std::string> lastAccessedStrand; ///< in which he played last. Empty if that was in another region
    static inline Global<std::string> lastPlayedMission;  ///< "mdeRifle:2"
    static inline Global<bool> followingGameFlow;         ///< that was the next one of its strand
};
