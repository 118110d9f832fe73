// XUIOptionPanelBase.h: the base of the rows of which settings and many lists consist.
//
// A page makes or finds its rows, fills them by Populate, and lets them listen while it shows. It can fill them before anybody sees them.
// Labels are texts, not keys. Rows with a value know whether the player has changed it, until Bake or Revert.
#pragma once

#include "server/MetaID.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class XUIButtonHelper;

class XUIOptionPanelBase : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIOptionPanelBase)

public:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    UIElement::VisibilityType GetVisibility() const { return GetUI().GetVisibility(); }
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI().SetVisibility(visibility); }
    /// Whether it takes the whole width of a page that has two columns.
    virtual bool GetLayoutUsesFullWidth() const { return false; }

    /// Each button gets its index as user data.
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    // Whatever its owner wants to know again.
    TRANSIENT MetaID UserData_MetaID;
    TRANSIENT std::int32_t UserData_Int = 0;
    TRANSIENT std::int64_t UserData_Long = 0;

protected:
    /// Those that listen while the row shows. Some may be null.
    virtual std::vector<XUIButtonHelper*> GetButtons() const { return {}; }

    static void ShowIcon(UIImage* icon, const std::string& spriteName);
};

/// What the player changes in a row.
template<class T>
struct OptionValue {
    void Begin(T value) { original = active = value; }
    bool HasChanged() const { return active != original; }
    void Bake() { original = active; }
    void Revert() { active = original; }

    T original{};
    T active{};
};
