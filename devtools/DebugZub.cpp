/*
 * Draws crosses as three lines through a place, along the world's axes.
 */
#include "devtools/DebugZub.h"

#include "engine/graphics/Lines.h"

void DebugZub::DrawDebugCross(Vector3 place, Color color, float width)
{
    DrawDebugCross_Tall(place, color, width, width);
}

void DebugZub::DrawDebugCross_Tall(Vector3 place, Color color, float width, float height)
{
    // Width 1 and height 5 reach from 1 below to 5 above.
    Lines::Draw(place + Vector3::up * height, place - Vector3::up * width, color);
    Lines::Draw(place + Vector3::forward * width, place - Vector3::forward * width, color);
    Lines::Draw(place + Vector3::right * width, place - Vector3::right * width, color);
}
