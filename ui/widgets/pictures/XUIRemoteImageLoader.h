// XUIRemoteImageLoader.h: shows a picture of the content server, such as that of an event.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/pictures/PictureImages.h"

/// The image gets a material of its own, and looks as before when this is cleaned up or destroyed.
class XUIRemoteImageLoader final
{
public:
    XUIRemoteImageLoader() = default;
    XUIRemoteImageLoader(const XUIRemoteImageLoader&) = delete;
    ~XUIRemoteImageLoader() { CleanUp(); }

    /// The prefix tells what the picture is for. With its visibility, the image is hidden while there is no picture.
    void Bind(UIImage* image, const std::string& prefix, bool handleImageVisibility);
    /// A path on the server. When the interface is in HD, "Poster.png" is "Poster@2x.png" there.
    void LoadRemoteImage(const std::string& path);
    void CleanUp();

    /// Null while the image has none.
    Material* GetMaterial() const { return images->GetMaterial(); }

private:
    std::shared_ptr<PictureImages> images = std::make_shared<PictureImages>();
    std::string contentPrefix;
    std::string remoteContentID; ///< empty for none
    Callback<void(bool errorOccurred)> onLoaded;
};
