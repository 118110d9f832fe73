/*
 * Lends a group of images one material and puts back afterwards what they had. Show notes each
 * image's type and material in its slot before it replaces them, and CleanUp restores from there.
 * As Show cleans up first, a slot keeps the look from before the loan, not that of the last
 * picture.
 */
#include "ui/widgets/pictures/PictureImages.h"

#include "engine/World.h"
#include "engine/graphics/Material.h"

using VisibilityType = UIElement::VisibilityType;

void PictureImages::Bind(const std::vector<UIImage*>& images, bool handleVisibility)
{
    // Must come before the flag and the list change, since it restores the old images by both.
    CleanUp();
    handleImageVisibility = handleVisibility;
    imageList.clear();
    for (UIImage* image : images) {
        if (!image)
            continue;
        imageList.push_back({image});
        if (handleVisibility)
            image->SetVisibility(VisibilityType::Hidden);
    }
}

void PictureImages::Show(Material& material)
{
    CleanUp();
    newMaterial = &material;
    for (ImageSlot& slot : imageList) {
        if (!slot.uiImage)
            continue;
        slot.originalType = slot.uiImage->GetType();
        slot.originalMaterial = slot.uiImage->GetImageMaterial();
        slot.uiImage->SetType(UIImage::ImageType::Material);
        slot.uiImage->SetImageMaterial(&material);
        if (handleImageVisibility)
            slot.uiImage->SetVisibility(VisibilityType::Visible);
    }
}

void PictureImages::CleanUp()
{
    if (!newMaterial)
        return;
    for (const ImageSlot& slot : imageList) {
        if (!slot.uiImage || slot.uiImage->GetImageMaterial() != newMaterial) // Somebody else shows something there.
            continue;
        slot.uiImage->SetType(slot.originalType);
        slot.uiImage->SetImageMaterial(slot.originalMaterial);
        if (handleImageVisibility)
            slot.uiImage->SetVisibility(VisibilityType::Hidden);
    }
    // The images have let go of the material by now. The member is emptied first, so a second
    // CleanUp returns at once.
    World::Destroy(std::exchange(newMaterial, nullptr));
}
