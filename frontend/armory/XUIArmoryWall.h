// XUIArmoryWall.h: the row with all weapons of the type in view, from which the player chooses another one.
#pragma once

#include "engine/Tween.h"
#include "frontend/armory/XUIArmoryPanel.h"
#include "ui/widgets/panels/ListedRows.h"

class UIElement;
class UIGrid;
class UIScrollViewer;
class UIStackPanel;
class XUIPanelArmory;

class XUIArmoryWall final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIArmoryWall)

public:
    bool IsFor(const ArmoryView& view) const override { return view.IsWholeWeapon(); }
    /// It slides from where it is.
    void Show(bool show) override;
    void Fill(const ArmoryView& view) override;
    void DoUpdate() override;
    void WhenLoaded(WeaponInstance& weapon) override;
    void CleanUp() override;

    /// Chooses that weapon. Null if it isn't there. It may be brought into view.
    UIElement* FindButton(std::string_view weapon, bool scrollsThere);

    Ref<UIGrid> uiGridPanels; ///< all of it
    Ref<UIScrollViewer> uiScrollViewerPanels;
    Ref<UIStackPanel> uiStackPanel;
    Ref<SceneObject> prefabPanel;

protected:
    void WhenBound() override;

private:
    void SlideTo(float offset, Callback<void()> done);
    void MoveTo(float offset) const;
    void Hide() const;
    void OnClick(XUIPanelArmory& panel);
    void ScrollTo(std::size_t row);

    ListedRows rows;
    std::string weaponType;   ///< that it shows. Empty before it was filled
    bool isScrollDue = false; ///< the weapon in view comes to the middle, unless the wall begins or ends there
    std::string chosenWeapon; ///< whose model isn't there yet
    Tween slide;
};
