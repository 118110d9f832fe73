// NumberText.h: has moved to engine/. This is here until everybody includes it from there.
#pragma once

#include "engine/NumberText.h"
