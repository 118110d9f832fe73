// MenuMode_Map.h: the map of a region. On it the player chooses a mission, and reads about it while it's loaded.
#pragma once

#include <optional>

#include "engine/Tween.h"
#include "flow/menus/MenuMode.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/MapPanels.h"
#include "missions/data/BossStrandHelper.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class Camera;
class LoadedModel;
class UIBorder;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIDownloadButton;
class XUIMapPin;
class XUIPanelMapDetails_Campaign;
class XUIPanelMissionLoadingScreen;
class XUIPanelMissionSelectRegionLocked;
class XUITouchController;
enum class LeaderboardEventType : std::int32_t;

class UIElementCollection_Map final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Map)

public:
    Ref<UIElement> uiElementMission; ///< all but the loading screen

    Ref<Camera> mapCamera;
    Ref<XUITouchController> touchController; ///< the region's model stands below it
    Ref<SceneObject> pinCanvas;
    Ref<SceneObject> prefabMapPin; ///< of bosses
    Ref<SceneObject> prefabMapPinCash;
    Ref<SceneObject> prefabMapPinMissions;
    Ref<SceneObject> prefabMapPinHQ;
    Ref<UIElement> uiElementBackground; ///< while there is no model
    Ref<UIBorder> uiBorderMissionFullScreenFader;

    Ref<XUIButtonHelper> buttonGround; ///< the map itself
    Ref<UIElement> uiElementRegionBar;
    Ref<UITextBlock> uiTextBlockMissionRegionName;
    Ref<UITextBlock> uiTextBlockMissionRegionShortName;
    Ref<XUIButtonHelper> buttonMissionRegionPrev;
    Ref<XUIButtonHelper> buttonMissionRegionNext;
    Ref<UIElement> uiElementDownloadRegionData;
    Ref<XUIDownloadButton> buttonDownloadRegionData;
    Ref<UIImage> uiImageRegionAway;
    Ref<UIImage> uiImageRegionComing; ///< over the other one, as far as the download is
    Ref<XUIPanelMissionSelectRegionLocked> regionLockedUI;

    Ref<UIElement> uiElementNews;         ///< at the top, beside the details
    Ref<XUIButtonHelper> buttonCustomise; ///< leads to what he takes along
    Ref<XUIMapColumn> mapColumn;
    Ref<UIElement> uiElementMissionFoldout; ///< all details are in it
    Ref<XUIPanelMapDetails_Campaign> campaignDetails;

    Ref<XUIPanelMissionLoadingScreen> loadingScreenUI;
};

/// In the screen's template.
class MenuMode_ElementCollection_Map final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Map)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Map elements;
};

/// Who sends the player here may name an event: he is led on to it as soon as he sees the map.
struct MapRequest {
    std::optional<LeaderboardEventType> startEvent;
};

/// In the state Loading it shows the mission that MenuController::gamePlayGameSession plays, until the player begins it. A visit begins
/// like that if there is such a session.
class MenuMode_Map final : public MenuModeWith<UIElementCollection_Map>
{
public:
    enum class State { Missions, Loading };

    /// Null if it isn't loaded.
    static MenuMode_Map* GetInstance();
    State GetState() const { return state; }

    // ---- Details, which slide in from the right in the place of others. A touch beside them closes them.

    /// Who has opened them is marked. Those of a pin that is about to appear come with it.
    struct Opener {
        std::string pin = {}; ///< its set
        const XUIMapMiniPanel* miniPanel = nullptr;
        std::string name = {}; ///< for analytics, if it's no pin
    };
    void ShowDetails(XUIMapDetails& details, const Opener& opener);
    void HideDetails(bool immediate = false);
    /// Null if none are.
    XUIMapDetails* GetShownDetails() const { return shownDetails; }

    // ---- Missions

    /// What he takes along to the campaign.
    void OpenLoadout();
    void ShowCustomiseButton();
    /// From Missions to Loading.
    void StartLoading();
    /// Ends with the visit, at the latest. So whatever waits on the map belongs here, not into StartCoroutine.
    TaskHandle DuringVisit(Task<> task);

    // ---- For lessons: what the player touches next to play a mission, which is a pin, an arrow, or the button that begins it. Null if
    // there is nothing.

    UIElement* FindWayTo(std::string_view setID, std::string_view missionID) const;
    /// To the next one of that type, such as "rifle".
    UIElement* FindWayToType(std::string_view missionType) const;
    /// Only the button, of whatever details are shown. Null while none are.
    UIElement* GetContinueButton() const;
    /// If it's a pin's that isn't well in view, the camera goes there, once a visit.
    void LookAtOnce(const UIElement& target);
    /// A panel at the left edge, or its tile. Null while it isn't there.
    template<class Panel>
    UIElement* FindMiniPanelElement() const
    {
        for (XUIMapMiniPanel* panel : elements.mapColumn->GetPanels())
            if (CastTo<Panel>(panel))
                return elements.mapColumn->FindElement(*panel);
        return nullptr;
    }

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool IsChangeAllowed(MenuModes nextMode) override;
    bool GetIsValidForPurchaseConsuming() const override { return state == State::Missions; }
    Task<bool> TryCancelDownload() override;
    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    void ShowState(State value);
    void ShowMissions();
    Task<> Load();
    void SlideDetails(float part);
    /// The player sees a region, and nothing is about to come in between.
    bool IsSettled() const;
    /// What has waited for that.
    void DoWhatIsDue();
    /// Some lessons lead him on without his seeing the map. Whether one has.
    bool SkipForLesson() const;

    // ---- Regions

    /// Also lists the regions.
    std::string GetStartRegion();
    void SelectRegion(const std::string& region);
    Task<> ShowRegion(std::string region);
    Task<> FillRegion(std::string region, bool isNew);
    /// False if the player has been told why there is nothing to see.
    Task<bool> LoadRegion(std::string region);
    /// Until it's there.
    Task<> DownloadRegion(std::string region);
    void ShowRegionInfo(const std::string& region);
    void HideRegion();
    void EnableArrows(bool enable);
    void GoToNeighbour(int direction);
    Task<> ChangeRegion(std::string region);
    /// The one that MissionManager notes. The player may be here already when the server opens it.
    Task<> AnnounceNewRegion();
    std::ptrdiff_t GetIndex(std::string_view region) const;

    /// The cover of the map, while it changes.
    TaskHandle Fade(float alpha);
    void SetFader(float alpha);

    // ---- Pins

    struct StrandPin {
        std::optional<CampaignPinType> type; ///< of a strand. Nothing for the headquarters
        std::string setID;
        Ref<XUIMapPin> pin;
        std::vector<CarouselItem> missions;
    };
    void SetupPins();
    void SetupHeadquarters();
    void PlacePins();
    void RevealPins() const;
    /// Within the map.
    void LookAt(Vector3 place);
    bool IsInView(Vector3 place) const;
    /// Of the pin with that set, if there is one.
    void RememberPlace(std::string_view setID) const;
    /// What a lesson names, or else what he has seen last or will want to play next.
    void OpenFirstDetails(bool isNewRegion);
    /// Those of the mini panel with that pin name. False if there are none.
    bool OpenPanel(std::string_view name) const;

    /// Of the pin that the player has chosen last. There the camera looks when he comes back, if it wouldn't be well in view otherwise.
    struct ChosenPlace {
        std::string region = {};
        Vector3 place = {};
    };
    static inline Global<ChosenPlace> lastPlace;
    static inline Global<std::string> lastPanel; ///< the pin name of the mini panel whose details he saw last. Empty for a pin's

    State state = State::Missions;
    std::vector<TaskHandle> visitTasks;
    Ref<XUIMapDetails> shownDetails;
    Ref<XUIMapPin> awaitedPin; ///< with which they slide in, as it has yet to appear. Null for most
    float detailsPart = 0;     ///< how far they are in the picture, from 0 to 1
    Tween detailsSlide;

    std::vector<std::string> regionIDs; ///< that the map shows
    TaskHandle regionChange;
    TaskHandle announcement;
    XUIImageLoader regionPicture; ///< while there is something to download
    std::string regionDownloaded; ///< until the player looks at its first details
    float faderAlpha = 1;
    Tween fade;
    std::vector<StrandPin> strandPins;
    std::optional<Size> pinsPlacedFor;  ///< the size of their canvas. Nothing if they are new, or the camera has moved
    std::shared_ptr<LoadedModel> model; ///< of the region. Null if it has none
    Vector3 lookAt;                     ///< where the camera looks
    Tween cameraWay;
    bool hasLookedForLesson = false;
    bool hasSettled = false; ///< in this visit
    bool isBackFromArmory = false;
};
