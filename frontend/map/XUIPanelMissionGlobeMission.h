// XUIPanelMissionGlobeMission.h: a mission as a card: its picture, what there is to do, and who leads the enemies. It can grow until it
// fills the screen.
//
//     card->Populate(mission, true);
//     card->SpawnCharacters(mission);
//     card->ScaleToFill(false, Bind<&GlobeScreen::Begin>(this));
//     ...
//     card->Shutdown();
#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/framework/motion/XUIAlphaState.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class CardMotionSway;
class MissionInstance;
class SpawnViewer;
class TimelineController;
class UIButton;
class UIImage;
class UITextBlock;
class UIViewport3D;
class XUIPanelMissionObjective;
struct MissionEvent;

class XUIPanelMissionGlobeMission final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionGlobeMission)

public:
    /// One that can't be played yet has a pale picture. Its title may come letter by letter. The text of that key stands for the
    /// mission's own info, if there is one.
    void Populate(const MissionInstance& mission, bool isPlayable, bool useTeleTyper = false, const std::string& infoText = {});
    /// Shows who leads the mission's enemies, always in the same pose, as soon as he is loaded. If all places for figures are taken, or he
    /// can't be loaded, the card goes on without him.
    void SpawnCharacters(const MissionInstance& mission);
    /// Also while he loads.
    void ReleaseSpawnViewers();

    /// Grows over all that is beside it, and takes every touch there from then on.
    void ScaleToFill(bool immediate, Callback<void()> onComplete);
    bool IsScaledToFill() const;
    void RestoreUIToDefault();

    void ShowObjectives(bool show) const;
    void SetAlpha(float value) { alphaState.SetAlpha(value); }
    /// As it was before it was filled, but for its texts.
    void Shutdown();

    UIElement& GetUI() const;
    const std::string& GetRegionID() const { return regionID; }
    const std::string& GetSetID() const { return setID; }
    const std::string& GetMissionID() const { return missionID; }

    Ref<UIElement> uiElementPanel; ///< all but the picture. Its margin goes while the card grows
    Ref<UIImage> uiImageBackground;
    Ref<UIViewport3D> uiParallaxViewport; ///< with the figure
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UIElement> uiElementObjectives; ///< with the next three
    Ref<UITextBlock> uiTextBlockObjectiveTitle;
    Ref<UITextBlock> uiTextBlockObjectiveInfo;
    std::vector<Ref<XUIPanelMissionObjective>> missionObjectiveUIs; ///< on a light ground
    Ref<UIElement> uiElementEventInfo;                              ///< with the next three, in the place of title, stars and objectives
    Ref<UITextBlock> uiTextBlockEventTitle;
    Ref<UITextBlock> uiTextBlockEventInfoPrompt;
    Ref<UITextBlock> uiTextBlockEventInfo;
    Ref<TimelineController> starsTimelineV2; ///< with the range "Stars_2_2" for two stars
    Ref<CardMotionSway> starMotionSway;
    Ref<UIButton> uiButtonBlocker; ///< over all of it while it fills the screen

    void WhenDestroyed() override;

protected:
    void WhenBound() override;

private:
    void ShowEvent(const MissionEvent& missionEvent);
    /// Who it is, and how he stands there: "guard|weaponRifle|enemy_ui_viewer_boss|0,0,0", of which the last part may be missing.
    struct Figure {
        explicit Figure(std::string_view description);

        std::string enemyID;
        std::string weaponID;
        std::string behaviour; ///< a preset of brains
        Vector3 offset;        ///< in metres
    };

    Task<> LoadFigure(Figure figure, std::uint64_t seed);
    void PlaceFigure(const Figure& figure, SpawnViewer& viewer, std::uint64_t seed);
    static std::int32_t GetPoseAnimVar(const Figure& figure, const SpawnViewer& viewer, std::uint64_t seed);
    std::string GetFigureID() const;
    void Grow(float part);
    void EndGrowth();

    /// Before it grows, in layout units.
    struct Place {
        float width = 0;
        float height = 0;
        Vector2 offset;
        int zIndex = 0;
        RectOffset margin; ///< of uiElementPanel
    };

    std::string regionID;
    std::string setID;
    std::string missionID;
    XUIImageLoader imageLoader;
    XUIAlphaState alphaState;
    Place defaults;
    Rect from; ///< from where it grows, on the screen, in layout units
    Tween growth;
    std::vector<Callback<void()>> whenFilled; ///< called once it fills the screen, unless it's restored before

    TaskHandle figureLoad;
    int spawnViewerCollection = -1; ///< the place that it was lent for the figure; -1 for none
};
