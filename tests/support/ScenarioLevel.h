// ScenarioLevel.h: an empty level in which scenarios can be built.
#pragma once

#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioManager.h"

/// With sections for spawn points and covers only.
inline ScenarioManager& MakeScenarioLevel()
{
    // "Level" holds "Markers" and "Receiver", and "Markers" holds the manager and its sections.
    // The reference returned is to a component of "Markers", good only as long as that object
    // lives.
    SceneObject& level = SceneObject::Create("Level");
    SceneObject& markers = SceneObject::Create("Markers", &level.GetTransform());
    markers.AddComponent<MarkUpManager>();
    auto& manager = markers.AddComponent<ScenarioManager>();
    SceneObject& marker = SceneObject::CreateTemplate("Marker");
    marker.AddComponent<MarkUp>();
    manager.markupPrefab = &marker;
    // The sections stand in the manager's list in this order, "Spawners" at 0 and "PathsAndCover"
    // at 1.
    for (const char* name : {"Spawners", "PathsAndCover"})
        manager.markupSections.emplace_back(&SceneObject::Create(name, &markers.GetTransform()));
    // Beside the markers, not below them, so it belongs to neither section.
    SceneObject& receiver = SceneObject::Create("Receiver", &level.GetTransform());
    receiver.AddComponent<MarkUp>().persistent = true;
    receiver.AddComponent<MessagerAction_Level>();
    return manager;
}
