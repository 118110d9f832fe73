// MatchHeat.h: how close the player's aim is to his opponent, and on which side he stands.
#pragma once

#include "engine/Math.h"
#include "ui/framework/lookup/Widget.h"

class PVPMatch;
class UIElement;
class UIImage;
struct TutorialPlace;

class MatchHeat final : public Widget
{
    REFLECTED_OBJECT(MatchHeat)

public:
    /// Where one sees him from the middle of the screen.
    enum class Side { Above, Left, Below, Right };
    struct Measurement {
        Side side = Side::Above;
        float distance = 0; ///< from the line of sight, in metres
    };

    Color colourCold;
    Color colourHot;
    Ref<UIElement> uiElementHeat;
    Ref<UIImage> uiImageHeatL; ///< both grow towards the middle
    Ref<UIImage> uiImageHeatR;
    std::vector<Ref<UIImage>> uiImagesDirection; ///< by Side

    /// A match begins. The bars show every so many seconds, or never at 0.
    void Begin(float newSampleRate);
    /// Once in each frame of a match.
    void UpdateHeatAndDirection(const PVPMatch& match);
    /// Nothing without an aim, or without an opponent.
    static std::optional<Measurement> Measure(const PVPMatch& match);
    /// The arrow, for the lesson that explains it. That says nothing while there is none.
    TutorialPlace GetArrow(const PVPMatch& match) const;

private:
    void UpdateArrow(const PVPMatch& match, const Measurement& seen);
    void UpdateBars(float heat);

    float sampleRate = 0;
    // In seconds since the last one.
    float heatTime = 0;
    float directionWait = 0;
    float displayTarget = 0, display = 0; ///< how far the bars are to grow, and have grown, from 0 to 1
    float heatFade = 0;                   ///< their opacity
    float directionFade = 0;              ///< how long the arrow still shows, in seconds
    Side direction = Side::Above;
    bool hasToldNear = false;
    bool hasToldArrow = false;
    std::optional<Side> lessonArrow; ///< shows longer, until he is somewhere else
    bool isLessonCancelled = false;
};
