// XUIPanelArmoryStat.h: a tile for a part of a weapon: its stat, its level, and whether it's good enough.
#pragma once

#include "engine/Callback.h"
#include "missions/play/WeaponCriteria.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class XUIBuffedIcon;
class XUIButtonHelper;
class XUICountdown;
class XUIWeaponPartProgressBars;
struct WeaponPartCardDefinition;

class XUIPanelArmoryStat final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelArmoryStat)

public:
    using State = CriteriaPanelData::State;

    /// Its colours tell it.
    void ShowState(State newState);
    State GetState() const { return state; }
    void ShowDimmed(bool dimmed);

    void ShowTitle(const std::string& title) const;
    /// Now, and after an upgrade. If both are the same, there is only one. They may have colours: see UIPalette::Expand.
    void SetValues(const std::string& left, const std::string& right) const;
    /// The sign stands at that level; below 0 there is none.
    void ShowProgress(int level, int indicatorLevel) const;
    void HideProgress() const;
    /// Tells how long its upgrade takes, if one is under way. Null for none.
    void SetPartDef(const WeaponPartCardDefinition* part);
    const WeaponPartCardDefinition* GetPartDef() const { return partDef; }

    /// The text is only kept for the handler.
    void SetEventHandler(Callback<void(const std::string& userDataID)> handler, std::string newUserDataID);
    const std::string& GetUserData() const { return userDataID; }
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    /// Without its place in a list, or with it.
    void ShowPermanent(bool show) const;
    void ShowTemporary(bool show) const;
    XUIBuffedIcon* GetBuffedIcon() const { return uiBuffedIcon; }
    UIElement& GetUIElement() const { return *uiRoot; }
    UIElement* GetButtonElement() const;

    Ref<UIElement> uiRoot;
    Ref<XUIButtonHelper> buttonRectAction;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderOutline;
    Ref<UIBorder> uiBorderBackground;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<XUIWeaponPartProgressBars> progressBars;
    Ref<UITextBlock> uiTextBlockValueLeft;
    Ref<UITextBlock> uiTextBlockValueRight;
    Ref<UITextBlock> uiTextBlockValueMid;
    Ref<UIElement> uiElementTimer;
    Ref<XUICountdown> countdownUpgrade;
    MARKED(SafeUIAttribute) Ref<XUIBuffedIcon> uiBuffedIcon;

protected:
    void WhenBound() override;

private:
    void LetGo() override { onClick = {}; }
    void ShowDelivery();
    void Recolour() const;

    State state = State::Met;
    bool isDimmed = false;
    const WeaponPartCardDefinition* partDef = nullptr; ///< valid until the boot after the next
    Callback<void(const std::string& userDataID)> onClick;
    std::string userDataID;
};
