// LightProbes.h: how bright it is at places of a level, for what moves there.
#pragma once

#include <span>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"

struct LightProbe {
    REFLECTED(LightProbe)

    Vector3 position;
    Color color; ///< the ambient light
};

/// {"class": "LightProbes", "probes": [{"position": [0, 1, 0], "color": [0.3, 0.3, 0.4]}]}
class LightProbes final : public Object
{
    REFLECTED_OBJECT(LightProbes)

public:
    void SetProbes(std::span<const LightProbe> newProbes);
    void OnAfterDeserialize();

    /// Of all sets in RenderSettings. Null if there is none.
    static const LightProbe* FindNearest(Vector3 place);

private:
    STORED std::vector<LightProbe> probes; ///< in the order of their x
};
