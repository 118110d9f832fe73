#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"

void MenuMode_MugShot_LineUp::SetStory(std::shared_ptr<MissionInstance> /*mission*/, StoryType /*type*/) {}
