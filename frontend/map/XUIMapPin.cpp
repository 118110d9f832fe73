/*
 * Stands a signpost over a point of the 3D map and fills in what it tells. WhenBound notes the
 * colours that greying takes away and later gives back. Follow projects the place into the pin's
 * offset, size and depth. HideAll clears the parts, so it comes before the Show methods that fill
 * the wanted ones. The flags for completed, greyed and highlighted meet in ShowState, which
 * decides on the highlight and its turning.
 */
#include "frontend/map/XUIMapPin.h"

#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/motion/UIMotions.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

Color GetColour(UIElement* element)
{
    if (const auto* border = CastTo<UIBorder>(element))
        return border->GetVertexColour();
    if (const auto* image = CastTo<UIImage>(element))
        return image->GetVertexColour();
    // An element that is neither border, image nor text counts as white.
    const auto* text = CastTo<UITextBlock>(element);
    return text ? text->GetFontColour() : Color::white;
}

Color Gray(Color colour)
{
    // Weighted by how bright the eye finds each channel: pure red (1, 0, 0) becomes a grey of
    // 0.299. Opacity is halved as well.
    const float light = 0.299f * colour.r + 0.587f * colour.g + 0.114f * colour.b;
    return {light, light, light, colour.a / 2};
}

/// Collapsed without a sprite.
void ShowIcon(UIImage& image, const std::string& sprite)
{
    image.SetAtlasSprite(sprite);
    image.SetVisibility(sprite.empty() ? Collapsed : Visible);
}

} // namespace

void XUIMapPin::WhenBound()
{
    notifyIcon->Hide(true);
    ShowState();
    uiElementBossActive->SetVisibility(Hidden);
    imageLoaderPortrait.Bind(uiImageMain, false);
    // Taken before any greying and in the order of colorElements, since ShowGrayedOut pairs the
    // two lists by index.
    for (UIElement* each : colorElements)
        originalColours.push_back(GetColour(each));
    uiButtonWords->onReleaseEvent.Add(Bind(this, [](XUIMapPin& pin, UIControl&) { pin.button->GetUIButton()->ForceReleaseEvent(); }));
    miniEvent.Init(*buttonMiniEvent);
}

void XUIMapPin::Follow(const Camera& mapCamera, float scale)
{
    const Vector3 point = mapCamera.WorldToViewport(place);
    UIElement& pin = GetUI();
    const UIElement* canvas = pin.GetParent();
    // A point behind the camera has no sensible projection, so the pin keeps its last offset.
    if (!canvas || point.z <= 0)
        return;
    // Brings the canvas from render size to layout units. With a width of 1920 and a factor of 2,
    // a point.x of 0.75 gives an offset of 0.25 * 960 = 240 from the middle. The y is turned round
    // because the viewport counts upwards.
    const float factor = UIManager::GetDefinitionScalar();
    const Vector2 screen(canvas->GetRenderSize().width / factor, canvas->GetRenderSize().height / factor);
    pin.SetOffset({(point.x - 0.5f) * screen.x, (0.5f - point.y) * screen.y});
    // 1.445 times the scale at the bottom edge, 0.555 times at the top.
    const float size = scale * (1 + 0.89f * (0.5f - point.y));
    pin.SetScale({size, size});
    constexpr float depths = 50;
    // Lower pins cover higher ones: a point.y of 0.25 gives 37, 0.5 gives 25.
    pin.SetZIndex(static_cast<int>(depths * std::clamp(1 - point.y, 0.f, 1.f)));
}

// ---- What it says

void XUIMapPin::HideAll()
{
    // Completed, greyed and highlighted stay as they are; the lock is taken off.
    uiElementTitle->SetVisibility(Collapsed);
    uiTextBlockSubTitle->SetVisibility(Collapsed);
    CollapseProgress();
    ShowImage("");
    buttonMiniEvent->SetVisibility(Collapsed);
    uiElementReward->SetVisibility(Collapsed);
    ShowLock(false);
    notifyIcon->Hide(true);
}

void XUIMapPin::ShowTitle(const std::string& text, const std::string& sprite)
{
    uiTextBlockTitle->SetText(text);
    ShowIcon(*uiImageTitle, sprite);
    uiElementTitle->SetVisibility(Visible);
}

void XUIMapPin::ShowSubtitle(const std::string& text)
{
    uiTextBlockSubTitle->SetText(text);
    uiTextBlockSubTitle->SetVisibility(text.empty() ? Collapsed : Visible);
}

void XUIMapPin::ShowProgress(std::int64_t value, std::int64_t total)
{
    uiTextBlockProgress->SetText(FormatNumber(value) + "/" + FormatNumber(total));
    const auto share = [](std::int64_t weight) { return UIGridColumn{.width = {.value = static_cast<float>(weight)}}; };
    // For 3 of 10 the columns get 3 and 7.
    uiGridProgressLayout->SetColumnDefinitions({share(value), share(total - value)});
    uiElementProgress->SetVisibility(Visible);
}

void XUIMapPin::CollapseProgress()
{
    uiElementProgress->SetVisibility(Collapsed);
}

void XUIMapPin::ShowImage(const std::string& sprite)
{
    // The loader works on the same image, so its material has to go before a sprite is set.
    imageLoaderPortrait.CleanUp();
    if (!sprite.empty())
        uiImageMain->SetAtlasSprite(sprite);
    uiImageMain->SetVisibility(sprite.empty() ? Hidden : Visible);
}

void XUIMapPin::LoadDynamicMaterial(const std::string& path)
{
    uiImageMain->SetVisibility(Visible);
    imageLoaderPortrait.LoadFromPath(path, {}, "Assets/Content/Base/Interface/BossSnapshots/Materials/Level0_Fallback01_dialog_mat");
}

void XUIMapPin::ShowRewardFromCommodity(std::string_view commodity)
{
    // "commodityCash:100" gives "commodityCash". Without a colon, find returns npos and the whole
    // text is the type.
    const std::string_view type = commodity.substr(0, commodity.find(':'));
    ShowReward(FormatCommodityAsText(commodity, false), GetCommodityAtlasSprite(type));
}

void XUIMapPin::ShowRewardAsStars(int starsWon, int starsTotal)
{
    ShowReward(FormatNumber(starsWon) + "/" + FormatNumber(starsTotal), "Star_Gold");
}

void XUIMapPin::ShowReward(const std::string& text, const std::string& sprite)
{
    uiTextBlockReward->SetText(text);
    ShowIcon(*uiImageReward, sprite);
    uiElementReward->SetVisibility(Visible);
}

void XUIMapPin::TrackMiniEvents(int mask)
{
    miniEvent.Track(mask);
}

// ---- In which state it is

void XUIMapPin::ShowLock(bool locked)
{
    isLocked = locked;
    uiImageLock->SetVisibility(locked ? Visible : Hidden);
}

void XUIMapPin::ShowCompleted(bool completed)
{
    isCompleted = completed;
    uiImageCompleted->SetVisibility(completed ? Visible : Hidden);
    ShowState();
}

void XUIMapPin::ShowGrayedOut(bool grayed)
{
    isGreyed = grayed;
    // Starts from the noted colours each time, so greying twice doesn't fade them further.
    for (std::size_t i = 0; i < originalColours.size(); ++i)
        SafeUI::SetColourGeneric(colorElements[i], grayed ? Gray(originalColours[i]) : originalColours[i]);
    // Ungreying doesn't bring the bar back; that takes another ShowProgress.
    if (grayed)
        CollapseProgress();
    ShowState();
}

void XUIMapPin::ShowHighlighted(bool highlighted)
{
    isHighlighted = highlighted;
    ShowState();
}

void XUIMapPin::ShowState() const
{
    // Greying wins over highlighting, but the flag stays, so the highlight returns with the
    // colours.
    const bool isChosen = isHighlighted && !isGreyed;
    uiElementHighlight->SetVisibility(isChosen ? Visible : Hidden);
    uiRotate3D->speedZ = !isChosen ? 0 : isCompleted ? 0.4f : 0.8f;
}

void XUIMapPin::ShowBossReveal(float delay)
{
    // Hidden at once, so HasAppeared is false until Reveal ends.
    GetUI().SetVisibility(Hidden);
    StartRoutine(Reveal(delay));
}

Task<> XUIMapPin::Reveal(float delay)
{
    const auto wait = [](float seconds) -> Task<> {
        while (seconds > 0) {
            co_await NextFrame{};
            // Frames with an open dialog don't count.
            if (!UIRoot::IsModalActive())
                seconds -= Time::delta;
        }
    };
    co_await wait(delay);
    uiElementBossActive->SetVisibility(Visible);
    Sound::Play("Hud/NewBossAvailable");
    constexpr float soundFirst = 0.4f;
    co_await wait(soundFirst);
    GetUI().SetVisibility(Visible);
}

#include "frontend/map/XUIMapPin.described.h"
