/*
 * Asks the brain in LateInit for its two moving actions and keeps the pointers, null or not.
 */
#include "ai/movement/AIAction_Move.h"

#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_MoveAnim.h"
#include "ai/movement/AIAction_MoveTo.h"

void AIAction_Move::LateInit()
{
    actionMoveAnim = OwnerBrain().FindAction<AIAction_MoveAnim>();
    actionMoveTo = OwnerBrain().FindAction<AIAction_MoveTo>();
}

#include "ai/movement/AIAction_Move.described.h"
