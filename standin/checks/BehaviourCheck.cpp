/*
 * Checks that the key of each AI preset is already in small letters, so "Sniper" is reported and
 * "sniper" passes, and has its behaviour text examined.
 */
#include "ai/brain/BehaviourText.h"
#include "core/StringHelper.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<AIBehaviourData> check("AIBehaviour.JSON", [](ContentMistakes& mistakes, const AIBehaviourData& behaviour) {
    mistakes.id = behaviour.aiKey;
    if (behaviour.aiKey != StringHelper::ToLower(behaviour.aiKey))
        mistakes.Report("aiKey", "a preset is only found by small letters");
    mistakes.ExpectBehaviour("aiString", behaviour.aiString);
});

} // namespace
