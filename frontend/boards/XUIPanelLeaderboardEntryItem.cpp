/*
 * Fills one row of a leaderboard from a Place. Populate stores the place before anything else,
 * since the Show methods, the menu and the disbanded test read it from there. By category either
 * ShowPlayer or ShowCartel runs, and that one decides isHighlighted, which SetSelected and
 * GetMenuSubject use afterwards. ShowTime, PopulateCommodityInfo and CompressCommodityWidth adjust
 * a row that is already populated, so they come after Populate, which clears the info line and may
 * fix the width again.
 */
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"

#include "engine/NumberText.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/PlayerMenu.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIProfileIcon.h"

namespace
{

using VisibilityType = UIElement::VisibilityType;

constexpr float commodityWidth = 140;
constexpr int spacerHeight = 60;
// Out of 255, so just short of opaque. The background takes the same value as a fraction, about
// 0.996.
constexpr std::uint8_t alpha = 254;
// Index 0 is for place 1. The length of this array also decides how many places get a coloured
// border.
constexpr std::array positionColours{detail::Rgb(0xF8BE02, alpha), detail::Rgb(0x8692AA, alpha), detail::Rgb(0x995B46, alpha)};

void Show(UIElement* element, bool isVisible)
{
    SafeUI::SetVisibility(element, isVisible ? VisibilityType::Visible : VisibilityType::Collapsed);
}

/// A time as texts tell it.
struct Units {
    // Splits a span into days and the rest of a day: 1 day and 02:03:04 gives 1, 2, 3 and 4.
    // Because floor rounds down, the rest isn't negative even for a negative span: minus one hour
    // becomes day -1 and 23 hours.
    explicit Units(ServerTime::Span time)
    {
        using namespace std::chrono;
        days = floor<std::chrono::days>(time).count();
        // Whole days come off first, as hh_mm_ss doesn't wrap its hours at 24.
        const hh_mm_ss rest(time - floor<std::chrono::days>(time));
        hours = rest.hours().count();
        minutes = rest.minutes().count();
        seconds = rest.seconds().count();
        milliseconds = rest.subseconds().count();
    }
    std::int64_t days, hours, minutes, seconds, milliseconds;
};

} // namespace

// Both templates serve this one class, so the refs marked SafeUIAttribute are tested or handed to
// SafeUI before use. The row comes back unpopulated.
XUIPanelLeaderboardEntryItem* XUIPanelLeaderboardEntryItem::Create(UIPanel& uiParent, bool miniVersion)
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    const SceneObject* prefab = !prefabs      ? nullptr
                                : miniVersion ? prefabs->prefabPanelLeaderboardEntryItemMini.Get()
                                              : prefabs->prefabPanelLeaderboardEntryItem.Get();
    if (!prefab)
        return nullptr;
    auto& row = Make<XUIPanelLeaderboardEntryItem>(*prefab, uiParent.GetTransform());
    uiParent.AddChild(row.GetSceneObject().GetComponent<UIElement>());
    return &row;
}

void XUIPanelLeaderboardEntryItem::WhenBound()
{
    // Looks up onClick at the time of the click, so it's bound once and a later Populate can swap
    // the callback. Without a callback the click does nothing. The row's button and the player
    // info share it.
    const auto click = Bind(this, [](XUIPanelLeaderboardEntryItem& self) {
        if (self.onClick)
            self.onClick(self);
    });
    buttonPanel->WhenClicked(click);
    if (playerInfoUI)
        playerInfoUI->SetAction(click);
    if (buttonMenu)
        buttonMenu->WhenClicked(Bind<&XUIPanelLeaderboardEntryItem::ShowMenu>(this));
}

void XUIPanelLeaderboardEntryItem::Populate(Place newPlace, Callback<void(XUIPanelLeaderboardEntryItem&)> newOnClick)
{
    // A row can be populated again with another place. What an earlier place may have hidden,
    // highlighted or selected is therefore set anew below, not just switched on.
    place = std::move(newPlace);
    onClick = std::move(newOnClick);
    if (const UIColourContainerChat* colours = GetChatColourScheme()) {
        const UIColourContainerChatType& type = colours->typeDefault;
        // Stripes the rows: places 1 and 3 take the alternative colour, place 2 the plain one.
        // Without a colour scheme the background stays as it is.
        SetBackgroundColour(SetAlpha(place.position % 2 == 0 ? type.colourForeground : type.colourForegroundAlt, alpha / 255.f));
    }
    ShowPosition();
    ShowCommodity();
    if (place.category == LeaderboardCategory::Cartel)
        ShowCartel();
    else
        ShowPlayer();
    // Has to follow ShowPlayer or ShowCartel, which have just settled isHighlighted. It also drops
    // a selection left from the place shown before.
    SetSelected(false);
    Show(buttonMenu ? buttonMenu->GetSceneObject().GetComponent<UIElement>() : nullptr, place.showMenu);
    // With showMenu set but nothing to offer for this subject, the button stays visible and is
    // disabled. The subject depends on isHighlighted too, so this can't move up.
    if (buttonMenu)
        buttonMenu->EnableButton(place.showMenu && HasPlayerMenu(GetMenuSubject()));
    GetSceneObject().GetComponent<UIElement>()->SetMargin({.top = place.addSpacer ? spacerHeight : 0});
}

void XUIPanelLeaderboardEntryItem::ShowPosition()
{
    uiTextBlockPosition->SetText(TextManager::Msg("TX_LEADERBOARD_Item_Position", {{"<VALUE>", FormatNumberPadded(place.position, 2)}}));
    // Place 1 gives index 0. Place 0 wraps round to the largest size_t, so it fails the size test
    // just as place 4 does with index 3.
    const auto index = static_cast<std::size_t>(place.position) - 1;
    const bool isColoured = index < positionColours.size();
    if (isColoured)
        uiBorderPosition->SetVertexColour(positionColours[index]);
    uiBorderPosition->SetVisibility(isColoured ? VisibilityType::Visible : VisibilityType::Hidden);
}

void XUIPanelLeaderboardEntryItem::ShowCommodity()
{
    uiTextBlockCommodity->SetText(FormatNumber(place.slot.value));
    // Clears what ShowTime or a caller wrote for an earlier place and gives the value both rows of
    // the layout.
    PopulateCommodityInfo("");
    using enum LeaderboardEventType;
    // For these two types commodityType itself is handed over as the source of the picture. For
    // the others a sprite is looked up by commodity, theme and event type.
    if (place.eventType == HiddenTarget || place.eventType == PointsTarget)
        imageCommodity->Show(place.commodityType, "XUIPanelLeaderboardEntryItem:CommodityImage");
    else
        imageCommodity->ShowSprite(GetCommodityAtlasSprite(place.commodityType, {.theme = place.theme, .eventType = place.eventType}));
    if (UIImage* image = imageCommodity->GetImage())
        image->SetVertexColour(GetCommodityImageColour(place.commodityType, true, false));
    // Also undoes an earlier CompressCommodityWidth. With setCommodityWidth off, the width is left
    // alone.
    if (setCommodityWidth)
        uiElementCommodity->SetWidth(commodityWidth);
}

void XUIPanelLeaderboardEntryItem::ShowPlayer()
{
    const MetaLBSlot& slot = place.slot;
    // Text blocks read tags, such as the clock icon in ShowTime, so a name is escaped to be shown
    // as it's written. The block is filled even where playerInfoUI takes its place and it's
    // collapsed.
    uiTextBlockName->SetText(UITextBlock::EscapeTags(slot.name.text, true));
    Show(uiTextBlockName, !playerInfoUI);
    Show(uiTextBlockMembers, false);
    if (playerInfoUI) {
        const bool hasCartel = !slot.cartelName.text.empty();
        playerInfoUI->Populate(
            {.name = slot.name.text,
             .cartel = hasCartel ? PlayerCartel{PlayerCartel::State::Known, slot.cartelName.text, slot.cartelIcon} : PlayerCartel(),
             .league = slot.league,
             .xp = slot.xp});
        // ShowCartel switches this off, so a row that turns from a cartel into a player needs it
        // back on.
        playerInfoUI->GetSceneObject().SetActive(true);
    }
    if (profileIcon) {
        profileIcon->Show(slot.headPack);
        profileIcon->SetVisibility(VisibilityType::Visible);
    }
    ShowCartelIcon(true);
    // The validity test keeps a slot without an ID from matching a player whose own ID is unset
    // too.
    isHighlighted = slot.profileID.Valid() && slot.profileID == ProfileManager::Instance()->GetAnalID();
}

bool XUIPanelLeaderboardEntryItem::GetIsDisbanded() const
{
    // Either sign is enough: no members, or no name. Rows of the other categories don't count as
    // disbanded, even if the player has no cartel.
    return place.category == LeaderboardCategory::Cartel && (place.slot.numMembers == 0 || place.slot.cartelName.text.empty());
}

void XUIPanelLeaderboardEntryItem::ShowCartel()
{
    const MetaLBSlot& slot = place.slot;
    const std::string& name = slot.cartelName.text;
    uiTextBlockName->SetText(name.empty() ? TextManager::Msg("TX_CARTEL_Disbanded") : UITextBlock::EscapeTags(name, true));
    Show(uiTextBlockName, true);
    // Members of the most allowed: 12 with a limit of 50 reads 12/50.
    SafeUI::SetText(uiTextBlockMembers,
                    fmt::format("{}/{}", FormatNumber(slot.numMembers), FormatNumber(MetaConstsManager::metaConsts->cartelMaxMembers)));
    Show(uiTextBlockMembers, true);
    if (playerInfoUI)
        playerInfoUI->GetSceneObject().SetActive(false);
    if (profileIcon)
        profileIcon->SetVisibility(VisibilityType::Collapsed);
    ShowCartelIcon(true);
    // On cartel boards slot.profileID holds the cartel's ID, not a player's, so it's compared with
    // the cartel of the player's profile.
    isHighlighted = slot.profileID.Valid() && slot.profileID == ProfileManager::Instance()->GetProfile().cartelUID;
}

void XUIPanelLeaderboardEntryItem::ShowCartelIcon(bool show)
{
    auto* emblem = uiElementCartelIcon ? uiElementCartelIcon->GetSceneObject().GetComponentInChildren<ICartelEmblem>(true) : nullptr;
    // Without a cartel name the emblem is told nullopt instead of the slot's icon number, and the
    // element still shows. If no emblem is found under the element, the element collapses whatever
    // was asked for.
    if (emblem && show)
        emblem->ShowEmblem(place.slot.cartelName.text.empty() ? std::nullopt : std::optional<std::int64_t>(place.slot.cartelIcon));
    else if (emblem)
        emblem->HideEmblem();
    Show(uiElementCartelIcon, show && emblem);
}

// ---- Its state

void XUIPanelLeaderboardEntryItem::SetSelected(bool isSelected)
{
    // The glow follows isHighlighted alone. The argument only decides the other mark, and the glow
    // wins over it.
    SafeUI::SetActive(uiElementGlow, isHighlighted);
    SafeUI::SetActive(uiElementSelected, isSelected && !isHighlighted);
}

void XUIPanelLeaderboardEntryItem::SetBackgroundColour(Color colour)
{
    uiBorderBackground->SetVertexColour(colour);
}

void XUIPanelLeaderboardEntryItem::CompressCommodityWidth()
{
    // NaN stands for no fixed width, in place of the one that ShowCommodity set.
    uiElementCommodity->SetWidth(NAN);
}

void XUIPanelLeaderboardEntryItem::PopulateCommodityInfo(const std::string& text)
{
    // Without a text the value spans both rows; with one it keeps to the first and leaves the
    // second free.
    uiElementCommodityLayout->SetRowSpan(text.empty() ? 2 : 1);
    uiTextBlockCommodityInfo->SetText(text);
}

void XUIPanelLeaderboardEntryItem::ShowTime(ServerTime timeThis, ServerTime timePrevious, ServerTime timeBase)
{
    // Both spans count from timeBase, so they can be compared unit by unit. A finer unit is added
    // only while all coarser ones equal those of the row above. With 1 day 2 h 5 min here and 1
    // day 2 h 3 min above, the text has days, hours and 5 minutes, then stops, since the minutes
    // already differ.
    const Units own(timeThis.Time() - timeBase.Time());
    const Units previous(timePrevious.Time() - timeBase.Time());
    std::string text = "<?MET_Icon_Clock:c> +";
    // Leaves out units that are zero, so a gap under a day starts with hours or less. Each unit
    // brings a space after it.
    const auto add = [&text](const char* unit, std::string_view token, std::int64_t value) {
        if (value > 0)
            text += TextManager::Msg(fmt::format("TX_TIME_RemainingShort_{}", unit), {{token, ToText(value)}}) + " ";
    };
    add("Days", "<DAYS>", own.days);
    if (own.days == previous.days) {
        add("Hours", "<HOURS>", own.hours);
        if (own.hours == previous.hours) {
            add("Mins", "<MINS>", own.minutes);
            if (own.minutes == previous.minutes) {
                // Fractions appear only if even the seconds agree: 4 seconds with 5 in
                // milliseconds reads 4.005, but just 4 when the row above has 3. Seconds are
                // written even when zero, so a full tie with the base reads 0.000.
                const bool isSameSecond = own.seconds == previous.seconds;
                const std::string seconds = isSameSecond ? fmt::format("{}.{:03}", own.seconds, own.milliseconds) : ToText(own.seconds);
                text += TextManager::Msg("TX_TIME_RemainingShort_Secs", {{"<SECS>", seconds}});
            }
        }
    }
    // Drops the space after the last unit, which stays when the text ends before the seconds.
    text.erase(text.find_last_not_of(' ') + 1);
    PopulateCommodityInfo(text);
}

// ---- What can be done with him

PlayerMenuSubject XUIPanelLeaderboardEntryItem::GetMenuSubject() const
{
    const MetaLBSlot& slot = place.slot;
    if (place.category != LeaderboardCategory::Cartel)
        return {
            .player = slot.profileID, .cartel = slot.cartelID, .name = slot.name.text, .view = place.playerDataType, .theme = place.theme};
    // For a cartel, slot.profileID is the cartel's ID. The player's own cartel and a disbanded one
    // get an empty ID instead, so the subject names no cartel to act on.
    const bool isOffered = !isHighlighted && !GetIsDisbanded();
    return {.cartel = isOffered ? slot.profileID : MetaID(), .name = slot.cartelName.text};
}

void XUIPanelLeaderboardEntryItem::ShowMenu()
{
    // This is public and can be called without a touch, so it checks for itself that Populate left
    // the button enabled.
    if (buttonMenu && buttonMenu->IsEnabled())
        ShowPlayerMenu(GetMenuSubject(), *buttonMenu->GetSceneObject().GetComponent<UIElement>(),
                       *GetSceneObject().GetComponent<UIElement>());
}

#include "frontend/boards/XUIPanelLeaderboardEntryItem.described.h"
