// MapCameraAnimator.h: moves a camera from one place of the world map to another, over a few stops. An animation drives its time.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class MapCameraAnimator final : public Component
{
    REFLECTED_OBJECT(MapCameraAnimator)

public:
    /// Which stops there are.
    KNOWN_AS("MapCameraAnimator+animTypes")
    enum class AnimTypes { World = 0, Zoom1 = 1, Zoom2 = 2 };

    void SetEndPos(Vector3 end);

    // Places are local.
    Vector3 StartPos;
    Vector3 EndPos;
    float Zoom1 = 0; ///< how deep the camera is while it crosses the map
    float Zoom2 = 0; ///< and while it swings in
    float fakeXoffset = -10;
    float fakeYoffset = 10;
    AnimTypes animType = AnimTypes::World;
    /// 1 for each way from one stop to the next. The camera moves only while it's between the first and the last one.
    float animationTime = 0;

    void WhenStarted() override;
    void EachFrame() override;

private:
    std::vector<Vector3> GetStops() const;

    std::vector<Vector3> stops;
};
