// OfferBanner.h: an offer that the server has laid out and drawn.
#pragma once

#include "engine/Component.h"
#include "engine/Task.h"

/// On the element that it fills. Shows nothing without a server.
class OfferBanner final : public Component
{
    REFLECTED_OBJECT(OfferBanner)

public:
    std::string layout; ///< the name of a file in sample/data/Common/UI/Layouts/, which names a skin

    void WhenStarted() override;

private:
    Task<> Show();
};
