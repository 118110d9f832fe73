// Pictures.h: the pictures that games load from the stand-in server when they need them.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// What the store of the device would deliver, "store/main.obb", comes in the same way. Pictures are in the content's folder `pictures`,
/// below which a path such as "pictures/Poster.png" must lead. "pictures/Hashes.JSON" is the list by which games know what has changed: it
/// tells of the files as they are now. "pictures/adverts/energy2" is an advert for that placement, whichever there are.
std::optional<std::string> ReadPicture(const std::filesystem::path& content, const std::string& path);
