// PictureAddress.h: where pictures lie that the game server names, such as those of news, rewards and offers.
#pragma once

#include <string>

/// The setting "contentAddress" is the base of the content server, with a slash at its end; below it each installation has its own
/// pictures. Without one they lie beside the packs. However the path begins, it stays on the server. Empty if there is no content server.
std::string GetPictureAddress(std::string path);
