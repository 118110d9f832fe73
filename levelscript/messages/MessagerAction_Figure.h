// MessagerAction_Figure.h: what scripts do with those who have come to a marker.
#pragma once

#include "levelscript/messages/MessagerAction.h"

class AIBrain;
class Animator;
class SMk_Spawn;

/// On the marker of a spawn point or of a player. Has no keyword of its own.
class MessagerAction_Figure : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Figure)

public:
    /// Null if the marker is no such point.
    SMk_Spawn* GetPoint() const;
    /// Commands go on with the one whom they have found first, as long as he lives and is the point's own; then with the last one who came.
    /// Null if nobody is there.
    AIBrain* GetFigure();
    /// Also if the former one still lives.
    AIBrain* TakeLastFigure();
    /// His. Null if he has none.
    Animator* GetAnimator();

    /// Of his animator, and of that which moves with him.
    void SetTrigger(std::string_view trigger);
    /// Below the film's object of that name, or another one of the level, from where he takes part in the film.
    void AttachToFilm(std::string_view node);
    /// To the object of that name in the timeline at the source, which is the marker of a film. False if there is none.
    bool MoveToFilm(std::string_view node, const SceneObject& source) const;
    void TakePartInFilm();

private:
    Ref<AIBrain> figure;
};
