// UIDeviceBorder.h: keeps its child clear of the notch and the round corners of a phone's screen.
#pragma once

#include "ui/framework/element/UIDecorator.h"

/// Sets its own margin, in each frame. Without adjustments it keeps the one that it has.
class UIDeviceBorder final : public UIDecorator
{
    REFLECTED_OBJECT(UIDeviceBorder)

public:
    /// On the device held upright.
    enum class NotchLocation { Top, Bottom };

    /// What a screen is like, in pixels.
    struct LayoutInformation {
        REFLECTED(LayoutInformation)

        std::string deviceID;
        std::int32_t cornerRadius = 0;
        std::int32_t notchHeight = 0;
        NotchLocation notchLocation = NotchLocation::Top;
        std::int32_t homeBarHeight = 0;
    };
    /// What the child keeps clear of.
    struct AdjustmentInformation {
        REFLECTED(AdjustmentInformation)

        KEY("id") std::string deviceID;
        KEY("n") bool notch = false;
        KEY("h") bool homeBar = false; ///< kept for who asks
        KEY("cl") bool cornerLeft = false;
        KEY("cr") bool cornerRight = false;
        KEY("ct") bool cornerTop = false;
        KEY("cb") bool cornerBottom = false;
        KEY("cp") float cornerPercentage = 100; ///< how much of the corners' radius
    };

    void UpdateMargin();

    void WhenCreated() override;
    void EachFrame() override { UpdateMargin(); }

    // The first of each counts, on all devices.

    TRANSIENT std::vector<LayoutInformation> layoutInformation{{"iPhoneX", 132, 102, NotchLocation::Top, 36}};
    std::vector<AdjustmentInformation> adjustmentInformation;
};
