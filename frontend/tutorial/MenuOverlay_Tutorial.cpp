/*
 * Draws the current prompt over the menus or the mission, and limits touches to its target. In
 * each frame it looks for the first target that can be touched; that result decides the allowed
 * element, the layer of the root, the message and the finger, in this order. The search reads what
 * the frame before has left, such as the allowed element and the targets found, so it has to run
 * before those are replaced. Positions begin as parts of the screen and become scaled units, from
 * which the layout units of the finger are derived.
 */
#include "frontend/tutorial/MenuOverlay_Tutorial.h"

#include <cmath>

#include "core/EventManager.h"
#include "core/Layers.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Screen.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/loadout/MenuMode_Squad.h"
#include "frontend/tutorial/LessonPlace.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/TutorialManager.h"
#include "pvp/hud/MatchHUD.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

/// Both in y downwards.
struct Stance {
    // So {-1, 0} is the middle of the left edge, {0, 1} that of the lower edge, and {0, 0} the
    // middle of the target.
    Vector2 tip;  ///< where the finger touches the target: from its middle, in halves of its size
    Vector2 hand; ///< from there to the hand
};

/// Nothing for no finger. It comes from the side, as texts about the target stand above and below.
std::optional<Stance> GetStance(FocusOrientation side)
{
    using enum FocusOrientation;
    // The directions to the hand needn't have length 1, as Place normalizes them: {-1, 1} becomes
    // about {-0.71, 0.71}.
    switch (side) {
    case None:
        return {};
    case Left:
        return Stance{{-1, 0}, {-1, 0}};
    case Right:
        return Stance{{1, 0}, {1, 0}};
    case LeftUpDown:
        return Stance{{-1, 0}, {-0.87f, 0.5f}};
    case Top:
        return Stance{{0, -1}, {0, -1}};
    case TopLeft:
    case LeftTop:
    case TopLeftCorner:
        return Stance{{-1, -0.2f}, {-1, -0.3f}};
    case TopRight:
    case TopRightCorner:
        return Stance{{1, -0.2f}, {1, -0.3f}};
    case LeftTopMiddle:
        return Stance{{-0.5f, -0.5f}, {-1, -1}};
    case BottomRight:
        return Stance{{0.8f, 0.7f}, {1, 1}};
    case BottomRightMiddle:
        return Stance{{0.33f, 0.33f}, {1, 1}};
    case BottomRightCorner:
    case BottomRightCorner2:
        return Stance{{0.8f, 0.3f}, {1, 1}};
    case BottomLeft:
    case LeftBottom:
        return Stance{{-0.8f, 0.7f}, {-1, 1}};
    case BottomLeftMiddle:
    case MiddleDrag:
        return Stance{{-0.33f, 0.33f}, {-1, 1}};
    // Other sides get a finger from below, with its tip a little under the middle.
    default:
        return Stance{{0, 0.3f}, {0, 1}};
    }
}

/// Where the tip is on the screen, and the direction to the hand, which has room there: on another side if need be.
Stance Place(Stance stance, Rect target, Size screen, float handLength)
{
    const Vector2 half = target.GetSize() / 2, middle = target.GetCenter();
    // Turns one axis to the other side, but just when that helps. With a screen 1000 wide, a
    // target around 950 that is 80 wide and a hand of 100, the right side needs 950 + 40 + 100 =
    // 1090, which is out; the left needs 950 - 40 - 100 = 810, so the finger goes there. If
    // neither side has room it stays where it was.
    const auto fit = [&](float& tip, float& hand, float from, float size, float end) {
        const auto isOut = [&](float side, float way) {
            const float wrist = from + side * size + way * handLength;
            return wrist < 0 || wrist > end;
        };
        if (isOut(tip, hand) && !isOut(-tip, -hand)) {
            tip = -tip;
            hand = -hand;
        }
    };
    // This has to come before the fitting, which multiplies the direction by the hand's length to
    // get a distance.
    stance.hand = Normalize(stance.hand);
    fit(stance.tip.x, stance.hand.x, middle.x, half.x, screen.width);
    fit(stance.tip.y, stance.hand.y, middle.y, half.y, screen.height);
    // On high targets it stays near the middle, where it's seen to mean the whole.
    const float reach = handLength;
    // With a hand of 100 and a target 600 high, a tip at the upper edge would be 300 above the
    // middle, and is held at 100.
    stance.tip = middle + Vector2{stance.tip.x * half.x, std::clamp(stance.tip.y * half.y, -reach, reach)};
    const float arm = stance.hand.x * handLength; // Targets as wide as the screen have the hand on them.
    // The tip leaves room for the arm: on a screen 1000 wide, an arm of 100 to the right holds it
    // at 900 or less, and one to the left at 100 or more.
    stance.tip.x = std::clamp(stance.tip.x, std::max(0.f, -arm), screen.width - std::max(0.f, arm));
    return stance;
}

/// How far a finger that drags has come now, from 0 to 1. It rests before it begins anew.
float GetDragPart()
{
    constexpr double rest = 2. / 3, way = 1; // In seconds.
    // One round takes 5/3 seconds. Up to 0.67 the result is 0, at about 1.17 it is 0.5, and near
    // 1.67 it comes close to 1 before it falls back to 0. The remainder is taken in double, so a
    // long running time doesn't make the motion coarse.
    return static_cast<float>(std::max(0., std::fmod(Time::unscaledTime, rest + way) - rest) / way);
}

/// Until a message may follow its finger, in seconds.
float GetPopupDelay(MenuModes screen)
{
    return screen == MenuModes::map ? 2 : screen == MenuModes::missionComplete ? 3 : 1;
}

void Show(UIElement& element, bool show)
{
    element.SetVisibility(show ? Visible : Hidden);
}

} // namespace

MenuOverlay_Tutorial* MenuOverlay_Tutorial::GetInstance()
{
    const MenuController* menus = MenuController::NullableInstance();
    const UIElementContainer* common = menus ? menus->UICommonElements() : nullptr;
    UIElement* root = common ? common->uiElement_tutorialDialog.Get() : nullptr;
    return root ? root->GetSceneObject().GetComponent<MenuOverlay_Tutorial>() : nullptr;
}

void MenuOverlay_Tutorial::WhenBound()
{
    xuiButtonLessonContinue->WhenClicked(Bind<&MenuOverlay_Tutorial::OnClickContinue>(this));
    // Both start hidden, so the first time that the finger shows counts as a change and plays its
    // animation.
    Show(*uiGridPointer, false);
    Show(*uiGridMessage, false);
}

void MenuOverlay_Tutorial::WhenEnabled()
{
    LessonServices::lessonMessageTouched->Add(Bind<&MenuOverlay_Tutorial::OnClickContinue>(this));
}

void MenuOverlay_Tutorial::WhenDisabled()
{
    if (World::IsResetting())
        return;
    LessonServices::lessonMessageTouched->Remove(Bind<&MenuOverlay_Tutorial::OnClickContinue>(this));
    // No further frame would lift the limit while this is disabled, and the last target would stay
    // the one thing that takes touches.
    Allow(nullptr);
}

void MenuOverlay_Tutorial::EachFrame()
{
    const LessonPrompts& prompts = *LessonPrompts::Instance();
    const MatchHUD* match = MatchHUD::Get();
    const TutorialPrompt* prompt = match && match->HidesLessons() ? nullptr : prompts.GetPrompt();
    // The bits stand for places in one prompt's list, so they mean nothing for the next prompt.
    if (std::exchange(shownPrompt, prompts.GetVersion()) != prompts.GetVersion() || !prompt)
        foundTargets = 0;
    // A new screen starts the wait again, even if the prompt stays the same.
    if (const MenuModes now = GetLessonScreen(); std::exchange(screen, now) != now)
        popupTimer = GetPopupDelay(now);

    const Target target = prompt ? FindTarget(*prompt) : Target();
    trackingElement = target.element;
    isMessageHidden = target.hidesMessage;
    // The last target is kept while there is none. So one that is covered for a moment and comes
    // back doesn't delay its message again, while a different one does.
    if (target.element && std::exchange(lastTarget, target.element) != target.element)
        popupTimer = GetPopupDelay(screen);
    // Without a target, or with one that no touch reaches, this passes null and takes back the
    // limit.
    Allow(prompt && !prompt->allowsEverything ? target.touched : nullptr);
    if (prompt)
        PlaceRoot(target);
    ShowMessage(prompt, target);
    // On the bottom strip the message itself stands, so the finger goes to its continue button
    // instead. ShowMessage has to run first, as it decides whether that button is visible.
    ShowFinger(target.isBottomStrip ? FindContinueButton() : target);
}

// ---- The target

MenuOverlay_Tutorial::Target MenuOverlay_Tutorial::FindTarget(const TutorialPrompt& prompt)
{
    // The first target has bit 1, the second 2, the third 4. A bit is set once the element exists,
    // even if it can't be touched yet, and the next frame tells Find whether the target was
    // missing before.
    const std::uint32_t before = std::exchange(foundTargets, 0);
    std::uint32_t bit = 1;
    Target nothing;
    for (const std::string& id : prompt.targets) {
        const TutorialPlace place = TutorialTarget::Find(id, prompt.side.value_or(FocusOrientation::TopRight), !(before & bit));
        if (place.element)
            foundTargets |= bit;
        else
            nothing.hidesMessage |= place.hidesMessage;
        if (std::optional<Target> target = CheckTarget(place)) {
            target->isBottomStrip = id == "bottomStrip";
            return *target;
        }
        // CheckTarget may just have blocked the finger at a price he can't pay, which takes a
        // step's prompt away. Then the later targets mustn't be tried. A mission's prompt isn't
        // affected by that, and the search goes on.
        if (!LessonPrompts::Instance()->GetPrompt())
            return {}; // The lesson waits until he has earned money, or an upgrade has come.
        bit <<= 1;
    }
    // With no usable target, the message is still hidden if a place without an element asked for
    // that.
    return nothing;
}

std::optional<MenuOverlay_Tutorial::Target> MenuOverlay_Tutorial::CheckTarget(const TutorialPlace& place) const
{
    UIElement* element = place.element;
    if (!element || !element->IsActiveAndEnabled() || !element->GetIsVisibleInHierarchy())
        return {};
    const auto* button = element->GetSceneObject().GetComponent<XUIButtonHelper>();
    // This check has an effect beyond its answer: a price he can't pay blocks the finger in
    // TutorialManager, which FindTarget notices right after.
    if (const auto* purchase = element->GetSceneObject().GetComponentInParent<XUIPurchaseButton>(); purchase && !purchase->CanPay()) {
        TutorialManager::Instance()->BlockMissionFinger();
        return {};
    }
    const std::optional<Rect> rect = UIHelper::GetScreenRect(*element);
    // The middle has to be on the screen, since that is the point where the touch is tried; edges
    // may stick out.
    if ((button && !button->IsEnabled()) || !rect || !Rect{0, 0, 1, 1}.Contains(rect->GetCenter()))
        return {};

    // The rectangle has y downwards in parts of the screen, while the touch is given in pixels
    // with y upwards: 0.25 on a screen 1000 high becomes 750.
    UIElement* touched =
        UIRoot::FindTouchedElement({rect->GetCenter().x * float(Screen::width), (1 - rect->GetCenter().y) * float(Screen::height)});
    // If a part of the target is hit, the target as a whole is allowed. If the target lies within
    // a control, that control takes the touch and is allowed instead. If nothing is hit, the
    // target still gets its finger, but touches aren't limited.
    if (touched) {
        const Transform &top = touched->GetTransform(), &own = element->GetTransform();
        if (top.IsChildOf(&own))
            touched = element;
        else if (!own.IsChildOf(&top) || !CastTo<UIControl>(touched))
            return {}; // Something lies above it, such as a dialog.
    }
    const std::span<const Ref<UIElement>> allowed = UIRoot::GetAllowedElements();
    const bool isAllowed =
        allowed.empty() || std::ranges::any_of(allowed, [&](const Ref<UIElement>& each) {
            // The element allowed in the last frame passes, as that limit is most likely this
            // overlay's own. Without this, the overlay would be stopped by its own limit when the
            // prompt moves on to another target.
            return !each || each == allowedElement || (touched && touched->GetTransform().IsChildOf(&each->GetTransform()));
        });
    if (!isAllowed)
        return {}; // The screen waits for something else.
    return Target{.element = element, .touched = touched, .side = place.side, .hidesMessage = place.hidesMessage, .place = Scale(*rect)};
}

Rect MenuOverlay_Tutorial::Scale(Rect rect) const
{
    const Size size = GetSceneObject().RequireComponent<UIRoot>().GetRenderSize();
    return {rect.x * size.width, rect.y * size.height, rect.width * size.width, rect.height * size.height};
}

MenuOverlay_Tutorial::Target MenuOverlay_Tutorial::FindContinueButton() const
{
    UIElement* button = xuiButtonLessonContinue->GetUI();
    // The button is collapsed when the prompt has nothing to continue with, and then there is no
    // finger either.
    const std::optional<Rect> rect = button->GetIsVisibleInHierarchy() ? UIHelper::GetScreenRect(*button) : std::nullopt;
    return rect ? Target{.element = button, .side = FocusOrientation::TopRight, .place = Scale(*rect)} : Target();
}

/// Screens may allow only some elements, too: that stays as it is.
void MenuOverlay_Tutorial::Allow(UIElement* only)
{
    const std::span<const Ref<UIElement>> now = UIRoot::GetAllowedElements();
    // A limit counts as this overlay's own if it names exactly the one element that was set here
    // last.
    const bool isOurs = now.size() == 1 && now[0] == allowedElement;
    // Nothing is to be done if the same element is asked for again, or if a screen has set its own
    // limit. The last test is for a list whose one entry is null: it matches a null
    // allowedElement, and a call with null must still clear it.
    if ((isOurs && allowedElement == only && only) || (!isOurs && !now.empty()))
        return;
    allowedElement = only;
    if (only)
        UIRoot::SetAllowedElements({only});
    else if (!now.empty())
        UIRoot::SetAllowedElements({});
}

// ---- What shows

/// Where its target is shown, or else whatever is in front.
void MenuOverlay_Tutorial::PlaceRoot(const Target& target)
{
    auto& root = GetSceneObject().RequireComponent<UIRoot>();
    const UIRoot* front = target.element ? target.element->GetRoot() : UIRoot::GetTopActiveModalRoot();
    root.SetLayer(front ? front->GetLayer() : static_cast<int>(Layers::ZubUI));
    // The camera depends on the layer, so this has to follow SetLayer.
    root.SetCameraUI(MenuController::GetLayerCamera(root.GetLayer()));
}

void MenuOverlay_Tutorial::ShowFinger(const Target& target)
{
    std::optional<Stance> stance = target.element ? GetStance(target.side) : std::nullopt;
    if (stance) {
        const auto& root = GetSceneObject().RequireComponent<UIRoot>();
        const float scale = UIManager::GetDefinitionScalar();
        *stance = Place(*stance, target.place, root.GetRenderSize(), uiGridPointer->GetRenderSize().height);
        if (target.side == FocusOrientation::LeftUpDown) { // Half the way up and back, with rests at its ends.
            // The sine takes 2 seconds for a round, and cutting it off at 1 makes a rest of about
            // half a second at each end. A target 200 high has the finger go from 50 above its
            // place to 50 below.
            const float wave = std::clamp(1.5f * std::sin(float(std::fmod(Time::unscaledTime, 2) * M_PI)), -1.f, 1.f);
            stance->tip.y += wave * target.place.height / 4;
        }
        const UIElement* goal = target.side == FocusOrientation::MiddleDrag ? MenuMode_Squad::GetPlayerCardElement() : nullptr;
        // The tip goes in a straight line from the target to the middle of the player's card.
        // Without a card on the screen it stays at the target.
        if (const std::optional<Rect> rect = goal ? UIHelper::GetScreenRect(*goal) : std::nullopt)
            stance->tip += (Scale(*rect).GetCenter() - stance->tip) * GetDragPart();
        const Vector2 pivot = uiGridPointer->GetPivot();
        const Vector2 size{uiGridPointer->GetWidth(), uiGridPointer->GetHeight()};
        // The offset is for the upper left corner, so the pivot's share of the size is taken off
        // to bring the tip to its place. With a pivot of {0.5, 0} and a width of 80 that is 40 to
        // the left. The tip is in scaled units and the size in layout units, hence the division
        // before the subtraction.
        uiGridPointer->SetOffset(stance->tip / scale - Vector2{pivot.x * size.x, pivot.y * size.y});
        // A hand straight below, {0, 1}, gives 0 degrees, as the picture points up. A hand at the
        // right, {1, 0}, gives -90, and the finger points left.
        uiGridPointer->SetAngle(std::atan2(-stance->hand.x, stance->hand.y) * 180 / float(M_PI));
        // This is asked before Show changes it below, so the animation and the event come once for
        // each appearance and not in each frame.
        if (uiGridPointer->GetVisibility() != Visible) {
            timelineHighlighter->PlayRange("show");
            EventManager::BroadcastEvent("Graph_TutorialDialog_Show", this);
        }
    }
    Show(*uiGridPointer, stance.has_value());
}

void MenuOverlay_Tutorial::ShowMessage(const TutorialPrompt* prompt, const Target& target)
{
    // The wait runs on even while there is no prompt, so a prompt that comes late on a screen may
    // show its message at once.
    if (popupTimer > 0)
        popupTimer -= Time::unscaledDelta;
    // In a mission the game may wait for the player, who must be told why.
    const bool hasPlace =
        prompt && (prompt->targets.empty() || target.element || (screen == MenuModes::inGame && !UIRoot::IsModalActive()));
    const bool show = hasPlace && !prompt->message.empty() && !target.hidesMessage && popupTimer <= 0;
    if (show) {
        // Typing starts anew just for other words or after the message was away. Otherwise it
        // would begin again in each frame and not get past its first letters.
        if (!isMessageShown || shownMessage != prompt->message) {
            shownMessage = prompt->message;
            uiTextBlockMessage->SetText(UIPalette::Expand("<C:Tu>") + shownMessage);
            // A portrait beyond the list shows the last character: with three of them, 5 becomes
            // 2. A negative one shows nobody.
            for (std::size_t i = 0; i < uiImageCharacters.size(); ++i)
                uiImageCharacters[i]->SetVisibility(int(i) == std::min(prompt->portrait, int(uiImageCharacters.size()) - 1) ? Visible
                                                                                                                            : Collapsed);
            UITextTyper::RestartTyperText(*uiTextBlockMessage);
            if (!LessonPrompts::Instance()->IsFromMission()) // Levels report for themselves.
                TutorialManager::Instance()->RecordAnalyticsEvent(prompt->id);
        }
        // This is set in each frame with a message, as a new prompt can have the same words but
        // something else to continue with.
        xuiButtonLessonContinue->GetUI()->SetVisibility(prompt->onContinue ? Visible : Collapsed);

        PlaceMessage(target);
    }
    Show(*uiGridMessage, show);
    if (show && !std::exchange(isMessageShown, show))
        EventManager::BroadcastEvent("Graph_TutorialDialog_Show", this);
    isMessageShown = show;
}

/// At the foot of the screen, beside what it's about. Other buttons of a menu stand near that one, so it keeps away from them, too.
void MenuOverlay_Tutorial::PlaceMessage(const Target& target)
{
    using enum UIElement::HorizontalAlignmentType;
    using Vertical = UIElement::VerticalAlignmentType;
    constexpr int usualMargin = 12, aboveRegion = 70, aboveWeapons = 150; // In layout units, from the foot of the screen.
    // Sets the margin together with the alignment, so that a larger margin from another screen
    // doesn't stay behind.
    const auto place = [&](UIElement::HorizontalAlignmentType x, Vertical y, int bottom = usualMargin) {
        RectOffset margin = uiGridMessage->GetMargin();
        margin.bottom = bottom;
        uiGridMessage->SetMargin(margin);
        uiGridMessage->SetHorizontalAlignment(x);
        uiGridMessage->SetVerticalAlignment(y);
    };
    const Size screenSize = GetSceneObject().RequireComponent<UIRoot>().GetRenderSize();
    if (screen == MenuModes::map && !UIRoot::IsModalActive()) { // The details have their buttons at the lower right.
        const Size box = uiGridMessage->GetRenderSize();
        // The margin is in layout units and the rest in scaled ones. On a screen 1000 high with a
        // scale of 1 and a box of 150, the box would begin at 1000 - 70 - 150 = 780; a target that
        // overlaps it there sends the message to the top.
        const float top = screenSize.height - aboveRegion * UIManager::GetDefinitionScalar() - box.height;
        const bool hidesTile = target.element && Rect{0, top, box.width, box.height}.Overlaps(target.place); // With many events.
        place(Left, hidesTile ? Vertical::Top : Vertical::Bottom, aboveRegion);
        return;
    }
    if (screen == MenuModes::pvp1v1Lobby) { // Its buttons fill the whole foot, and at the left are faces.
        place(Right, Vertical::Top);
        return;
    }
    if (!target.element && MissionServices::isResultShown()) { // It has its buttons at the right.
        place(Left, Vertical::Bottom);
        return;
    }
    const Size size = uiGridMessage->GetDesiredSize();
    // Outside missions, half the message's width is kept free on both sides. On a screen 1000
    // wide, a message of 400 stands from 300 to 700, but a target between 100 and 900 already
    // moves it aside.
    const float distance = screen == MenuModes::inGame ? 0 : size.width / 2;
    const auto hides = [&](float x, float margin) {
        return target.element && !target.isBottomStrip &&
               Rect{x - margin, screenSize.height - size.height, size.width + 2 * margin, size.height}.Overlaps(target.place);
    };
    const bool isAside = hides((screenSize.width - size.width) / 2, distance);
    const bool isLeft = target.place.GetCenter().x > screenSize.width / 2;
    // Aside means the half away from the target's middle. With the same sizes, a target from 600
    // to 700 sends the message to the left, where 0 to 400 is free. One from 300 to 800 reaches
    // into that as well, so the message goes to the middle of the top instead.
    const bool hasRoom = !isAside || !hides(isLeft ? 0 : screenSize.width - size.width, 0);
    const bool isOnWall = isAside && screen == MenuModes::armory; // Beside that weapon are others that he may want.
    place(!isAside || !hasRoom ? Center
          : isLeft             ? Left
                               : Right,
          hasRoom ? Vertical::Bottom : Vertical::Top, isOnWall ? aboveWeapons : usualMargin);
}

void MenuOverlay_Tutorial::OnClickContinue()
{
    const TutorialPrompt* prompt = LessonPrompts::Instance()->GetPrompt();
    const bool isEmpty = prompt && (prompt->message.empty() || isMessageHidden); // It doesn't show, but the game may wait for his touch.
    if (!isMessageShown && !isEmpty)
        return;
    auto* typer = uiTextBlockMessage->GetSceneObject().GetComponent<UITextTyper>();
    // The first touch completes the text and the next one goes on, so a hasty touch doesn't skip
    // what he hasn't read. A message that doesn't show has no text to complete, and goes on at
    // once.
    if (typer && typer->IsTyping() && !isEmpty) {
        typer->JumpToEnd();
        return;
    }
    // The callback is copied first, since the call may replace the prompt that holds it while it
    // still runs.
    if (const Callback<void()> onContinue = prompt ? prompt->onContinue : Callback<void()>())
        onContinue(); // It may change the prompt.
}

#include "frontend/tutorial/MenuOverlay_Tutorial.described.h"
