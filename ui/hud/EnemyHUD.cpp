/*
 * Runs the marker beside one enemy: Attach clears what the last owner left, and Detach frees the
 * marker for another. EachFrame asks three updates whether tag, name and health have anything to
 * show, and switches the root on only then. EachFrameLate places a root that is on, clamping it to
 * the screen while constrainToScreen is set. What it finds, isConstrained and edgeAngle, is used
 * by the next EachFrame to turn the mark and hide the health bar.
 */
#include "ui/hud/EnemyHUD.h"

#include "ai/brain/AIBrain.h"
#include "engine/graphics/Camera.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/GameTimeManager.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "world/weapons/WeaponController.h"

using enum UIElement::VisibilityType;

namespace
{

// The fade lies inside the total, 3.25 s: the bar is opaque for 3 s and fades in the last 0.25 s.
constexpr float healthFadeTime = 0.25f, healthTime = 3 + healthFadeTime; // in seconds

int ToPercent(float share)
{
    return static_cast<int>(share * 100);
}

} // namespace

Color EnemyHUD::TagColorFromTagType(TagType type)
{
    switch (type) {
    case TagType::primary:
        return {195 / 255.f, 49 / 255.f, 49 / 255.f, 1};
    case TagType::secondary:
        return {212 / 255.f, 194 / 255.f, 69 / 255.f, 1};
    case TagType::unknown:
        return {71 / 255.f, 197 / 255.f, 105 / 255.f, 1};
    default:
        return Color::white;
    }
}

// ---- Whom it follows

void EnemyHUD::Attach(AIBrain& owner, Transform& at, Vector3 offset)
{
    const MissionInstance* mission = MissionManager::Current();
    ownerBrain = &owner;
    attachTransform = &at;
    seenBy = nullptr;
    transformOffset = offset;
    // Without a mission it counts as no PVP match, so the bar is allowed unless the weapon owner
    // is the player.
    hasHealthBar = !(mission && mission->IsPVP()) && owner.weaponOwnerType != WeaponOwner::Player;
    lastTaggingFrame = -1;
    lastTaggingTime = 0;
    displayHealth = 1;
    healthBarDisplayTime = 0;
    idText = {};
    isConstrained = false;
    SetTagged(false, TagType::undefined);
    uiRoot->GetSceneObject().SetActive(false);
    // Comes last, so that whatever the owner sets on the marker in return isn't reset by the lines
    // above.
    owner.AttachHUD(*this);
}

void EnemyHUD::SetCamera(Camera* camera)
{
    seenBy = camera;
}

void EnemyHUD::Detach()
{
    if (ownerBrain)
        ownerBrain->DetachHUD();
    ownerBrain = nullptr;
    attachTransform = nullptr;
    uiRoot->GetSceneObject().SetActive(false);
}

// ---- What it shows

void EnemyHUD::UpdateScopeTagging(float tagTime, int frame)
{
    lastTaggingTime = tagTime;
    // UpdateTag compares this with Time::frameCount, so it must be the current frame's number. -1,
    // as Attach sets it, matches no frame.
    lastTaggingFrame = frame;
}

void EnemyHUD::SetTagged(bool tagged, TagType type)
{
    constrainToScreen = isTagged = tagged;
    uiGridTagged->SetVisibility(tagged ? Visible : Collapsed);
    uiImageTagEnemyMain->SetVisibility(type == TagType::primary ? Visible : Hidden);
    uiImageTagEnemy->SetVisibility(type == TagType::secondary ? Visible : Hidden);
    uiImageTagFriendly->SetVisibility(type != TagType::primary && type != TagType::secondary ? Visible : Hidden);
}

void EnemyHUD::ShowIDText(std::string_view text)
{
    uiTextBlockScreenName->SetText(UIPalette::Expand(text));
    idText.Show();
}

void EnemyHUD::ForceHealthShow()
{
    healthBarDisplayTime = healthTime;
}

void EnemyHUD::EachFrame()
{
    // All three must run in each frame, so they aren't joined by ||, which would skip some: they
    // also advance the name's fade and the bar's countdown.
    const bool showsTag = UpdateTag(), showsText = UpdateIDText(), showsHealth = UpdateHealth();
    uiGridHealth->SetVisibility(showsHealth && !isConstrained ? Visible : Hidden);
    uiGridTagBG->SetAngle(isConstrained ? edgeAngle : 0);
    uiRoot->SetVisibility(PauseManager::GamePaused() ? Hidden : Visible);
    uiRoot->GetSceneObject().SetActive(ownerBrain && (showsTag || showsText || showsHealth));
}

bool EnemyHUD::UpdateTag()
{
    const bool isScoped = ownerBrain && (lastTaggingFrame == Time::frameCount || ownerBrain->InScopeCoolDownPeriod());
    uiGridTagProgress->SetVisibility(isScoped && !isTagged ? Visible : Collapsed);
    if (isScoped) {
        const float needed = ownerBrain->TagTime();
        // With 0.5 s of the 2 s needed a quarter is filled. If no time is needed it's full, which
        // also avoids a division by zero.
        uiImageTagFillFG->SetFillAmount(needed > 0 ? std::min(lastTaggingTime / needed, 1.f) : 1);
    }
    return isScoped || isTagged;
}

bool EnemyHUD::UpdateIDText()
{
    // Asked before Update, which clears the wish to show. In the first frame the name counts as
    // shown but has an opacity of 0; halfway through the fade it's 0.25.
    const bool isShown = idText.IsShown();
    uiTextBlockScreenName->SetVisibility(isShown ? Visible : Collapsed);
    if (isShown)
        uiTextBlockScreenName->SetFontColour({1, 1, 1, idText.Update()});
    return isShown;
}

bool EnemyHUD::UpdateHealth()
{
    constexpr float pace = 10; // The part of the difference that it makes up in a second.

    if (!ownerBrain || !hasHealthBar)
        return false;
    const float health = ownerBrain->NormalisedHealth();
    const int shown = ToPercent(displayHealth), drop = shown - ToPercent(health);
    // A hidden bar appears only for a loss of 2 to 99 points; from full to nothing at once it
    // stays away. Losses of one point add up, as displayHealth keeps its value: 100 to 99 shows
    // nothing, and 98 after that does.
    if (healthBarDisplayTime <= 0 && (drop <= 1 || drop >= 100)) {
        displayHealth = std::max(displayHealth, health); // He may have recovered: the next hit counts from here.
        return false;
    }
    const float time = Time::delta * GameTimeManager::Instance()->TimeScalarReal();
    // Drawn before displayHealth moves on, so that the length matches the colour, which is chosen
    // by shown.
    uiImageHealthFill->SetFillAmount(displayHealth);
    displayHealth = Lerp(displayHealth, health, std::min(time * pace, 1.f));
    // While the bar still has more than one point to catch up, the countdown begins again in each
    // frame.
    if (drop > 1)
        healthBarDisplayTime = healthTime;
    healthBarDisplayTime = std::max(healthBarDisplayTime - time, 0.f);
    const float alpha = std::min(healthBarDisplayTime / healthFadeTime, 1.f);
    Color colour = shown >= 80 ? healthColorMax : shown >= 30 ? healthColorMid : healthColorMin;
    colour.a = alpha;
    uiImageHealthFill->SetVertexColour(colour);
    uiBorderHealthBG->SetVertexColour({0, 0, 0, alpha});
    // Also makes the marker keep to the screen from now on, until SetTagged sets that anew.
    return constrainToScreen = true;
}

// ---- Where it is

void EnemyHUD::EachFrameLate()
{
    constexpr float reach = 0.5f; // How far beyond the edge of the view he may be, in metres.
    // From pointing downwards, for each edge and corner: from the lower right one to the upper left one.
    static constexpr float angles[3][3] = {{-45, 0, 45}, {-90, 0, 90}, {225, 180, -225}};

    const Camera* camera = seenBy ? seenBy.Get() : (*UIMeshSpawner::gameCamera).Get();
    if (!camera || !attachTransform || !uiRoot->GetSceneObject().IsActive())
        return;
    const Vector3 point = GameHUDManager::ConstrainPointToFrustum(*camera, attachTransform->GetPosition() + transformOffset, reach);
    const Size screen = UIManager::GetAspectCorrectReferenceSize(), size = uiGridParent->GetRenderSize();
    Vector3 place = GameHUDManager::WorldToHUD(*camera, point);
    place.y += 0.75f * size.height;
    isConstrained = false;
    if (constrainToScreen) {
        const float margin = size.width;
        // HUD x runs from 0 to the width, y from 0 at the top to minus the height. On a screen of
        // 1000 by 600 with a margin of 50, x stays within 50 to 950 and y within -550 to -100. The
        // inner max and min keep the bounds in order on a tiny screen, as std::clamp requires.
        const Vector3 inside{std::clamp(place.x, margin, std::max(screen.width - margin, margin)),
                             std::clamp(place.y, std::min(margin - screen.height, -2 * margin), -2 * margin), 0};
        const auto toIndex = [](float distance) { return distance > 0 ? 2 : distance < 0 ? 0 : 1; };
        isConstrained = inside != place;
        // Too far right gives column 0, too far up gives row 2: a marker beyond the right edge
        // alone gets -90 degrees.
        edgeAngle = angles[toIndex(place.y - inside.y)][toIndex(inside.x - place.x)];
        place = inside;
    } else if (idText.IsShown()) { // The name alone goes with him, and isn't cut off.
        const float halfWidth = uiTextBlockScreenName->GetRenderSize().width / 2;
        const bool fits = place.x > halfWidth && place.x < screen.width - halfWidth;
        // Overrides what UpdateIDText set in this frame, so it has to come later.
        uiTextBlockScreenName->SetVisibility(fits ? Visible : Hidden);
    }
    uiRoot->GetTransform().SetLocalPosition(place);
}

#include "ui/hud/EnemyHUD.described.h"
