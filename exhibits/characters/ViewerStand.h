// ViewerStand.h: shows figures side by side as menus do, each with a look and a weapon of its own.
#pragma once

#include "engine/Component.h"

class SpawnViewer;

struct ViewerFigure {
    REFLECTED(ViewerFigure)

    Ref<SpawnViewer> viewer;
    std::vector<std::string> skins; ///< what he wears
    std::string weapon;             ///< the friendly id of its card
};

/// H gives the first one the next head.
class ViewerStand final : public Component
{
    REFLECTED_OBJECT(ViewerStand)

public:
    std::vector<ViewerFigure> figures;
    std::vector<std::string> heads; ///< skins
    std::string body;               ///< of who changes his head

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Show(std::size_t number);

    std::size_t head = 0;
};
