// MenuMode_MugShot_LineUp.h: the bosses of a region side by side. One is presented before he is first fought, and crossed out once he is
// beaten, when the next one steps forward. After the last one the region has come to its end, if it tells one.
#pragma once

#include <memory>
#include <vector>

#include "flow/menus/MenuMode.h"

class MissionInstance;
class MugShotUI;
class UIGrid;
class XUIRegionEnd;

class UIElementCollection_MugShot_LineUp final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_MugShot_LineUp)

public:
    Ref<UIElement> uiElementCarousel; ///< moves sideways
    Ref<UIGrid> uiGridScrollBar;
    Ref<SceneObject> prefabMugShot;
    Ref<XUIRegionEnd> regionEnd; ///< in the place of them all
};

/// In the screen's template.
class MenuMode_ElementCollection_MugShot_LineUp final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_MugShot_LineUp)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_MugShot_LineUp elements;
};

class MenuMode_MugShot_LineUp final : public MenuModeWith<UIElementCollection_MugShot_LineUp>
{
public:
    enum class StoryType { Intro = 0, Win = 1 };

    /// The request with which the player comes.
    struct Story {
        std::shared_ptr<MissionInstance> mission; ///< in which he fights the boss, or has just beaten him
        StoryType type = StoryType::Intro;
    };

    void Awake() override;
    void Begin(int prevMode) override;
    void End(int nextMode) override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    void Populate();
    /// All others are hidden.
    void Present(std::size_t index);
    void ShowAll(bool show);
    Task<> PlayIntro();
    Task<> PlayWin();
    /// From one place to another. The panel with an index stands in the middle at the place after it.
    Task<> Scroll(float from, float to);
    void FocusOnPanel(float place);
    void OnClickContinue();
    Task<> CollectAndGoOn();
    void GoOn() const;

    Story story;
    std::vector<Ref<MugShotUI>> mugShotUIs; ///< there may be more than are used
    std::size_t count = 0;                  ///< of the bosses
    std::size_t focus = 0;                  ///< the one of whom the story tells
    bool isRegionEnd = false;
    TaskHandle animation;
    TaskHandle collecting; ///< what the region's stars have brought
};
