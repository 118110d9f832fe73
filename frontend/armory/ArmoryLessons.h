// ArmoryLessons.h: what the armoury means for lessons: these ask for upgrades only while the player can pay for them.
#pragma once

class MenuMode_Armory;

/// The player looks at something else, or his cards have changed: lessons may begin, end or wait.
void FollowArmoryLessons(const MenuMode_Armory& screen);
