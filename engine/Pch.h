// Pch.h: the precompiled header of every module. Only what nearly every file needs and hardly ever changes: an edit rebuilds everything.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <source_location>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include <fmt/core.h>

#include "engine/Json.h"
#include "engine/Map.h"
#include "engine/Reflect.h"
#include "engine/SceneObject.h"
#include "engine/Task.h"
#include "engine/World.h"
