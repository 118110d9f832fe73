// XUISalesInfoStat.h: a row that tells one number of a weapon or a skin.
#pragma once

#include "frontend/cards/CardPreview.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

struct WeaponCardDefinition;
enum class WeaponStatID : std::int32_t;

/// It stands on a UIGrid of two columns or more.
class XUISalesInfoStat final : public Widget
{
    REFLECTED_OBJECT(XUISalesInfoStat)

public:
    /// As the player has it, or all that it can be: "100-250m".
    void PopulateStat(const WeaponCardDefinition& def, WeaponStatID statID, CardPreview::UpgradeState upgradeState) const;
    /// A statistic such as "RateOfFire", some of which have an icon. The value may have colours: see UIPalette::Expand.
    void PopulateStat(const std::string& name, const std::string& value) const;
    /// Texts that are shown as they are.
    void PopulateStatRaw(const std::string& name, const std::string& value) const { Show(name, value, ""); }
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<UITextBlock> uiTextBlockStatName;
    Ref<UITextBlock> uiTextBlockStatValue;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageStatIcon;

private:
    void Show(const std::string& name, const std::string& value, const std::string& sprite) const;
};
