/*
 * Plays a film in up to three stages, each started by an event of the one before, and then leaves
 * for a mission or the map. Begin fills the scene with the region's cameras, pictures and texts
 * before it starts the first timeline, and OnEvent passes the film on from there. The last event,
 * a skip and the time limit in Update all end in OnFinish, which acts only once for each
 * departure.
 */
#include "frontend/missionflow/MenuMode_CutsceneNewRegion.h"

#include "analytics/AnalyticsDataManager.h"
#include "content/AssetRef.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/map/MapCameraAnimator.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

const MenuModeRegistration<MenuMode_CutsceneNewRegion> registration(MenuModes::cutsceneNewRegion);

constexpr const char* music = "Music/CS/Satellite";

/// The places where the three cameras arrive, from pixels of the map's picture.
std::array<Vector3, 3> GetEnds(const MetaCampaignData* region)
{
    // Unless there are exactly nine numbers, three for each camera, all ends stay at 0, the middle
    // of the map.
    std::array<Vector3, 3> ends{};
    if (!region || region->cutsceneMapCoordinates.empty()) {
        Log::Warning("cutsceneMapCoordinates cannot be found in Campagin Data");
        return ends;
    }
    const std::vector<float>& pixels = region->cutsceneMapCoordinates;
    if (pixels.size() != 9) {
        Log::Warning("cutsceneMapCoordinates does not contain the correct amount of elements");
        return ends;
    }
    // Pixels count from the upper left corner of the picture, while the scene has its middle at 0
    // and y pointing up. Pixel (600, 100) with a third value of 3 becomes (88, 156, 3).
    for (std::size_t i = 0; i < ends.size(); ++i)
        ends[i] = {pixels[3 * i] - 512, 256 - pixels[3 * i + 1], pixels[3 * i + 2]};
    return ends;
}

/// The newest that the player may enter. Null if the campaign has none of that number.
std::shared_ptr<const MetaCampaignData> FindRegion()
{
    MissionManager& missions = *MissionManager::Instance();
    for (const std::string& region : missions.RegionIDs())
        if (missions.RegionIDToNum(region) == ProfileManager::Instance()->MaxUnlockedRegion())
            return missions.GetCampaign(region);
    return nullptr;
}

} // namespace

// ---- A closer map

void MenuMode_CutsceneNewRegion::MapView::Show(Renderer* quad, const std::string& path)
{
    if (!quad)
        return;
    // The old material is noted before loading starts, since CleanUp puts it back. A second Show
    // needs a CleanUp before it, or the loaded material could be taken for the original.
    shownOn = quad;
    original = quad->GetMaterial();
    // The quad may be gone when the material arrives, so the callback checks its Ref. If no
    // material comes, the old one stays in place.
    loader.LoadFromPath(XUIImageLoader::AddEnding(path), Bind([view = Ref(quad)](AssetRef& asset) {
                            if (auto* material = asset.GetAsset<Material>(); material && view)
                                view->SetMaterial(material);
                        }));
}

void MenuMode_CutsceneNewRegion::MapView::CleanUp()
{
    if (shownOn)
        shownOn->SetMaterial(original);
    shownOn = nullptr;
    loader.CleanUp();
}

// ---- The screen

std::vector<std::string> MenuMode_CutsceneNewRegion::DoEnumerateAssets() const
{
    return {"MenuScene_CutsceneNewRegion"};
}

void MenuMode_CutsceneNewRegion::Awake()
{
    MenuMode::Awake();
    for (XUIButtonHelper* button : {elements.buttonBackground.Get(), elements.buttonContinue.Get()})
        if (button)
            button->WhenClicked(Bind<&MenuMode_CutsceneNewRegion::OnSkip>(this));
    logo.Bind(elements.Image_Logo, false);
    const auto onEvent = Bind<&MenuMode_CutsceneNewRegion::OnEvent>(this);
    for (TimelineController* satellite : elements.SatCutSceneControllers)
        satellite->eventCallback.Add(onEvent);
    elements.Controller_1->eventCallback.Add(onEvent);
    elements.Controller_2->eventCallback.Add(onEvent);
}

void MenuMode_CutsceneNewRegion::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_CutsceneNewRegion::OnSkip>(this));
    SetupCutscene();
    PlayCutscene();
}

/// A long frame may leap over an event of the film, which then stands still.
void MenuMode_CutsceneNewRegion::Update()
{
    constexpr const char* range = "Play";
    // The sum takes the timelines as if they played one after another, with 5 seconds to spare: 10
    // seconds of satellite, then 6 and 4, give a limit of 25. Later frames may call OnFinish
    // again, which returns at once while the screen is being left.
    float longest = 5 + elements.Controller_1->RangeLength(range) + elements.Controller_2->RangeLength(range); // In seconds.
    for (TimelineController* satellite : elements.SatCutSceneControllers)
        longest += satellite->RangeLength(range);
    if (ModeTimeElapsed() > longest)
        OnFinish();
}

void MenuMode_CutsceneNewRegion::End(int nextMode)
{
    Sound::Stop(music);
    zoom1.CleanUp();
    zoom2.CleanUp();
    logo.CleanUp();
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_CutsceneNewRegion::OnSkip>(this));
    MenuMode::End(nextMode);
}

void MenuMode_CutsceneNewRegion::SetupCutscene()
{
    const auto region = FindRegion();
    if (elements.Camera_World) {
        const auto ends = GetEnds(region.get());
        elements.Camera_World->SetEndPos(ends[0]);
        elements.Camera_Zoom_1->SetEndPos(ends[1]);
        elements.Camera_Zoom_2->SetEndPos(ends[2]);
    }

    // Only the rest of the ID goes into the paths and text keys. "Region2" gives "2", which leads
    // to the material "Map_2_Zoom1_mat" and the text "TX_CUTSCENE_Region2_Name".
    std::string name = region ? region->regionID : "";
    ReplaceAll(name, "Region", "");
    const auto getPath = [&](std::string_view material) {
        return fmt::format("Assets/Content/Common/Region{}/Interface/Intro/Materials/{}_mat", name, material);
    };
    zoom1.Show(elements.Quad_Zoom_1, getPath(fmt::format("Map_{}_Zoom1", name)));
    zoom2.Show(elements.Quad_Zoom_2, getPath(fmt::format("Map_{}_Zoom2", name)));
    logo.LoadFromPath(getPath("Logo_" + name));
    for (const auto& [text, part] : {std::pair(elements.TextBlock_TaskName, "TaskName"), std::pair(elements.TextBlock_Name, "Name"),
                                     std::pair(elements.TextBlock_Line1, "Line1"), std::pair(elements.TextBlock_Line2, "Line2"),
                                     std::pair(elements.TextBlock_Line3, "Line3")})
        text->SetText(TextManager::Msg(fmt::format("TX_CUTSCENE_Region{}_{}", name, part)));
}

void MenuMode_CutsceneNewRegion::PlayCutscene()
{
    MenuController::Instance()->PlayMainUIAudio(false);
    Sound::Play(music);
    // With a satellite view, the first one starts the film and Controller_1 waits in "Default"
    // until "Event:EndSat". Without one, that event would never come, so Controller_1 has to play
    // at once.
    const bool hasSatellite = !elements.SatCutSceneControllers.empty();
    if (hasSatellite)
        elements.SatCutSceneControllers.front()->PlayRange("Play");
    elements.Controller_1->PlayRange(hasSatellite ? "Default" : "Play");
    elements.Controller_2->PlayRange("Default");
}

MenuMode_CutsceneNewRegion::EventAnswer MenuMode_CutsceneNewRegion::OnEvent(const TimelineEventCallbackData& event)
{
    const std::string& name = event.GetTimelineEvent()->GetName();
    // Only the moment when an event is switched on counts, so that one event doesn't start a range
    // twice.
    if (event.eventType != TimelineEvent::EventTypes::OnEnable)
        return EventAnswer::Continue;
    if (name == "Event:EndSat") {
        // The timeline that sent the event plays its own ending while the main one already begins.
        event.timeline.PlayRange("End");
        elements.Controller_1->PlayRange("Play");
    } else if (name == "Event:End") {
        elements.Controller_1->PlayRange("End");
        elements.Controller_2->PlayRange("Play");
    } else if (name == "Event:CutsceneEnd") {
        OnFinish();
    }
    return EventAnswer::Continue;
}

void MenuMode_CutsceneNewRegion::OnSkip() const
{
    constexpr float soonest = 1; // After so many seconds.
    if (ModeTimeElapsed() > soonest)
        OnFinish();
}

void MenuMode_CutsceneNewRegion::OnFinish()
{
    // A skip can fall together with the last event or the time limit. The second call must not
    // start another transition or look for a session that the first has already taken.
    if (MenuController::IsLeavingScreen())
        return;
    // The mark is emptied even if no region is found. If it was empty before, the film ends
    // without an entry in analytics and without a change to the profile.
    if (const auto region = FindRegion(); std::exchange(MissionManager::Instance()->newRegion, {}) && region) { // It's told.
        AnalyticsDataManager::Instance()->LogShowNewRegionUnlocked(region->regionID);
        MissionManager::WriteProfileMission("rifle", region->regionID); // The map opens there.
    }
    // The session is taken out of the controller whatever comes next. If a lesson brings its own
    // mission, the waiting session isn't set as the next one, but the way still leads into the
    // game.
    const std::shared_ptr<GameSession> waiting = std::exchange(MenuController::Instance()->gamePlayGameSession, nullptr);
    const bool hasLessonMission = TutorialManager::Instance()->CheckTransitionToMission("skipIntro");
    if (waiting && !hasLessonMission)
        GameSessionController::SetNextSession(waiting);
    MenuController::TransitionToMode(waiting || hasLessonMission ? MenuModes::inGame : MenuModes::map, {});
}

#include "frontend/missionflow/MenuMode_CutsceneNewRegion.described.h"
