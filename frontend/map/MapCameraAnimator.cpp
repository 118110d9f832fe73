/*
 * Turns a time that is set from outside into a place between two stops of a path. The stops are
 * worked out at the start and by SetEndPos, so other changes to the public fields count only after
 * one of these.
 */
#include "frontend/map/MapCameraAnimator.h"

#include "engine/SceneObject.h"

void MapCameraAnimator::SetEndPos(Vector3 end)
{
    EndPos = end;
    stops = GetStops();
}

void MapCameraAnimator::WhenStarted()
{
    animationTime = 0;
    stops = GetStops();
}

std::vector<Vector3> MapCameraAnimator::GetStops() const
{
    const Vector3 start = StartPos, end = EndPos;
    switch (animType) {
    case AnimTypes::World:
        return {start,
                {start.x, start.y, Zoom1},
                {end.x, start.y, Zoom1},
                {end.x, end.y, Zoom1},
                {end.x + fakeXoffset, end.y + fakeYoffset, Zoom2},
                {end.x, end.y + fakeYoffset, Zoom2},
                {end.x, end.y + fakeYoffset / 2, Zoom2},
                {end.x, end.y, Zoom2},
                end};
    case AnimTypes::Zoom1:
        return {start, {end.x, start.y, Zoom1}, end};
    case AnimTypes::Zoom2:
        return {start, {start.x, start.y, Zoom1}, {start.x, end.y, Zoom1}, {end.x, end.y, Zoom1}, end};
    }
    return stops;
}

void MapCameraAnimator::EachFrame()
{
    const float stop = std::floor(animationTime);
    // With the 9 stops of World, the camera moves for times above 0 and below 8; outside that it's
    // left where it is. This also keeps index + 1 within the list and covers an empty one.
    if (animationTime <= 0 || stop + 1 >= static_cast<float>(stops.size()))
        return;
    const auto index = static_cast<std::size_t>(stop);
    // At 2.25 this is a quarter of the way from stops[2] to stops[3].
    GetTransform().SetLocalPosition(Lerp(stops[index], stops[index + 1], animationTime - stop));
}

#include "frontend/map/MapCameraAnimator.described.h"
