// NodeSettings.h: choices of nodes that stored graphs know by name.
#pragma once

namespace Zub
{

KNOWN_AS("Zub.GraphNodeTimeTimer+TimerType")
enum class TimerType { Once, Loop, PingPong };

KNOWN_AS("Zub.GraphNodeDebugLog+ErrorType")
enum class LogNodeType { Info, Warning, Error };

} // namespace Zub
