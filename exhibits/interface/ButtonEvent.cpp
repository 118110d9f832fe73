/*
 * Listens to the release of the UIButton beside it and broadcasts the event's name, along with
 * this component.
 */
#include "exhibits/interface/ButtonEvent.h"

#include "core/EventManager.h"
#include "engine/SceneObject.h"
#include "ui/framework/controls/UIButton.h"

void ButtonEvent::WhenCreated()
{
    GetSceneObject().RequireComponent<UIButton>().onReleaseEvent.Add(Bind<&ButtonEvent::Broadcast>(this));
}

void ButtonEvent::Broadcast(UIControl& /*button*/)
{
    EventManager::BroadcastEvent(event, this);
}

#include "exhibits/interface/ButtonEvent.described.h"
