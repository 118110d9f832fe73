// PictureImages.h: images that show a material of their own for as long as a loader has the picture.
#pragma once

#include <memory>
#include <vector>

#include "engine/Ref.h"
#include "ui/render/UIImage.h"

/// Held by a std::shared_ptr, so that a load that ends late finds it.
class PictureImages final : public std::enable_shared_from_this<PictureImages>
{
public:
    ~PictureImages() { CleanUp(); }

    /// Null is left out. With their visibility, they are hidden while they have no picture.
    void Bind(const std::vector<UIImage*>& images, bool handleVisibility);
    /// Takes the material over.
    void Show(Material& material);
    /// They look as before, or are hidden again.
    void CleanUp();
    /// Null while they have none.
    Material* GetMaterial() const { return newMaterial; }
    /// The first one, or null.
    UIImage* GetImage() const { return imageList.empty() ? nullptr : imageList.front().uiImage.Get(); }

private:
    struct ImageSlot {
        Ref<UIImage> uiImage;
        UIImage::ImageType originalType = {};
        Ref<Material> originalMaterial = {};
    };

    std::vector<ImageSlot> imageList;
    bool handleImageVisibility = false;
    Ref<Material> newMaterial;
};
