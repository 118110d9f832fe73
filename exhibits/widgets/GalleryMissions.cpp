/*
 * Runs a turning globe with region markers and a page that steps through missions and weapons. The
 * globe pairs boxes, markers and region IDs once at the start, then moves the markers every frame.
 * The page loads the first campaign region if needed, and its buttons raise counters that
 * ShowMission and ShowWeapon wrap to the available entries. Gaining focus builds the content from
 * these counters and losing it tears the content down, so the user's place is kept.
 */
#include "exhibits/widgets/GalleryMissions.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "frontend/map/GlobeRegionMarker.h"
#include "frontend/map/XUIPanelMissionGlobeMission.h"
#include "frontend/map/XUIPanelNewWeaponRequired.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "server/RequestHandle.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/widgets/XUIButtonHelper.h"

// ---- The globe

void GalleryGlobe::WhenStarted()
{
    constexpr std::array colours{Color{1, 0.7f, 0, 1}, Color{0.35f, 0.75f, 0.87f, 1}};

    Camera* interfaceCamera = GetSceneObject().RequireComponent<UIElement>().GetRoot()->GetCameraUI();
    const std::vector<std::string> ids = MissionManager::Instance()->RegionIDs();
    // Stops at the shortest of the three lists, so surplus boxes or markers are left alone.
    for (std::size_t i = 0; i < boxes.size() && i < markers.size() && i < ids.size(); ++i) {
        const Transform& box = boxes[i]->GetTransform();
        // The index links the region to its marker: EachFrame uses it to look up the marker.
        MapVolume& region = regions.emplace_back(int(i), Bounds{box.GetLocalPosition(), box.GetLocalScale() / 2});
        region.SetDebugColor(colours.at(i % colours.size()));
        boxes[i]->RequireComponent<MeshRenderer>().GetOwnMaterial()->SetColor("_Color", region.dbgColor);
        markers[i]->Populate(ids[i], region.index);
        markers[i]->SetGameCamera(globeCamera);
        markers[i]->SetUICamera(interfaceCamera);
    }
}

void GalleryGlobe::EachFrame()
{
    constexpr float speed = 20; ///< degrees a second

    // Scaled by the frame time, so a full turn takes 18 seconds at any frame rate.
    angle += speed * Time::delta;
    Transform& turned = land->GetTransform();
    // The land turns before the markers are placed, so that TransformPoint below already uses this
    // frame's rotation.
    turned.SetLocalRotation(Quaternion::Euler(0, angle, 0));
    // Unit vector from the centre of the globe to the camera. Its dot product with a marker's
    // direction is the cosine of the angle between them.
    const Vector3 view = Normalize(globeCamera->GetTransform().GetPosition() - turned.GetPosition());
    for (const MapVolume& region : regions) {
        GlobeRegionMarker& marker = *markers[std::size_t(region.index)];
        const Vector3 place = turned.TransformPoint(region.vCentreBase);
        const float facing = Dot(Normalize(place - turned.GetPosition()), view); // 1 in the middle of the globe, 0 at its edge.
        marker.SetWorldPosition(place);
        // A cosine of 0.4 is about 66 degrees, so markers vanish before they reach the edge.
        marker.SetVisibility(facing > 0.4f);
        marker.SetAlpha(std::clamp(facing * 4, 0.f, 1.f));
    }
}

// ---- The page

void GalleryPageMissions::WhenBound()
{
    buttonNext->WhenClicked(Bind(this, [](GalleryPageMissions& self) {
        ++self.mission;
        self.ShowMission();
    }));
    buttonEnlarge->WhenClicked(Bind(this, [](GalleryPageMissions& self) { self.card->ScaleToFill(false, {}); }));
    card->uiButtonBlocker->onReleaseEvent.Add(Bind(this, [](GalleryPageMissions& self, UIControl&) { self.card->RestoreUIToDefault(); }));
}

Task<> GalleryPageMissions::PopulateAsync()
{
    MissionManager& missions = *MissionManager::Instance();
    const std::string& region = missions.GetCampaignData().front()->regionID;
    // Missions that are already loaded are not requested again; otherwise the coroutine waits for
    // the reply, and ShowMission shows nothing until the data is there.
    if (!missions.GetRegionMissions(region)) {
        co_await Replied(missions.LoadRegionData(region));
    }
}

void GalleryPageMissions::OnGainFocus()
{
    ShowMission();
    for (std::size_t i = 0; i < weapons.size(); ++i)
        ShowWeapon(i);
}

// Panel 0 goes through weapons that are not premium, any other panel through premium ones, and
// hidden weapons are left out. The checked counters allow for two panels.
void GalleryPageMissions::ShowWeapon(std::size_t panel)
{
    std::vector<std::string> ids;
    for (const WeaponCardDefinition& weapon : CardDefinitionManager::CardDefinitions<WeaponCardDefinition>())
        if (!weapon.hideInMenu && weapon.GetIsPremiumWeapon() == (panel > 0))
            ids.push_back(weapon.friendlyID);
    if (!ids.empty())
        weapons[panel]->Populate(ids[shownWeapons.at(panel) % ids.size()], {}, Bind(this, [panel](GalleryPageMissions& self) {
                                     ++self.shownWeapons.at(panel);
                                     // Populating again also hands over a fresh callback, which
                                     // keeps the button going from weapon to weapon.
                                     self.ShowWeapon(panel);
                                 }));
}

void GalleryPageMissions::OnLoseFocus()
{
    card->Shutdown();
    for (XUIPanelNewWeaponRequired* weapon : weapons)
        weapon->CleanUp();
}

void GalleryPageMissions::ShowMission()
{
    const std::string& region = MissionManager::Instance()->GetCampaignData().front()->regionID;
    const RegionMissions* loaded = MissionManager::Instance()->GetRegionMissions(region);
    if (!loaded || loaded->missions.empty())
        return;
    const MetaMissionData& data = *loaded->missions[mission % loaded->missions.size()];
    const MissionInstance shown(region, data.UID, data.missionID);
    // The flag follows the raw counter, not the wrapped index. With 5 missions, the first one gets
    // true at count 0 and false at count 5.
    card->Populate(shown, mission % 2 == 0);
    card->SpawnCharacters(shown);
}

#include "exhibits/widgets/GalleryMissions.described.h"
