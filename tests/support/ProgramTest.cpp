#include "tests/support/ProgramTest.h"

#include "core/Core.h"
#include "core/MenuModes.h"
#include "engine/Json.h"
#include "engine/Scene.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/GameFlow.h"
#include "program/Managers.h"
#include "server/GlobalVersion.h"
#include "tuning/TweakLoader.h"

ProgramTest::ProgramTest()
{
    UseSample();
    // On a busy machine an answer takes long in the time of these frames.
    const std::filesystem::path tweak = serverFolder.path / "content/data" / GlobalVersion::TweakFileName();
    JsonValue settings = JsonValue::Parse(*Files::Read(tweak), tweak);
    (*settings.TryGet<JsonValue::Members>())["requestTimeout"] = 100;
    Files::Replace(tweak, settings.ToText());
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
    TweakLoader::patience = 100; // As above.
    if (!scene.empty())
        GameFlow::showInPlaceOfMenus = Bind([scene]() -> Task<> { co_await Scene::Load(scene, SceneLoadMode::Replace); });
    Scene::Load("Boot", SceneLoadMode::Replace);
}

bool ProgramTest::AwaitMenu()
{
    return AwaitThat([] { return *currentMenuMode == MenuModes::map; });
}

bool ProgramTest::AwaitQuestion()
{
    return AwaitThat([] { return MessageBox::GetTop() != nullptr; });
}
