#include "engine/ComponentCalls.h"
#include "engine/SceneObject.h"

const std::string& Component::GetName() const
{
    return sceneObject->GetName();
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

void Component::Create()
{
    if (stage != Stage::Made)
        return;
    stage = Stage::Created;
    ComponentCalls::Make(ComponentCall::Created, &Component::WhenCreated, *this);
}

bool Component::End()
{
    const bool wasCreated = std::exchange(stage, Stage::Ended) == Stage::Created;
    if (wasCreated) {
        UpdateRunning();
        ComponentCalls::Make(ComponentCall::Destroyed, &Component::WhenDestroyed, *this);
    }
    return wasCreated;
}

void Component::UpdateRunning()
{
    const bool shouldRun = stage == Stage::Created && IsActiveAndEnabled();
    if (shouldRun == running)
        return;
    running = shouldRun;
    if (running) {
        ComponentCalls::Join(*this);
        ComponentCalls::Make(ComponentCall::Enabled, &Component::WhenEnabled, *this);
    } else {
        ComponentCalls::Leave(*this);
        ComponentCalls::Make(ComponentCall::Disabled, &Component::WhenDisabled, *this);
    }
}

#include "engine/Component.described.h"
