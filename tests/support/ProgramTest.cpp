#include "tests/support/ProgramTest.h"

#include "core/Core.h"
#include "core/MenuModes.h"
#include "engine/Scene.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/GameFlow.h"
#include "program/Managers.h"

ProgramTest::ProgramTest()
{
    UseSample();
    Files::packageFolder = "sample";
    Core::createManagers = Bind(&CreateManagers);
}

void ProgramTest::BeginAnew()
{
    World::Reset();
    UseServer();
    Core::createManagers = Bind(&CreateManagers);
}

ProgramTest::~ProgramTest()
{
    Files::packageFolder.clear();
}

void ProgramTest::Start(const std::string& scene)
{
    if (!scene.empty())
        GameFlow::showInPlaceOfMenus = Bind([scene]() -> Task<> { co_await Scene::Load(scene, SceneLoadMode::Replace); });
    Scene::Load("Boot", SceneLoadMode::Replace);
}

bool ProgramTest::AwaitMenu(std::source_location caller)
{
    return AwaitThat([] { return *currentMenuMode == MenuModes::map; }, 0.01f, caller);
}

bool ProgramTest::AwaitQuestion(std::source_location caller)
{
    return AwaitThat([] { return MessageBox::GetTop() != nullptr; }, 0.01f, caller);
}
