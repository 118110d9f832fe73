// MenuMode_CutsceneNewRegion.h: a film that shows the way to the player's newest region on a map, and tells what awaits him there.
#pragma once

#include "flow/menus/MenuMode.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class MapCameraAnimator;
class Renderer;
class Material;
class UIImage;
class UITextBlock;
class XUIButtonHelper;

class UIElementCollection_CutsceneNewRegion final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_CutsceneNewRegion)

public:
    Ref<XUIButtonHelper> buttonBackground; ///< the whole screen
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonContinue;
    /// What comes first, if there is anything: a view from far above. At its event "Event:EndSat" the main one begins.
    MARKED(SafeUIAttribute) std::vector<Ref<TimelineController>> SatCutSceneControllers;
    Ref<TimelineController> Controller_1; ///< the main one, up to "Event:End"
    Ref<TimelineController> Controller_2; ///< closes the film, up to "Event:CutsceneEnd"

    // For films that fly from a map of the world to closer ones. Each is 1024 × 512 units large, with its middle at 0.
    MARKED(SafeUIAttribute) Ref<Renderer> Quad_Zoom_1;
    MARKED(SafeUIAttribute) Ref<Renderer> Quad_Zoom_2;
    MARKED(SafeUIAttribute) Ref<MapCameraAnimator> Camera_World;
    MARKED(SafeUIAttribute) Ref<MapCameraAnimator> Camera_Zoom_1;
    MARKED(SafeUIAttribute) Ref<MapCameraAnimator> Camera_Zoom_2;

    Ref<UIImage> Image_Logo;
    Ref<UITextBlock> TextBlock_TaskName;
    Ref<UITextBlock> TextBlock_Name;
    Ref<UITextBlock> TextBlock_Line1;
    Ref<UITextBlock> TextBlock_Line2;
    Ref<UITextBlock> TextBlock_Line3;
};

/// In the screen's template.
class MenuMode_ElementCollection_CutsceneNewRegion final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_CutsceneNewRegion)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_CutsceneNewRegion elements;
};

/// Then comes the mission of a lesson with the key "skipIntro", or else the one that waits for the player, or else the map.
class MenuMode_CutsceneNewRegion final : public MenuModeWith<UIElementCollection_CutsceneNewRegion>
{
public:
    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override { return !(zoom1.GetIsLoading() || zoom2.GetIsLoading() || logo.GetIsLoading()); }

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    using EventAnswer = TimelineEventCallbackData::ReturnType;

    void SetupCutscene();
    void PlayCutscene();
    EventAnswer OnEvent(const TimelineEventCallbackData& event);
    void OnSkip() const;
    static void OnFinish();

    /// A map of the region in place of the scene's own.
    class MapView
    {
    public:
        /// Nothing without a quad.
        void Show(Renderer* quad, const std::string& path);
        void CleanUp();
        bool GetIsLoading() const { return loader.GetIsLoading(); }

    private:
        XUIObjectLoader loader;
        Ref<Renderer> shownOn;
        Ref<Material> original;
    };
    MapView zoom1;
    MapView zoom2;
    XUIImageLoader logo;
};
