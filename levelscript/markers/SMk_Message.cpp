/*
 * Looks up two markers by name and gives the message text to the Messager on the first one's
 * object, with the second one's object as its target.
 */
#include "levelscript/markers/SMk_Message.h"

#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/messages/Messager.h"

void SMk_Message::PrepFromLoad()
{
    // Both markers must have registered by now.
    if (auto* markers = MarkUpManager::Instance()) {
        fromMarkup = markers->FindMarkupByName(fromMarkupName);
        toMarkup = markers->FindMarkupByName(toMarkupName);
    }
    AddMessager();
}

void SMk_Message::AddMessager()
{
    if (fromMarkup && toMarkup)
        Messager::Get(fromMarkup->GetSceneObject()).SetTriggerMessage(messageParams, &toMarkup->GetSceneObject(), group);
}

#include "levelscript/markers/SMk_Message.described.h"
