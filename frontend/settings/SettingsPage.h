// SettingsPage.h: the base of the pages of the options. A page lies on the list that shows its rows.
//
// The template of each dialog has the rows that the dialog wants. Such a row shows while its own rule allows it.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIScrollViewer;
class XUIOptionPanelBase;
class XUIOptionPanelButton;
class XUIOptionPanelButtonRibbon;
class XUIOptionPanelCyclic;
class XUIOptionPanelRadioButton;
class XUIOptionPanelSlider;
class XUIOptionPanelToggle;

class SettingsPage : public Widget
{
    REFLECTED_OBJECT(SettingsPage)

public:
    /// Whether it's of any use to the player now.
    virtual bool IsOffered() const { return true; }
    /// Fills all rows with what holds now.
    virtual void Populate() {}
    void SetActive(bool isActive);

protected:
    void WhenBound() override;
    /// Applies the rules of its rows. What the player does on one page may concern another one, so each page does it whenever it comes up.
    virtual void ShowRows() {}

    UIScrollViewer& GetList() const;

    // These ignore rows that the template lacks.

    static void Show(XUIOptionPanelBase* row, bool isShown);
    template<class Row, class... Arguments>
    static void Fill(const Ref<Row>& row, Arguments&&... arguments)
    {
        if (row)
            row->Populate(std::forward<Arguments>(arguments)...);
    }
};
