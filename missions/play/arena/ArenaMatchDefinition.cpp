#include "missions/play/arena/ArenaMatchDefinition.h"

#include "missions/play/arena/ArenaMatchDefinition.described.h"
