/*
 * Fills a page with generated cards in three groups and lets the user drag them into slots. The
 * grouped list creates its cards through MakeCard and calls back into the page: a click goes to
 * Touch, a long click to Drag. Both paths end in PutIntoSlot, which redraws the slot and tells the
 * list which cards the slots now hold. A card's text and picture path are set first, and its
 * picture is loaded only when LoadImage is called. The list must be bound before groups are added
 * and populated.
 */
#include "exhibits/widgets/GalleryCards.h"

#include "engine/Assets.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

using Payload = XUIGroupedCardListBase::UIActionPayload;

namespace
{

constexpr std::array pictures{"Harbour", "Heights"};

class GalleryCardGroup final : public UICardGroup
{
public:
    using UICardGroup::UICardGroup;

protected:
    // Passes over items whose metaCard is null, such as those known only by a friendly ID, since
    // they have no level to sort by.
    std::vector<ItemSortData> GetSortValues(const Items& items) const override
    {
        std::vector<ItemSortData> values;
        for (const SharedItem& item : items)
            if (item->metaCard)
                values.push_back({.level = std::int32_t(item->metaCard->value), .name = item->metaCard->fID});
        return values;
    }
};

XUIMiniCardBase& MakeCard(Transform& parent)
{
    return Widget::Make<GalleryCard>(*Assets::Load<SceneObject>("templates/gallery/Card.json"), parent);
}

// Picks the picture by remainder, so neighbours alternate: 12 gives "Harbour_12" and 13 gives
// "Heights_13". GalleryCard::Show relies on the part before the underscore being the name of a
// material.
std::string MakeFriendlyID(int number)
{
    return fmt::format("{}_{}", pictures[std::size_t(number) % pictures.size()], number);
}

// Makes cards for the numbers from first up to, but not including, first + count. Ranges that
// don't overlap therefore give distinct IDs.
SharedCards MakeCards(int first, int count)
{
    SharedCards made;
    for (int i = first; i < first + count; ++i) {
        MetaCard card;
        card.fID = MakeFriendlyID(i);
        card.iID = MetaID(fmt::format("gallery{}", i));
        // The product is taken modulo 50 before 1 is added, so levels run from 1 to 50 in a
        // scattered order: i = 3 gives 111 % 50 + 1 = 12.
        card.value = 1 + i * 37 % 50;
        made.push_back(std::make_shared<const MetaCard>(std::move(card)));
    }
    return made;
}

} // namespace

// ---- A card

void GalleryCard::Connect(float width, const Actions& actions) const
{
    auto& button = GetSceneObject().RequireComponent<UIButton>();
    button.SetWidth(width);
    // The width serves as height too, which keeps the card square.
    button.SetHeight(width);
    // A negative time leaves the button's own long click time as it is.
    if (actions.longClickTime >= 0)
        button.longClickTime = actions.longClickTime;
    auto& helper = GetSceneObject().RequireComponent<XUIButtonHelper>();
    helper.SetEventHandler(actions.onClick);
    helper.SetLongEventHandler(actions.onLongClick);
    helper.InstallEventHandlers();
    button.onPressureTouchEvent.Add(actions.onPressureTouch);
}

// Sets the texts but only remembers the path of the picture; LoadImage must follow to bring it up.
// "Harbour_12" becomes the path "materials/Harbour" and the name "Harbour 12".
void GalleryCard::Show(const std::string& friendlyID, const std::string& value)
{
    // Without an underscore, find returns npos and substr keeps the whole ID. An empty ID gives an
    // empty path rather than the bare folder.
    picture = friendlyID.empty() ? "" : "materials/" + friendlyID.substr(0, friendlyID.find('_'));
    std::string name = friendlyID;
    std::ranges::replace(name, '_', ' ');
    uiTextBlockName->SetText(name);
    uiTextBlockValue->SetText(value);
}

void GalleryCard::Setup(const std::string& friendlyID, float width, const Actions& actions)
{
    Connect(width, actions);
    // With no card here, GetMetaCard returns null, and Drag refuses items without a card.
    metaCard = nullptr;
    Show(friendlyID, "not yet yours");
}

void GalleryCard::Setup(const SharedCard& card, float width, const Actions& actions)
{
    Connect(width, actions);
    // A null card is fine here: the page sets up its slots that way, and Populate then blanks the
    // texts.
    Populate(card, true);
}

void GalleryCard::SetupAsIcon(const std::string& sprite, float width, const Action& onClick)
{
    Connect(width, {.onClick = onClick});
    // The empty ID clears the name and the path, because the picture comes straight from an atlas
    // and not through the image loader.
    Show("", "Remove all");
    uiImageCard->SetType(UIImage::ImageType::Atlas);
    uiImageCard->SetStretch(UIContent::Stretch::Uniform);
    uiImageCard->SetAtlas(UIAtlas::FindWithSprite(sprite));
    uiImageCard->SetAtlasSprite(sprite);
}

// Also serves slots and the ghost, which get new cards without going through Setup, so their
// handlers and size stay as they were. A null card clears everything shown.
void GalleryCard::Populate(const SharedCard& card, bool /*showMax*/)
{
    metaCard = card;
    Show(card ? card->fID : "", card ? fmt::format("Level {}", card->value) : "");
}

void GalleryCard::LoadImage()
{
    imageLoader.Bind(uiImageCard, true);
    imageLoader.LoadFromPath(picture);
}

void GalleryCard::BeginFadeIn(float duration, const Callback<void()>& onEnd)
{
    auto& fader = GetSceneObject().RequireComponent<UIFader>();
    fader.BeginFade(EasingFunctions::EaseType::Linear, 0, 1, duration, 0);
    fader.OnComplete(onEnd);
}

// ---- The page

Task<> GalleryPageCards::PopulateAsync()
{
    // Only the first call gets past this line, so groups, handlers and cards are added once. The
    // flag is set before any work, and Shutdown reads it too.
    if (std::exchange(isFilled, true))
        co_return;
    using enum XUIGroupedCardListBase::SortCriteria;
    cards.Bind(*uiScrollViewer, *uiStackPanel);
    const auto addGroup = [&](const std::string& name, const std::string& header) {
        const XUICardGroupPanel& panel = cards
                                             .AddGroup<GalleryCardGroup>({.groupName = name,
                                                                          .headerText = header,
                                                                          .staticAxisCount = 7,
                                                                          .createCard = Bind(&MakeCard),
                                                                          .sortCriteriaList = {Level, Name}})
                                             .GetPanel();
        panel.AllowToggleVisibility(true);
        // The missing group holds bare IDs without levels, so its sort button is hidden.
        panel.buttonSort->SetVisibility(name == "missing" ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
    };
    addGroup("team", "Team");
    addGroup("collection", "Collection");
    addGroup("missing", "Not yet yours");
    cards.SetClickCardHandler(Bind<&GalleryPageCards::Touch>(this));
    // The long click that starts a drag uses the delay of the drag component, so both agree on
    // when it begins.
    cards.SetLongClickCardHandler(Bind<&GalleryPageCards::Drag>(this), XUIObjectDragAndDrop::initiateDragClickDelay);

    std::vector<std::string> missing;
    // The three groups share the numbers 0 to 999 without overlap: 20 cards for the team, 680 for
    // the collection (20 to 699) and 300 missing ones (700 to 999).
    for (int i = 700; i < 1000; ++i)
        missing.push_back(MakeFriendlyID(i));
    cards.Populate({.cards = {{"team", MakeCards(0, 20)}, {"collection", MakeCards(20, 680)}},
                    .friendlyIDs = {{"missing", missing}},
                    .specials = {{"team", {XUIGroupedCardListBase::SpecialType::Remove}}}});

    // Every group is given the same first two slots as its active cards. The checked access throws
    // if the page has fewer than two.
    for (const std::shared_ptr<UICardGroup>& group : cards.GetGroups())
        group->activeCardUIs = {&slots.at(0)->GetUIElement(), &slots.at(1)->GetUIElement()};
    // Slots start empty, and a click on one empties it again. The index is captured by value
    // because the handler runs long after this loop.
    for (std::size_t i = 0; i < slots.size(); ++i)
        slots[i]->Setup(SharedCard(), 110,
                        {.onClick = Bind(this, [i](GalleryPageCards& self, UIControl&) { self.PutIntoSlot(i, nullptr); })});
}

// Drag turns scrolling off until its end callback runs. Leaving the page in the middle of a drag
// must therefore clean up and turn scrolling on here.
void GalleryPageCards::OnLoseFocus()
{
    ghost->GetSceneObject().RequireComponent<XUIObjectDragAndDrop>().CleanUp();
    cards.EnableVerticalScroll(true);
}

void GalleryPageCards::Shutdown()
{
    // Before the first PopulateAsync the list is not bound to anything, so there is nothing to
    // shut down.
    if (isFilled)
        cards.Shutdown();
}

void GalleryPageCards::Touch(const Payload& payload)
{
    const XUIGroupedCardListBase::Item& item = *payload.card;
    // The special item is the "Remove all" entry of the team; it empties each slot in turn.
    if (item.type == XUIGroupedCardListBase::CardItemType::Special)
        for (std::size_t i = 0; i < slots.size(); ++i)
            PutIntoSlot(i, nullptr);
    uiTextBlockTouched->SetText(item.metaCard ? item.metaCard->fID : item.friendlyID);
}

void GalleryPageCards::Drag(const Payload& payload)
{
    auto& drag = ghost->GetSceneObject().RequireComponent<XUIObjectDragAndDrop>();
    const SharedCard card = payload.card->metaCard;
    // Items without a card can't be dragged, and a second long click during a drag must not
    // replace the ghost or the drop targets.
    if (!card || drag.GetIsActive())
        return;
    ghost->Populate(card, true);
    ghost->LoadImage();
    // Otherwise the list could scroll under the finger while the ghost is being moved.
    cards.EnableVerticalScroll(false);
    std::vector<XUIObjectDragAndDrop::DropTarget> targets;
    for (std::size_t i = 0; i < slots.size(); ++i)
        targets.emplace_back(slots[i]->GetUIElement(), "slot", std::int32_t(i));
    drag.StartDrag(
        std::move(targets),
        Bind(this, [](GalleryPageCards& self, Vector2 position, const XUIObjectDragAndDrop::DropTarget*) { self.MoveGhost(position); }),
        Bind(this, [card](GalleryPageCards& self, const XUIObjectDragAndDrop::DropTarget* target) {
            self.cards.EnableVerticalScroll(true);
            // Without a target the drop changes no slot; scrolling has been restored either way.
            if (target)
                self.PutIntoSlot(std::size_t(target->userData), card);
        }));
}

// Turns a position on the screen into an offset within the page, with the ghost centred on it. For
// example, x = 500 with the page starting at 100 and a scalar of 2 gives 200; a ghost 110 wide
// then gets the offset 145.
void GalleryPageCards::MoveGhost(Vector2 position) const
{
    const auto& page = GetSceneObject().RequireComponent<UIElement>();
    UIElement& element = ghost->GetUIElement();
    const Vector2 place = (position - UIUtility::CalculateRenderRect2(page, true).GetMinimum()) / UIManager::GetDefinitionScalar();
    element.SetOffset(place - Vector2{element.GetWidth(), element.GetHeight()} / 2);
}

// The one place where slots change after setup. The index is not checked, so callers must pass one
// below slots.size().
void GalleryPageCards::PutIntoSlot(std::size_t slot, const SharedCard& card)
{
    slots[slot]->Populate(card, true);
    slots[slot]->LoadImage();
    // The list is rebuilt from all slots, not just the changed one, so a card that was replaced
    // drops out of it. An empty slot adds a default MetaID.
    std::vector<MetaID> hidden;
    for (const Ref<GalleryCard>& each : slots)
        hidden.push_back(each->GetMetaCard() ? each->GetMetaCard()->iID : MetaID());
    cards.SetSortAnimationHint(XUIGroupedCardListBase::AnimationHint::CollectionToActive);
    cards.RefreshHiddenCards(hidden);
}

#include "exhibits/widgets/GalleryCards.described.h"
