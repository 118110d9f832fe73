#include "tests/support/ProgramTest.h"

#include "core/Core.h"
#include "engine/Scene.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/GameFlow.h"
#include "flow/menus/MenuController.h"
#include "frontend/tutorial/TutorialManager.h"
#include "program/Managers.h"
#include "ui/framework/root/UIRoot.h"

ProgramTest::ProgramTest()
{
    if (Window::IsOpen()) // Of an earlier test: these play thousands of frames, which needn't be drawn.
        Window::Close();
    UseSample();
    Files::packageFolder = "sample";
    TutorialManager::enableTutorial = false;
    Core::createManagers = Bind(&CreateManagers);
}

void ProgramTest::BeginAnew()
{
    const bool hasLessons = TutorialManager::enableTutorial;
    World::Reset();
    TutorialManager::enableTutorial = hasLessons;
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

bool ProgramTest::AwaitMode(MenuModes mode, std::source_location caller)
{
    return AwaitThat([=] { return MenuController::GetMode() == mode && !MenuController::GenericTransitionActive(); }, 0.01f, caller);
}

void ProgramTest::Touch(const SceneObject& object)
{
    const UIElement& element = object.RequireComponent<UIElement>();
    const Vector3 point = element.GetRoot()->GetActiveCamera()->WorldToScreen(object.GetTransform().GetPosition());
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
        World::Frame(0.01f);
    }
}

void ProgramTest::Press(KeyCode key)
{
    for (const bool isDown : {true, false}) {
        Input::Send(KeyChange{key, isDown});
        World::Frame(0.01f);
    }
}

void ProgramTest::Run(float seconds)
{
    for (float time = 0; time < seconds; time += 0.02f)
        World::Frame(0.02f);
}
