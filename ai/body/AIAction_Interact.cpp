/*
 * Hangs the equipment of a spawn point on a figure and lets its clips move the prop about.
 * PostCharacterSetup makes the props; without a spawn point there are none, and the prop events do
 * nothing. A clip can then show the prop, plant it at the interact point in smkInteract, or hide
 * it and take it back. Messages from clips go on to the marker of that same point.
 */
#include "ai/body/AIAction_Interact.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyManager.h"

static const AIActionRegistration<AIAction_Interact> interact("interact");

void AIAction_Interact::PostCharacterSetup()
{
    AIBrain& brain = OwnerBrain();
    const std::shared_ptr<SMk_Spawn> spawn = brain.MarkUpSpawner();
    if (!spawn)
        return;
    CharController* figure = brain.OwnerChar();
    Transform* hand = figure ? figure->GetAnimBone(AnimBoneID::LeftProp) : nullptr;
    // Without that bone the props hang on the figure's own root.
    propBone = hand ? hand : &brain.GetTransform();
    for (const std::string& id : spawn->GetEnemyEquipmentList()) {
        SceneObject* prop = EnemyManager::Instance()->InstantiateProp(id, true);
        if (!prop)
            continue;
        // Must be set before Attach, which works on propObject. With several props each one is
        // attached and registered, but the clip events reach just the last.
        propObject = prop;
        Attach(propBone);
        brain.RegisterPropObject(*prop);
        prop->SetActive(!hideProp);
    }
}

void AIAction_Interact::Attach(Transform* parent)
{
    Transform& prop = propObject->GetTransform();
    prop.SetParent(parent, false);
    prop.SetLocalPosition({});
    prop.SetLocalRotation(Quaternion::identity);
}

void AIAction_Interact::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    if (!propObject)
        return;
    if (event == "showProp")
        propObject->SetActive(true);
    else if (event == "resetProp") {
        // A planted prop hangs below an object of the timeline until this brings it back to the
        // figure's bone.
        propObject->SetActive(false);
        Attach(propBone);
    } else if (event == "plantProp" && smkInteract)
        if (SceneObject* place = Helper::FindInChildren(smkInteract->timeline.Get(), "plantPoint"))
            Attach(&place->GetTransform());
}

void AIAction_Interact::OnAnimEvent_MessageRelay(std::string_view message)
{
    // Without an interact point, a marker or a Messager on it, the message ends here quietly.
    MarkUp* marker = smkInteract ? smkInteract->MarkUpVal() : nullptr;
    if (auto* messager = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        messager->MessageSend(message);
}

std::string AIAction_Interact::ActionStatus()
{
    return fmt::format("{}\nInteract Point {}", AIAction::ActionStatus(), smkInteract ? smkInteract->markupID : "");
}

#include "ai/body/AIAction_Interact.described.h"
