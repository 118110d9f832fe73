/*
 * Sends a brain's alert, its death and the messages of its animations to the mark-up.
 */
#include "ai/character/AIAction_Messaging.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIStatus.h"
#include "engine/NumberText.h"

static const AIActionRegistration<AIAction_Messaging> message("message");

// Also called from AIBrain::InstantDestroy and RemoveBrainAndRagdoll, after which no update may
// follow. onDeath is cleared before the call, so however many callers ask, the death is told once.
void AIAction_Messaging::CheckForDeathMessage()
{
    if (onDeath && OwnerBrain().IsDead()) {
        onDeath = false;
        OwnerBrain().TellDeath();
    }
}

void AIAction_Messaging::ChangeOfBrainStatus(AIStatus status, bool /*initialisation*/)
{
    if (status == AIStatus::Alert)
        OwnerBrain().SendToMarkUp("ALERTED");
}

void AIAction_Messaging::OnAnimEvent_MessageRelay(std::string_view text)
{
    OwnerBrain().SendToMarkUp(text);
}

std::string AIAction_Messaging::ActionStatus()
{
    return fmt::format("{}\nonDeath:{}", AIAction::ActionStatus(), ToText(onDeath));
}

#include "ai/character/AIAction_Messaging.described.h"
