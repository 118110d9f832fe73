/*
 * Sets the effect before and the effect after processing together, from one table.
 */
#include "exhibits/effects/PictureChoice.h"

#include "engine/SceneObject.h"
#include "engine/input/Input.h"
#include "vfx/look/PostProcess.h"

void PictureChoice::EachFrame()
{
    using enum PostProcess::PostProcessType;
    constexpr PostProcess::PostProcessType choices[] = {None, Bloom, BloomDOF, Thermal, Blur};
    // The index gives the key: Alpha1 + 2 is the key 3, for BloomDOF. The order of the table is
    // thus that of the keys.
    for (std::size_t i = 0; i < std::size(choices); ++i) {
        if (!Input::WentDown(KeyCode(int(KeyCode::Alpha1) + i)))
            continue;
        GetSceneObject().RequireComponent<PrePostProcess>().preProcessType = choices[i];
        GetSceneObject().RequireComponent<PostProcess>().postProcessType = choices[i];
    }
}

#include "exhibits/effects/PictureChoice.described.h"
