// ControlLayoutManager.h: where the controls of the HUD are, for players with either hand in front.
#pragma once

#include <array>
#include <optional>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"

class HUD_ZoomSliderUI;
class UIElement;
class XUIInGameControl;

/// Layouts of the player's own are switched off for now, so that the usual one always holds. There are three for each size of the screen,
/// and those that he has stored are kept.
class ControlLayoutManager final : public MonoSingletonAuto<ControlLayoutManager>, public IGameFlow
{
    REFLECTED_OBJECT(ControlLayoutManager)

public:
    struct LayoutItem {
        float x = 0; ///< from where it usually is, in layout units
        float y = 0;
        float alpha = 1;
        float scale = 1;

        bool operator==(const LayoutItem&) const = default;
    };
    /// A new one has the player's settings, and no items.
    struct LayoutGroup {
        LayoutGroup();

        bool flipControls;
        bool flipZoomControl;
        int controlSpacing;
        Map<std::string, LayoutItem> layouts; ///< by XUIInGameControl::layoutID
    };

    static inline Global<bool> canCustomiseControls = false;
    static bool GetCanCustomiseControls() { return canCustomiseControls; }
    /// Whether one of the player's own holds.
    static bool GetIsEnabled() { return GetActiveGroup() >= 0; }
    /// From 0 to 2, or -1 if none of them holds.
    static int GetActiveGroup();
    /// What he exchanges holds again as it did when that one was stored, as its places count from there.
    void SetActiveGroup(int index);
    /// The last one that held in this run, or else the first.
    void Enable() { SetActiveGroup(lastGroupIndex); }
    /// From now on none of the stored ones is his default.
    void Disable();

    /// In place of his default one, if he has one.
    void UpdateLayout(const LayoutGroup& newLayoutGroup);
    /// Null if there is none that can be read. The index is from 0 to 2.
    const LayoutGroup* GetLayoutGroup(int index) const { return layoutGroups[index] ? &*layoutGroups[index] : nullptr; }
    void RestoreLayouts();
    /// Restores the layouts if the screen has another size now.
    void ValidateStoredLayouts();

    /// What the first control of that id moves, or null.
    static UIElement* GetControlUI(std::span<XUIInGameControl* const> controls, std::string_view layoutID);

    /// The parts of the HUD. Any may be null.
    struct HUDParts {
        HUD_ZoomSliderUI* zoomSlider = nullptr;
        UIElement* fireRegion = nullptr;
        UIElement* reloadRegion = nullptr;
        UIElement* thermal = nullptr;
        UIElement* buffs = nullptr;
        UIElement* pause = nullptr;
        UIElement* arenaRanking = nullptr;
        UIElement* powerUps = nullptr;
        std::array<UIElement*, 3> powerUpButtons = {};
    };
    /// Places them by the player's settings.
    static void PerformLayout(const HUDParts& parts);
    /// Places those of the controls that have the ids "FIRE", "RELOAD", "THERMAL" and "POWERUP1" to "POWERUP3", too.
    static void PerformLayout(HUDParts parts, std::span<XUIInGameControl* const> controls);

    void OnCreate() override { RestoreLayouts(); }
    Task<> OnProfileReady(int bootCount) override;

private:
    void StoreDefault(int index);

    int defaultGroupIndex = -1;
    int lastGroupIndex = 0;
    std::array<std::optional<LayoutGroup>, 3> layoutGroups;
    int lastReadScreenWidth = -1;
    int lastReadScreenHeight = -1;
};
