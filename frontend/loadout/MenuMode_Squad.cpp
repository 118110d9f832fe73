/*
 * Shows the squad's cards in groups and starts the lesson on equipping a second one. GetGroupNames
 * is the one source for the groups: DescribeCards makes a group of each name, FindGroupOf puts
 * each card into one of them, and GetGroupOrder moves the one for the current missions to the
 * front. Update looks for a card to teach with until it has one, and Begin forgets it again for
 * the next visit.
 */
#include "frontend/loadout/MenuMode_Squad.h"

#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/StringHelper.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/text/TextManager.h"

namespace
{

const MenuModeRegistration<MenuMode_Squad> registration(MenuModes::squad);

// These names also end the keys of the headers, as in "TX_LOADOUT_Squad_GroupName_Arena", so a new
// spelling needs new texts.
constexpr const char* campaign = "Campaign";
constexpr const char* arena = "Arena";
constexpr const char* pvp = "PvP";
constexpr const char* locked = "Locked"; ///< those whom he can't get in the regions that he knows

/// In their usual order.
std::vector<std::string> GetGroupNames()
{
    std::vector<std::string> names{campaign, arena, pvp};
    for (const std::string_view theme : ThemeManager::GetSquadGroupNames())
        names.emplace_back(theme);
    names.emplace_back(locked);
    return names;
}

std::string FindGroupOf(const EquippableBaseCardDefinition& base, bool isOwned)
{
    const std::string& wanted = static_cast<const SquadCardDefinition&>(base).uiGroup;
    // Without a group the card is in none, even if the player owns it.
    if (wanted.empty())
        return {};
    // Ignores case but returns the name as GetGroupNames spells it, since the groups are made with
    // that: "arena" gives "Arena". Campaign and Locked are passed over, as the last line decides
    // between those two.
    for (const std::string& name : GetGroupNames())
        if (name != locked && name != campaign && StringHelper::EqualsIgnoreCase(name, wanted))
            return name;
    // Also takes names that match no group. A card of the campaign that he lacks is under Locked
    // while its region is closed, and under Campaign as soon as he owns it.
    return !isOwned && EquippableBaseCardDefinition::GetIsRegionLocked(&base) ? locked : campaign;
}

// Looks the screen up at each request, as this object exists before the screen does and after it
// has gone. Without the screen the place has no element.
const TutorialTarget equipSquad("equipSquad", [](const TutorialTarget::Request&) -> TutorialPlace {
    const auto* screen = MenuController::RawLogicMode<MenuMode_Squad>();
    return {screen ? screen->GetButtonOfLesson() : nullptr, FocusOrientation::TopLeft};
});

} // namespace

void XUIPanelSquadSlot::Connect(int newSlot, Handlers newHandlers)
{
    XUILoadoutSlot::Connect(newSlot, std::move(newHandlers));
    // Slot 0 is the player's own, the other one his partner's.
    uiTextBlockTitle->SetText(TextManager::Msg(newSlot == 0 ? "TX_LOADOUT_SquadSlot_Player" : "TX_LOADOUT_SquadSlot_Partner"));
}

MenuMode_Squad::MenuMode_Squad()
    : LoadoutScreen({.cardType = CardStore::SquadCardType,
                     .slotCount = 2,
                     .title = "TX_WEAPON_Button_Squad",
                     .spentOn = "SquadUpgrade",
                     .lessons = {"equipSquad", "equipSquad2"}})
{
}

// The first slot that holds a card, which is the second slot if the first is empty. Null when the
// screen isn't there or no slot is filled. The element belongs to the screen, so it should not be
// kept.
UIElement* MenuMode_Squad::GetPlayerCardElement()
{
    if (const auto* screen = MenuController::RawLogicMode<MenuMode_Squad>())
        for (const auto* slot : screen->elements.uiElementActive->GetSceneObject().GetComponentsInChildren<XUILoadoutSlot>())
            if (slot->GetCard())
                return &slot->GetUIElement();
    return nullptr;
}

void MenuMode_Squad::Begin(int prevMode)
{
    LoadoutScreen::Begin(prevMode);
    // Lets Update start the lesson anew on this visit, if it's still not complete.
    cardOfLesson = nullptr;
}

void MenuMode_Squad::Update()
{
    LoadoutScreen::Update();
    TutorialManager* lessons = TutorialManager::NullableInstance();
    // Runs at every update, so the card once found keeps the lesson from starting twice in a
    // visit. Without a type of mission there are no slots to put a card into.
    if (cardOfLesson || !lessons || GetMissionType().empty() || lessons->IsComplete("equipSquad2") || !lessons->GetData("equipSquad2"))
        return;
    cardOfLesson = FindCardToEquip();
    // Nothing is remembered in this case, so the next update searches again.
    if (!cardOfLesson)
        return;
    lessons->StartTutorial("equipSquad2");
    // The button of a card exists only while its thumbnail is in view, so the list jumps there at
    // once.
    FocusOnCard(cardOfLesson->iID, {.immediate = true, .cancelScroll = true, .forceRight = true});
}

std::string_view MenuMode_Squad::GetTutorialState() const
{
    return SocialServices::isSocialOpen() ? "sideTab" : "squad";
}

std::vector<std::string> MenuMode_Squad::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Squad.prefab"};
}

// Each group's name must be one that FindGroupOf can return, which is why both take them from
// GetGroupNames. Unlike the perks, these groups have headers.
XUILoadoutCards::Settings MenuMode_Squad::DescribeCards()
{
    const MetaConsts& constants = *MetaConstsManager::metaConsts;
    XUILoadoutCards::Settings settings{.cardType = CardStore::SquadCardType,
                                       .showHeaders = true,
                                       .preferenceKey = "UI_Squad_CardGroupSortCriteria",
                                       .sortFields = constants.squadCardGroupSortFields,
                                       .hidden = constants.squadHiddenCards,
                                       .findGroup = Bind(&FindGroupOf)};
    for (const std::string& name : GetGroupNames())
        settings.groups.push_back({.groupName = name,
                                   .headerText = TextManager::Msg("TX_LOADOUT_Squad_GroupName_" + name),
                                   .createCard = Bind(&CreateCard<XUIMiniCardV2>),
                                   .cardWidth = 200});
    return settings;
}

std::vector<std::string> MenuMode_Squad::GetGroupOrder() const
{
    const std::string& type = GetMissionType();
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(type);
    const std::string_view first = type == MissionWords::arenaMissionType  ? arena
                                   : type == MissionWords::pvpMissionType  ? pvp
                                   : theme != ThemeManager::Theme::Unknown ? ThemeManager::GetSquadGroupName(theme)
                                                                           : campaign;
    std::vector<std::string> names = GetGroupNames();
    // Moves one name to the front and keeps the others in order: for PvP, "Campaign, Arena, PvP"
    // becomes "PvP, Campaign, Arena", and Locked stays last. For the campaign nothing moves. The
    // name has to be in the list, as the range ends one past it; a theme's group must therefore be
    // among GetSquadGroupNames.
    std::rotate(names.begin(), std::ranges::find(names, first), std::ranges::find(names, first) + 1);
    return names;
}

#include "frontend/loadout/MenuMode_Squad.described.h"
