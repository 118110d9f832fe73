/*
 * Sells or uses up a card when it is shot at, and draws a label above the box while enabled. Hit
 * starts Serve, which sends one request to the server, waits for the answer and plays a sound;
 * isBusy turns away further shots until then.
 */
#include "program/range/SupplyBox.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "engine/sound/Sound.h"
#include "server/CardRequests.h"
#include "server/ProfileManager.h"
#include "ui/text/TextManager.h"

void SupplyBox::WhenEnabled()
{
    Overlay::drawing->Add(Bind<&SupplyBox::DrawLabel>(this));
}

void SupplyBox::WhenDisabled()
{
    Overlay::drawing->Remove(Bind<&SupplyBox::DrawLabel>(this));
}

bool SupplyBox::Hit()
{
    if (!isBusy && ProfileManager::ProfileValid())
        StartRoutine(Serve());
    // A box isn't a target, so the shot adds nothing to the score.
    return false;
}

Task<> SupplyBox::Serve()
{
    const SharedCard card = ProfileManager::Instance()->FindCard(uses);
    // Leaves before isBusy is set, or a box with nothing to offer would stay busy for good. Past
    // this point card isn't null whenever purchase is empty.
    if (purchase.empty() && !card)
        co_return;
    isBusy = true;
    const auto request = purchase.empty() ? RequestConsume(card->iID, 1) : RequestPurchaseItem(purchase);
    co_await request;
    isBusy = false;
    Sound::Play(request->AckResponse() || request->ResponseFail() ? "Hud/InsufficientFunds" : "Hud/SpendCash");
}

void SupplyBox::DrawLabel()
{
    const Camera* camera = Camera::GetMain();
    if (!camera)
        return;
    const Vector3 place = camera->WorldToScreen(GetTransform().GetPosition() + Vector3{0, 1.3f, 0});
    const Overlay::TextStyle style{.size = Screen::height / 30};
    const std::string text = TextManager::Msg(label);
    const float width = Overlay::MeasureText(text, style).x;
    // Centres the text and turns y over, as the overlay counts from the top: at a height of 1080,
    // a y of 800 becomes 280.
    Overlay::Text(text, {place.x - width / 2, static_cast<float>(Screen::height) - place.y}, style);
}

#include "program/range/SupplyBox.described.h"
