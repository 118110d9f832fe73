/*
 * Shows the picture for a codex once ProfileIconManager has it, and a spinner until then. Show
 * only notes the codex and asks for the picture. EachFrame fetches it and hands it to ShowPicture,
 * which switches between picture and spinner.
 */
#include "ui/widgets/players/XUIProfileIcon.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/widgets/players/ProfileIconManager.h"

using VisibilityType = UIElement::VisibilityType;

void XUIProfileIcon::Show(std::int64_t newCodex)
{
    // Takes away the old picture at once, so that it can't show for the new codex. It also resets
    // codex, so the new one must be set afterwards.
    CleanUp();
    codex = newCodex;
    ProfileIconManager::Instance()->AddRequest(newCodex);
}

void XUIProfileIcon::CleanUp()
{
    codex.reset();
    ShowPicture(nullptr);
}

void XUIProfileIcon::SetVisibility(VisibilityType visibility)
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
}

void XUIProfileIcon::ShowBackground(bool show)
{
    if (uiBorderBackground)
        uiBorderBackground->SetFill(show);
}

void XUIProfileIcon::SetBackgroundColour(Color colour)
{
    SafeUI::SetColour(uiBorderBackground, colour);
}

void XUIProfileIcon::ShowMirrorImage(bool mirror)
{
    // A negative width flips the picture from left to right.
    uiImageIcon->SetScale({mirror ? -1.f : 1.f, 1});
}

/// Asks for it also while it shows, as pictures that nobody asks for end. Then once a second is enough.
void XUIProfileIcon::EachFrame()
{
    const auto second = static_cast<std::int64_t>(Time::unscaledTime);
    // Without a picture it goes on in each frame. With one, it goes on only when the whole second
    // changes: at 12.3 it asks, at 12.8 it doesn't, at 13.0 it does again.
    if (!codex || (std::exchange(askedSecond, second) == second && shown))
        return;
    auto& icons = *ProfileIconManager::Instance();
    Texture* picture = icons.GetProfileIcon(*codex);
    if (!picture)
        icons.AddRequest(*codex); // Again and again, as a boot forgets all requests.
    if (picture != shown.Get())
        ShowPicture(picture);
}

void XUIProfileIcon::ShowPicture(Texture* picture)
{
    shown = picture;
    if (picture) {
        // Made with the first picture and used again for later ones. This widget owns it and
        // destroys it in WhenDestroyed.
        if (!material)
            material = &World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
        material->SetTexture("_MainTex", picture);
        uiImageIcon->SetType(UIImage::ImageType::Material);
        uiImageIcon->SetImageMaterial(material);
    }
    uiImageIcon->SetVisibility(picture ? VisibilityType::Visible : VisibilityType::Hidden);
    SafeUI::SetVisibility(uiElementWaitSpinner, picture ? VisibilityType::Hidden : VisibilityType::Visible);
}

void XUIProfileIcon::WhenDestroyed()
{
    World::Destroy(material);
}

#include "ui/widgets/players/XUIProfileIcon.described.h"
