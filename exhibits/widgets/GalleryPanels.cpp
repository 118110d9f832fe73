/*
 * Fills a page of panels, selectors and a changing list, and a second page of pictures. Most
 * widgets get their values once, in PopulateAsync, but the list gets its rows from ChangeList,
 * which runs on gaining focus and on each click of its button. Selection goes through Select and
 * SelectItem, both for the initial choice and for later events, so the two cases can't drift
 * apart.
 */
#include "exhibits/widgets/GalleryPanels.h"

#include "engine/Assets.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/motion/AnimateToTargetAdv.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/panels/XUIHeaderStrip.h"
#include "ui/widgets/panels/XUIPanelTypeA.h"
#include "ui/widgets/panels/XUIPanelTypeC.h"
#include "ui/widgets/panels/XUIPanelTypeD.h"
#include "ui/widgets/panels/XUISelectFirstScrollHelper.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

Task<> GalleryPagePanels::PopulateAsync()
{
    headerStrip->ShowName("Harbour");
    headerStrip->ShowType("Region");
    headerStrip->ShowNumber("12");
    headerStrip->ShowImage1(UIAtlas::FindWithSprite("Target"), "Target");
    headerStrip->ShowPrestigeImage(3);
    // Bound to the strip rather than the page, since the handler needs nothing else. The details
    // are faded out before they fade in again.
    headerStrip->ShowMenu(Bind(headerStrip.Get(), [](XUIHeaderStrip& strip) {
        strip.AlphaOutDetails();
        strip.FadeInDetails(true);
    }));

    // The index as text becomes each panel's id. It has to be set before Select("0") below, which
    // finds the first panel by comparing ids.
    for (std::size_t i = 0; i < panelsA.size(); ++i) {
        panelsA[i]->PopulateHeader(i == 0 ? "Left" : "Right", i > 0);
        panelsA[i]->SetUserDataID(std::to_string(i));
        panelsA[i]->SetEventHandler(Bind<&GalleryPagePanels::Select>(this));
        panelsA[i]->InstallEventHandlers();
    }
    Select("0");
    for (std::size_t i = 0; i < panelsC.size(); ++i) {
        XUIPanelTypeC& panel = *panelsC[i];
        panel.Populate(i == 0 ? "Harbour" : "Heights", 1200, 400);
        panel.ShowImage(i == 0 ? "materials/Harbour" : "materials/Heights");
        panel.ShowSelected(i == 0);
        panel.ShowLocked(i > 0);
    }
    // The first two panels are open and the rest locked; text and last argument use the same test,
    // so they agree. The number starts at 2 for the first panel.
    for (std::size_t i = 0; i < panelsD.size(); ++i)
        panelsD[i]->Populate(i < 2 ? "Open" : "Locked", i == 0 ? "materials/Heights" : "materials/Harbour", int(i) + 2, UIPalette::cStB,
                             i < 2);

    const std::vector<std::string> items{"Pistol",  "Rifle",    "Shotgun", "Automatic", "Scanner",
                                         "Thermal", "Magazine", "Sights",  "Barrel",    "Ammunition"};
    selectorCentred->Initialise(items, {}, "Scanner");
    // Only this selector reports its choice. The direct SelectItem call that follows makes the
    // text block name the item from the start, without waiting for an event.
    selectorFirst->Initialise(items, Bind<&GalleryPagePanels::SelectItem>(this), "Rifle");
    SelectItem("Rifle");
    buttonChange->WhenClicked(Bind<&GalleryPagePanels::ChangeList>(this));
    co_return;
}

void GalleryPagePanels::OnGainFocus()
{
    ChangeList();
}

void GalleryPagePanels::Select(const std::string& id)
{
    // Every panel is told whether it matches, so the previous selection is cleared in the same
    // pass. An id that matches none leaves nothing selected.
    for (const Ref<XUIPanelTypeA>& panel : panelsA)
        panel->ShowSelected(panel->GetUserDataID() == id);
}

void GalleryPagePanels::SelectItem(const std::string& item)
{
    selectorFirst->SelectItem(item);
    uiTextBlockSelected->SetText(item);
}

/// One goes, one comes, and the others turn round.
void GalleryPagePanels::ChangeList()
{
    const std::vector<std::string> names{"Ada", "Ben", "Cem", "Dia", "Eva"};
    std::vector<std::string> present;
    // Takes four neighbouring names out of five, starting at round, so no name occurs twice. Round
    // 0 gives Ada, Ben, Cem, Dia; round 1 gives Ben, Cem, Dia, Eva, so Ada goes and Eva comes.
    for (std::size_t i = 0; i < 4; ++i)
        present.push_back(names[(i + std::size_t(round)) % names.size()]);
    // round goes up after the names are picked, and every second list is reversed: the second call
    // shows Eva, Dia, Cem, Ben.
    if (++round % 2 == 0)
        std::ranges::reverse(present);
    rows.Show<XUIOptionPanelText>(
        present, *uiStackPanelList, *Assets::Load<SceneObject>("templates/widgets/OptionText.json"),
        [](const std::string& name) { return name; },
        [](XUIOptionPanelText& row, const std::string& name) { row.Populate(name, "online"); });
}

Task<> GalleryPagePictures::PopulateAsync()
{
    // Three different forms of name, one for each source; a fourth source would make at() throw.
    constexpr std::array names{"Rifle", "materials/Harbour.json", "pictures/Poster.png"};
    for (std::size_t i = 0; i < sources.size(); ++i)
        sources[i]->Show(names.at(i), "gallery");
    buttonCollect->WhenClicked(Bind<&AnimateToTargetAdv::DoTween>(burst.Get()));
    co_return;
}

#include "exhibits/widgets/GalleryPanels.described.h"
