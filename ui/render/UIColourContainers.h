// UIColourContainers.h: colours and textures that the assets of the menus hold for screens which choose them by code.
#pragma once

#include "engine/Math.h"
#include "engine/graphics/Texture.h"

/// For the messages of one kind of sender.
struct UIColourContainerChatType {
    REFLECTED(UIColourContainerChatType)

    Color colourForeground;
    Color colourForegroundAlt;
    Color colourName;
    Color colourCartel;
    Color colourText;
    Color colourMenu;
};

struct UIColourContainerChat {
    REFLECTED(UIColourContainerChat)

    Color colourWindow;
    Color colourWindowTitle;
    Color colourWindowText;
    Color colourMessageWindow;
    Color colourMessageText;
    Color colourVIPBackground;
    UIColourContainerChatType typeDefault;
    UIColourContainerChatType typeOwn;
    UIColourContainerChatType typeNegative;
    UIColourContainerChatType typePositive;
    UIColourContainerChatType typeAdmin;
    UIColourContainerChatType typeModerator;
    UIColourContainerChatType typeHelper;
};

struct UIColourContainer {
    REFLECTED(UIColourContainer)

    UIColourContainerChat chatDark;
};

struct UITextureContainer {
    REFLECTED(UITextureContainer)

    Ref<Texture> texturePlayerBlood; ///< all shaders get it as "zubBloodDecal"
};
