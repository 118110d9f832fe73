#include "tests/support/MissionTest.h"

#include "engine/SceneObject.h"
#include "engine/platform/MessageBox.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "program/menus/MissionList.h"
#include "program/range/Marksman.h"
#include "program/range/PopUpTarget.h"

namespace
{

bool IsInMenu()
{
    return MenuController::ValidInstance(false) && MenuController::GetMode() == MenuModes::map &&
           !MenuController::GenericTransitionActive();
}

} // namespace

bool MissionTest::Play(const std::string& set, const std::string& mission, const std::string& region)
{
    if (*currentMenuMode == MenuModes::undefined)
        Start();
    return AwaitThat(&IsInMenu) && PlayMission(region, set, mission) && AwaitThat([] {
               return MenuController::GetMode() == MenuModes::inGame && !MenuController::GenericTransitionActive() &&
                      MissionManager::Current() && MissionManager::Current()->missionStarted;
           });
}

MissionInstance& MissionTest::GetMission()
{
    return *MissionManager::Current();
}

void MissionTest::ShootTargets(int count)
{
    auto* marksman = World::FindObject<Marksman>();
    const Vector3 eye = marksman->GetTransform().GetPosition();
    const int before = GetMission().numKills;
    AwaitThat([&] {
        for (PopUpTarget* target : World::FindAllLoaded<PopUpTarget>()) {
            if (GetMission().numKills >= before + count)
                return true;
            const Vector3 middle = target->GetTransform().GetPosition() + Vector3{0, 1.7f, 0};
            marksman->Shoot({eye, Normalize(middle - eye)});
        }
        return GetMission().numKills >= before + count;
    });
}

std::string MissionTest::Answer(int button)
{
    if (!AwaitQuestion())
        return {};
    std::string text = MessageBox::GetTop()->text;
    MessageBox::Answer(button);
    return text;
}
