/*
 * Keeps a label above a box and turns a shot at it into one request, either a purchase or the use
 * of a card. Hit starts Serve, which keeps isBusy set until the reply is there, so shots in
 * between ask for nothing.
 */
#include "exhibits/range/SupplyBox.h"

#include "core/ScopedFlag.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"

void SupplyBox::EachFrame()
{
    const Camera* camera = Camera::GetMain();
    if (!text || !camera)
        return;
    text->SetText(TextManager::Msg(label));
    // The viewport counts y from the bottom, the offset from the top: 0.75 on a screen 800 high
    // gives (1 - 0.75) * 800 = 200.
    const Vector3 place = camera->WorldToViewport(GetTransform().GetPosition() + Vector3{0, 1.3f, 0});
    const Size screen = text->GetParent()->GetRenderSize(); // In scaled units, as are offsets in a canvas.
    text->SetOffsetXY({place.x * screen.width - text->GetRenderSize().width / 2, (1 - place.y) * screen.height});
}

bool SupplyBox::Hit(const Ray& /*line*/)
{
    if (!isBusy && ProfileManager::ProfileValid())
        StartRoutine(Serve());
    return false;
}

Task<> SupplyBox::Serve()
{
    const SharedCard card = ProfileManager::Instance()->FindCard(uses);
    // A missing card matters only if nothing is sold here.
    if (purchase.empty() && !card)
        co_return;
    const ScopedFlag busy(isBusy);
    const Reply reply = co_await Replied(purchase.empty() ? RequestConsume(card->iID, 1) : RequestPurchaseItem(purchase));
    Sound::Play(reply.outcome == Outcome::Done ? "Hud/SpendCash" : "Hud/InsufficientFunds");
}

#include "exhibits/range/SupplyBox.described.h"
