// PictureBoard.h: a board whose picture comes from the content server.
#pragma once

#include "engine/Component.h"

/// On the object of a renderer. Without a server its material shows as it is.
class PictureBoard final : public Component
{
    REFLECTED_OBJECT(PictureBoard)

public:
    std::string picture; ///< its path on the server

    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    void Show(bool errorOccurred);
};
