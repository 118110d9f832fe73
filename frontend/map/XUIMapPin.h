// XUIMapPin.h: a signpost on the map. It stands on a place of the region's model.
#pragma once

#include <optional>

#include "engine/Callback.h"
#include "frontend/map/MiniEventButton.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class Camera;
class UIButton;
class UIGrid;
class UIImage;
class UIRotate3D;
class UITextBlock;
class XUIButtonHelper;
class XUINotifyIcon;

/// On an element whose middle is put on the place.
class XUIMapPin final : public Widget
{
    REFLECTED_OBJECT(XUIMapPin)

public:
    /// Which of the server's boosts it may tell of. If several are on, the first one shows.
    enum MiniEventTracking {
        None = 0,
        ClanPointMult = 1,
        FreeChestMult = 2,
        PvPChestMult = 4,
        PvPTrophyMult = 8,
        ArenaCashMult = 16,
        NoEnergyCost_Arena = 32,
        NoEnergyCost_Campaign = 64,
        NoEnergyCost_Event = 128,
        NoEnergyCost_PvP = 256
    };
    static constexpr int meTracking_Arena = ClanPointMult | ArenaCashMult | NoEnergyCost_Arena;
    static constexpr int meTracking_PvP = ClanPointMult | PvPChestMult | PvPTrophyMult | NoEnergyCost_PvP;
    static constexpr int meTracking_Campaign = ClanPointMult | NoEnergyCost_Campaign;
    static constexpr int meTracking_Event = ClanPointMult | NoEnergyCost_Event;

    // ---- Where it stands

    /// Objects of the model's places have the name of the pin's object.
    void PlaceAt(Vector3 worldPosition) { place = worldPosition; }
    Vector3 GetPlace() const { return place; }
    /// How that camera sees the place. The scale is that of pins in the middle of the map: lower ones are larger.
    void Follow(const Camera& mapCamera, float scale);
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    // ---- What it says. Sprites and texts may be empty.

    /// All parts but the button.
    void HideAll();
    void ShowTitle(const std::string& text, const std::string& sprite = {});
    void ShowSubtitle(const std::string& text);
    void ShowProgress(std::int64_t value, std::int64_t total);
    void CollapseProgress();
    void ShowImage(const std::string& sprite);
    /// A material, without its ending.
    void LoadDynamicMaterial(const std::string& path);
    /// "commodityCash:100"
    void ShowRewardFromCommodity(std::string_view commodity);
    void ShowRewardAsStars(int starsWon, int starsTotal);
    void ShowReward(const std::string& text, const std::string& sprite);
    void TrackMiniEvents(int mask);

    // ---- In which state it is

    void ShowLock(bool locked);
    bool IsLocked() const { return isLocked; }
    void ShowCompleted(bool completed);
    void ShowGrayedOut(bool grayed);
    /// It's the one whose details are shown.
    void ShowHighlighted(bool highlighted);
    bool IsHighlighted() const { return isHighlighted; }
    /// It appears only after so many seconds, as a new one. Dialogs stop the clock.
    void ShowBossReveal(float delay);
    bool HasAppeared() const { return GetUI().GetVisibility() == UIElement::VisibilityType::Visible; }

    /// In each frame of the map.
    void DoUpdate() { miniEvent.Update(); }
    /// Gives back what it has loaded.
    void CleanUp() { imageLoaderPortrait.CleanUp(); }

    Ref<XUIButtonHelper> button;
    Ref<UIButton> uiButtonWords; ///< does what the other one does
    Ref<XUINotifyIcon> notifyIcon;
    Ref<UIElement> uiElementTitle;
    Ref<UIImage> uiImageTitle;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockSubTitle;
    Ref<UIElement> uiElementProgress;
    Ref<UITextBlock> uiTextBlockProgress;
    Ref<UIGrid> uiGridProgressLayout; ///< two columns, of which the first is what is done
    Ref<UIImage> uiImageMain;
    Ref<UIImage> uiImageLock;
    Ref<UIImage> uiImageCompleted;
    Ref<XUIButtonHelper> buttonMiniEvent;
    Ref<UIElement> uiElementReward;
    Ref<UIImage> uiImageReward;
    Ref<UITextBlock> uiTextBlockReward;
    Ref<UIElement> uiElementHighlight; ///< what only the chosen one has
    Ref<UIRotate3D> uiRotate3D;
    Ref<UIElement> uiElementBossActive;                                ///< tells that it's new
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colorElements; ///< what loses its colour when it's greyed

protected:
    void WhenBound() override;

private:
    /// Whether it's the chosen one, and its turning.
    void ShowState() const;
    Task<> Reveal(float delay);

    Vector3 place;
    bool isLocked = false;
    bool isCompleted = false;
    bool isGreyed = false;
    bool isHighlighted = false;
    XUIImageLoader imageLoaderPortrait;
    std::vector<Color> originalColours; ///< of colorElements
    MiniEventButton miniEvent;
};
