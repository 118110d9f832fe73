// XUIMissionWeaponMode_DetailsV4.h: the panel of the armoury about the weapon itself: what it is, its stats, and the chosen part, which the
// player upgrades here.
#pragma once

#include "frontend/armory/XUIArmoryPanel.h"
#include "frontend/cards/ExperienceHold.h"
#include "missions/play/WeaponCriteria.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

class UIGrid;
class WeaponPartMarker;
class XUIButtonHelper;
class XUIPartOptions;
class XUIWeaponHeader;

/// Whenever a part has a new level, however it came, that is celebrated. After that the player is led to the next part that isn't good
/// enough for his mission.
class XUIMissionWeaponMode_DetailsV4 final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIMissionWeaponMode_DetailsV4)

public:
    bool IsFor(const ArmoryView& view) const override { return !view.isAfterMission && view.panel != ArmoryPanel::Skins; }
    void Show(bool show) override;
    void Fill(const ArmoryView& view) override;
    void DoUpdate() override;
    void WhenLoaded(WeaponInstance& weapon) override;
    bool LetsDragsThrough() const override { return true; }
    void CleanUp() override;

    /// Of a type such as "barrel". Null if it has none.
    WeaponPartMarker* GetMarker(std::string_view partType) const;
    bool IsShowingUpgradeSequence() const { return celebration.has_value(); }

    Ref<XUIWeaponHeader> header;
    Ref<UIGrid> uiGridWeaponPartMarkers; ///< with a row for each
    Ref<SceneObject> prefabPartMarker;
    Ref<XUIPartOptions> partOptions;
    Ref<XUIButtonHelper> buttonUpgradeSequenceDismiss; ///< takes all touches meanwhile

protected:
    void WhenBound() override;

private:
    /// What the last fill showed of a part.
    struct Shown {
        std::int32_t level = 0;
        CriteriaPanelData::State state = {};
    };
    struct Celebration {
        std::string partType;
        bool wasLacking = false;
        MenuOverlay_TopStrip::Hold hint;
    };

    void HideMarkers() const;
    void OnClickMarker(const std::string& partType) const;
    void FillOptions(const ArmoryView& view) const;

    void UpgradePart(bool immediate);
    void FinishNow();
    /// Both ask the server. What came shows with the next fill.
    Task<> Upgrade(std::string partType, bool immediate);
    Task<> Finish(std::string partType);

    void Celebrate(const std::string& partType, bool wasLacking);
    void StopCelebration();
    /// The counter of his experience goes on, too.
    void DropCelebration();
    void EndCelebration();

    std::vector<Ref<WeaponPartMarker>> markers; ///< in the order of their rows
    const WeaponCardDefinition* shownWeapon = nullptr;
    Map<std::string, Shown> shownParts; ///< by their types
    std::optional<Celebration> celebration;
    std::string metPart; ///< that was just made good enough
    std::unique_ptr<ExperienceHold> experienceHold;
    TaskHandle request;
};
