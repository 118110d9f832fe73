// XUIPanelWeaponStat.h: a row that tells a stat of a weapon, how far the part that changes it is upgraded, and how far it should be.
#pragma once

#include "engine/Callback.h"
#include "missions/play/WeaponCriteria.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

struct WeaponCardDefinition;
class XUIButtonHelper;

class XUIPanelWeaponStat final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelWeaponStat)

public:
    using State = CriteriaPanelData::State;

    /// The region is only kept for who asks. In an event, the damage of the weapon, if there is one, is called like the event's.
    void Show(const CriteriaPanelData& data, int newRegion, std::string_view missionType, const WeaponCardDefinition* weapon);
    void Collapse() const { GetUI().SetVisibility(UIElement::VisibilityType::Collapsed); }
    void Hide() const { GetUI().SetVisibility(UIElement::VisibilityType::Hidden); }
    /// The next level is on its way: its bar blinks.
    void SetIsUpgrading(bool value);

    void SetEventHandler(Callback<void(XUIPanelWeaponStat& row)> onClick) { onClickDel = std::move(onClick); }
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    /// What it shows.
    const CriteriaPanelData& GetCriteria() const { return criteria; }
    int GetRegion() const { return region; }
    bool GetIsRequired() const { return criteria.state == State::Required; }
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<XUIButtonHelper> button;
    Ref<UIImage> uiImageUpgrade;
    std::vector<Ref<UIBorder>> uiBorderProgressBars; ///< one for each level of the part
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockStatName;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ColourBars() const;

    Callback<void(XUIPanelWeaponStat& row)> onClickDel;
    CriteriaPanelData criteria;
    int region = -1;
    bool isUpgrading = false;
};
