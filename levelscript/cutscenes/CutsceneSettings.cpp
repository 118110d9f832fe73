/*
 * Puts props into the hands of a film's figures, finds its start positions by name and tells the
 * scenario when a range of the timeline completes. InitialiseProps lets each entry look for its
 * bone and hang its prop there; the prop's place in the level is noted first, so that
 * CutsceneHeldProp can put it back. The messages are independent of the props: WhenEnabled
 * subscribes to the timeline, and TimelineRangeCallback sends them.
 */
#include "levelscript/cutscenes/CutsceneSettings.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/LevelObjects.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"

namespace
{

/// On a prop in somebody's hand: it is back in its place before he waits in his pool for another use, or is destroyed.
class CutsceneHeldProp final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(CutsceneHeldProp)

public:
    void PoolObject_OnDestroy() override { LevelObjects::PutBackPlace(GetTransform()); }
    void EachFrameLate() override
    {
        // A destroyed parent takes its children with it, so the prop has to leave while the hand
        // is only condemned.
        if (const Transform* hand = GetTransform().GetParent(); hand && hand->GetSceneObject().IsCondemned())
            LevelObjects::PutBackPlace(GetTransform());
    }
};
DESCRIBE(CutsceneHeldProp, Component){};

} // namespace

Transform* CutsceneProps::GetTargetBoneTransform() const
{
    // Each link may be missing, such as a spawn point that has spawned nobody yet; then the result
    // is null.
    ScenarioManager* scenario = ScenarioManager::Instance();
    const auto spawn = scenario ? scenario->FindSpawnByMarkupID(targetSpawnNodeName) : nullptr;
    const AIBrain* brain = spawn ? spawn->GetFirstSpawnedBrain() : nullptr;
    CharController* figure = brain ? brain->OwnerChar() : nullptr;
    return figure ? figure->GetAnimBone(targetBoneName) : nullptr;
}

void CutsceneProps::Reparent() const
{
    // Without a bone the prop stays where it is in the level, and nothing is noted.
    Transform* bone = prop ? GetTargetBoneTransform() : nullptr;
    if (!bone)
        return;
    // This has to come before SetParent, or the noted place would be the hand.
    LevelObjects::NotePlace(*prop);
    Helper::GetOrAddComponent<CutsceneHeldProp>(prop->GetSceneObject());
    prop->SetParent(bone);
    prop->SetLocalPosition({});
    prop->SetLocalRotation({});
}

Transform* CutsceneSettings::GetStartTransformByName(std::string_view name) const
{
    for (const Ref<Transform>& position : startPositions)
        if (position && position->GetName() == name)
            return position;
    return nullptr;
}

void CutsceneSettings::InitialiseProps() const
{
    for (const CutsceneProps& prop : propList)
        prop.Reparent();
}

void CutsceneSettings::WhenEnabled()
{
    auto* timeline = messageOnActiveRangeEnd ? GetSceneObject().GetComponentInChildren<TimelineController>() : nullptr;
    if (!timeline)
        return;
    // The first time the flag is still false, so listeners found there are replaced. Later only an
    // empty callback is filled again.
    if (std::exchange(hasListened, true) && !timeline->rangeCallback.IsEmpty())
        return; // Whoever has taken its place keeps it when the film is shown again.
    timeline->rangeCallback.Clear();
    timeline->rangeCallback.Add(Bind<&CutsceneSettings::TimelineRangeCallback>(this));
}

void CutsceneSettings::TimelineRangeCallback(const TimelineRangeCallbackData& data)
{
    // The setting is asked again here, so switching it off silences a subscription that already
    // exists.
    const TimelineRangeEntry* range = data.timeline.GetActiveRange();
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (range && scenario && messageOnActiveRangeEnd && data.callbackType == TimelineRangeCallbackData::CallbackTypes::OnComplete)
        scenario->FireOffMessageFromTimeline(data.timeline, range->identifier + "_END");
}

#include "levelscript/cutscenes/CutsceneSettings.described.h"
