/*
 * Resolves a marker's record to a spawn point and the point to a figure, on whom triggers and
 * films then act. The figure found is kept between commands: GetFigure checks him again on each
 * call, and TakeLastFigure replaces him.
 */
#include "levelscript/messages/MessagerAction_Figure.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "engine/animation/Animator.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "timeline/TimelineController.h"

SMk_Spawn* MessagerAction_Figure::GetPoint() const
{
    return dynamic_cast<SMk_Spawn*>(GetRecord());
}

AIBrain* MessagerAction_Figure::GetFigure()
{
    const SMk_Spawn* point = GetPoint();
    // His spawner is compared too, since a living figure may by now belong to another point. If B
    // comes while A lives here, A stays the one.
    const bool isStillThere = point && figure && figure->MarkUpSpawner().get() == point && !figure->IsDead();
    return isStillThere ? figure.Get() : TakeLastFigure();
}

AIBrain* MessagerAction_Figure::TakeLastFigure()
{
    const SMk_Spawn* point = GetPoint();
    // Without a point this also forgets the former figure.
    figure = point ? point->GetBrain() : nullptr;
    return figure;
}

Animator* MessagerAction_Figure::GetAnimator()
{
    AIBrain* brain = GetFigure();
    return brain ? brain->OwnerAnim() : nullptr;
}

void MessagerAction_Figure::SetTrigger(std::string_view trigger)
{
    Animator* animator = GetAnimator();
    if (!animator)
        return;
    animator->SetFlag(Animator::HashOf(trigger));
    // An animator was found, so GetFigure has left figure set.
    if (figure->linkedAnimator)
        figure->linkedAnimator->SetFlag(Animator::HashOf(trigger));
}

void MessagerAction_Figure::AttachToFilm(std::string_view node)
{
    if (SMk_Spawn* point = GetPoint(); point && point->ParentTo(node, true, true, true))
        TakePartInFilm();
}

bool MessagerAction_Figure::MoveToFilm(std::string_view node, const SceneObject& source) const
{
    SMk_Spawn* point = GetPoint();
    // The film comes from the source's record, the point from this marker's own.
    auto* film = dynamic_cast<SMk_Interact*>(GetRecord(source));
    const TimelineController* timeline = film ? film->GetTimeline() : nullptr;
    const Transform* place = timeline ? Helper::FindInChildren<Transform>(&timeline->GetSceneObject(), node) : nullptr;
    return point && place && point->MoveTo(*place);
}

void MessagerAction_Figure::TakePartInFilm()
{
    CutsceneManager* films = CutsceneManager::Instance();
    // Without a manager the kept figure isn't looked up or changed.
    if (AIBrain* brain = films ? GetFigure() : nullptr)
        films->RegisterCutsceneActor(*brain);
}

#include "levelscript/messages/MessagerAction_Figure.described.h"
