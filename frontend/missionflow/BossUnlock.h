// BossUnlock.h: tells the player once in each run that he can fight the next boss of his region.
#pragma once

/// Whether that story is to be told now: the story board has it, and the caller goes there.
bool CheckBossUnlock();
