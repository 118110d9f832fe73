// AIStatus.h: how alert a brain is.
#pragma once

enum class AIStatus { PlayerControlled = -1, Unset = 0, Passive = 1, Alert = 2, Asleep = 4, Dead = 1000, ImpendingDeath = 1001 };
