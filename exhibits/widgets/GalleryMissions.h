// GalleryMissions.h: the page of the gallery with what a globe could show of missions, and with weapons that the player could get.
#pragma once

#include "frontend/map/MapVolume.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"

class Camera;
class GlobeRegionMarker;
class XUIButtonHelper;
class XUIPanelMissionGlobeMission;
class XUIPanelNewWeaponRequired;

/// A globe that turns, with a marker over each region.
class GalleryGlobe final : public Widget
{
    REFLECTED_OBJECT(GalleryGlobe)

public:
    Ref<Camera> globeCamera;
    Ref<SceneObject> land; ///< turns with the next ones
    std::vector<Ref<SceneObject>> boxes;
    std::vector<Ref<GlobeRegionMarker>> markers; ///< one for each box

    void WhenStarted() override;
    void EachFrame() override;

private:
    std::vector<MapVolume> regions; ///< in the space of the land
    float angle = 0;                ///< in degrees
};

class GalleryPageMissions final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageMissions)

public:
    Task<> PopulateAsync() override;
    void OnGainFocus() override;
    void OnLoseFocus() override;

    Ref<XUIPanelMissionGlobeMission> card;
    Ref<GalleryGlobe> globe;
    Ref<XUIButtonHelper> buttonNext;
    Ref<XUIButtonHelper> buttonEnlarge;
    std::vector<Ref<XUIPanelNewWeaponRequired>> weapons;

protected:
    void WhenBound() override;

private:
    void ShowMission();
    /// Its button leads to the next one of the same kind.
    void ShowWeapon(std::size_t panel);

    std::size_t mission = 0; ///< of the first region
    std::array<std::size_t, 2> shownWeapons{};
};
