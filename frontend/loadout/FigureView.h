// FigureView.h: how the player looks at a figure in a menu. One finger turns it and tilts the camera, two enlarge it.
//
//     view.Reset(); // When the figure comes.
//     view.Update(!UIRoot::IsModalActive()); // In each frame.
//     view.Place(viewer->objectRoot->GetTransform(), *camera);
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "engine/Math.h"

class Camera;
class Transform;

// All angles are in degrees.

/// The closer he looks, the further he can tilt the camera. Below 0 it looks up.
struct FigureLimits {
    float minFieldOfView = 8;
    float maxFieldOfView = 35;
    float minTilt = -14; ///< the next one, too: at the smallest field of view
    float maxTilt = 7;
    float farTilt = -4; ///< the only one at the largest field of view
};

struct FigureFraming {
    float fieldOfView = 15;
    float tilt = -10.5f;
    float closeness = 0; ///< from 0 for the whole figure to 1 for a piece of its gear
};

/// The camera stays where it is. It goes by real time, as it's also shown while the game stands still.
class FigureView
{
public:
    enum class Pace { Gliding, AtOnce };

    static constexpr FigureFraming whole{.fieldOfView = 32, .tilt = -4};
    static constexpr FigureFraming closest{.fieldOfView = 9.8f, .tilt = -7.7f, .closeness = 1};
    /// At "head", "weapon" or the like.
    static FigureFraming FindCloseUp(std::string_view gear);

    explicit FigureView(const FigureFraming& firstFraming = {}, const FigureLimits& limits = {})
        : limits(limits), firstFraming(firstFraming), framing(firstFraming), target(firstFraming)
    {
    }

    /// As it was at first: the figure faces the camera.
    void Reset();
    /// Gliding takes a second, in which touches do nothing.
    void SetFraming(const FigureFraming& newFraming, Pace pace);
    /// Without touches, as behind a dialog, the figure only swings on.
    void Update(bool readsTouches);
    /// The figure turns about the vertical.
    void Place(Transform& figure, Camera& camera) const;

    const FigureFraming& GetFraming() const { return framing; }
    float GetTurn() const { return turn; } ///< 180 when it faces a camera that looks forward
    bool IsGliding() const { return glide.has_value(); }
    /// Also in the frame in which the finger is lifted: then a marker on the figure, which it may have begun on, wasn't clicked.
    bool IsDragging() const { return touch && touch->isDragging; }
    /// In the frame in which a finger is lifted that has neither moved nor touched the interface.
    bool WasTapped() const { return wasTapped; }

private:
    struct Glide {
        FigureFraming from, to;
        float part = 0;
    };
    /// Of one finger, or two that pinch: then it's the middle between them.
    struct Touch {
        std::array<std::int32_t, 2> fingers; ///< the second is -1 for none
        Vector2 start;                       ///< in pixels, as the next one
        Vector2 position;
        bool isDragging = false;
        bool hasPinched = false;
        bool hasEnded = false;
    };
    struct Pinch {
        float distance; ///< in pixels
        float fieldOfView;
    };

    void ReadTouches();
    void UpdatePinch();
    void UpdateTouch();
    void KeepWithinLimits();

    FigureLimits limits;
    FigureFraming firstFraming;
    FigureFraming framing;
    FigureFraming target;
    std::optional<Glide> glide;

    float turn = 180;
    Vector2 swing; ///< how far the figure will still turn, and the camera tilt, without another touch
    std::optional<Touch> touch;
    std::optional<Pinch> pinch;
    bool wasTapped = false;
};
