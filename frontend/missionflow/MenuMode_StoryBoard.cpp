#include "frontend/missionflow/MenuMode_StoryBoard.h"

void MenuMode_StoryBoard::SetStory(const std::string& /*key*/, StoryType /*type*/, const std::string& /*bossImage*/,
                                   const std::string& /*bossFallbackImage*/)
{
}
