#include "ai/brain/BehaviourText.h"
#include "core/StringHelper.h"
#include "data/DataTable.h"
#include "standin/ContentCheck.h"

namespace
{

const ContentCheck check([](ContentMistakes& mistakes) {
    const auto& behaviours = mistakes.Read<AIBehaviourData>("AIBehaviour.JSON");
    mistakes.file = "AIBehaviour.JSON";
    std::vector<AIBehaviourData> previous = AIBehaviourData::presets.GetAll();
    AIBehaviourData::presets.Set(behaviours);
    for (const AIBehaviourData& behaviour : behaviours) {
        mistakes.id = behaviour.aiKey;
        if (behaviour.aiKey != StringHelper::ToLower(behaviour.aiKey))
            mistakes.Report("aiKey", "a preset is only found by small letters");
        std::vector<std::string> found;
        for (const std::string& text : Behaviour::Expand(behaviour.aiString, found))
            std::ranges::move(Behaviour(text).mistakes, std::back_inserter(found));
        for (const std::string& mistake : found)
            mistakes.Report("aiString", mistake);
    }
    AIBehaviourData::presets.Set(std::move(previous));
});

} // namespace
