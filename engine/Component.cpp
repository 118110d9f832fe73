/*
 * Takes a component from Made through Created to Ended and tells it when it starts and stops
 * running. SetEnabled and End both lead to UpdateRunning, which acts just when the wanted state
 * differs from the current one.
 */
#include "engine/ComponentCalls.h"
#include "engine/Log.h"
#include "engine/World.h"

const std::string& Component::GetName() const
{
    return sceneObject ? sceneObject->GetName() : Object::GetName();
}

void Component::SetName(std::string newName)
{
    sceneObject->SetName(std::move(newName));
}

Transform& Component::GetTransform() const
{
    return sceneObject->GetTransform();
}

void Component::SetEnabled(bool enable)
{
    enabled = enable;
    UpdateRunning();
}

bool Component::IsActiveAndEnabled() const
{
    return enabled && sceneObject && sceneObject->IsActive();
}

void Component::StopRoutines()
{
    if (std::exchange(hasRoutines, false))
        World::GetTasks().StopAll(this);
}

TaskRunner* Component::PrepareRoutine()
{
    if (stage == Stage::Ended || !GetSceneObject().IsActive()) {
        const std::string_view problem = stage == Stage::Ended ? "once it is destroyed" : "while its object is inactive";
        Log::Error(fmt::format("{} of \"{}\" can't start a routine {}.", GetType().name, GetName(), problem));
        return nullptr;
    }
    hasRoutines = true;
    sceneObject->hasRoutines = true;
    return &World::GetTasks();
}

void Component::Create()
{
    // If first calls aren't allowed now, the stage stays Made and a later Create can still
    // succeed.
    if (stage != Stage::Made || !ComponentCalls::MayMakeFirst())
        return;
    stage = Stage::Created;
    ComponentCalls::MakeFirst(ComponentCall::Created, &Component::WhenCreated, *this);
}

void Component::End()
{
    StopRoutines();
    // Being Ended makes UpdateRunning switch the component off, so WhenDisabled comes before
    // WhenDestroyed. One that was never created gets neither, and a second End stops here.
    if (std::exchange(stage, Stage::Ended) != Stage::Created)
        return;
    UpdateRunning();
    ComponentCalls::Make(ComponentCall::Destroyed, &Component::WhenDestroyed, *this);
}

void Component::UpdateRunning()
{
    const bool shouldRun = stage == Stage::Created && IsActiveAndEnabled();
    // Only starting can be held back; stopping always goes through.
    if (shouldRun == running || (shouldRun && !ComponentCalls::MayMakeFirst()))
        return;
    // Set before the calls, so that a WhenEnabled that disables its own component gets its
    // WhenDisabled.
    running = shouldRun;
    if (running) {
        ComponentCalls::Join(*this);
        ComponentCalls::MakeFirst(ComponentCall::Enabled, &Component::WhenEnabled, *this);
    } else {
        ComponentCalls::Leave(*this);
        ComponentCalls::Make(ComponentCall::Disabled, &Component::WhenDisabled, *this);
    }
}

#include "engine/Component.described.h"
