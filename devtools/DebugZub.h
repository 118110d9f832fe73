// DebugZub.h: crosses that mark places in the world.
#pragma once

struct Color;
struct Vector3;

/// They show in the next picture. The width is that from the middle to an end, in metres.
struct DebugZub {
    static void DrawDebugCross(Vector3 place, Color color, float width);
    /// Its upper end is higher, so that it can be seen from afar.
    static void DrawDebugCross_Tall(Vector3 place, Color color, float width, float height);
};
