/*
 * Provides adverts from pictures on the game server and draws them over the screen for a fixed
 * time. SampleAdvert installs the network as the service when it is created. Load fetches a file
 * for a placement and keeps it, and Show of the network decodes that file and hands it to Show of
 * the component, which waits until the time is over or the cross is touched. That answer becomes
 * Done or Declined.
 */
#include "exhibits/device/SampleAdNetwork.h"

#include <cmath>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "content/PictureAddress.h"
#include "engine/InBackground.h"
#include "engine/Map.h"
#include "engine/Time.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "engine/web/WebRequest.h"
#include "platform/ZubAdProvider.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"

namespace
{

/// A hotel's network may answer with a page of its own.
bool IsPicture(std::string_view file)
{
    try {
        // The pixels are dropped, as only whether decoding throws matters here.
        Image::Decode(file);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

// A placement goes from NotAvailable to Waiting with Load, then to Ready or NoFill when its
// request is over. Show takes a Ready one back to NotAvailable.
class SampleAdNetwork final : public ZubAdProvider
{
public:
    explicit SampleAdNetwork(SampleAdvert& screen) : screen(&screen) {}

    std::string GetName() const override { return "VantorAds"; }
    void Initialize(const std::string& /*gameID*/, bool /*loadsOnRequest*/) override {}
    void SetConsent(bool /*isGranted*/) override {}
    void SetDebug(bool /*isEnabled*/) override {}

    ZubPlacementState CheckPlacementState(const std::string& placement) const override
    {
        const Placement* known = placements.TryGet(placement);
        return known ? known->state : ZubPlacementState::NotAvailable;
    }
    void Load(const std::string& placement) override
    {
        Placement& known = placements[placement];
        // NoFill gets past this, so a placement that had no picture can be tried again.
        if (known.state == ZubPlacementState::Ready || known.state == ZubPlacementState::Waiting)
            return;
        known.state = ZubPlacementState::Waiting;
        World::StartTask(LoadPicture(placement));
    }
    Task<Outcome> Show(std::string placement, std::string /*player*/, Callback<void()> whenBegun) override
    {
        Placement& known = placements[placement];
        if (known.state != ZubPlacementState::Ready || !screen)
            co_return Outcome::Failed;
        // Resets the state together with the file, before the first wait, so a second Show fails
        // until Load has run again. The reference isn't used after that, when the map may have
        // changed.
        const std::string file = std::exchange(known, {}).file; // Each is shown once.
        Texture2D& picture = World::CreateAsset<Texture2D>(Image::Decode(file));
        whenBegun();
        co_return co_await screen->Show(&picture) ? Outcome::Done : Outcome::Declined;
    }

private:
    struct Placement {
        ZubPlacementState state = ZubPlacementState::NotAvailable;
        std::string file; ///< A placement waits for hours, and as pixels each would take megabytes.
    };

    Task<> LoadPicture(std::string placement)
    {
        const std::string address = GetPictureAddress("pictures/adverts/" + placement);
        // An empty address still makes a request, one that finds no picture, so the placement ends
        // as NoFill and doesn't stay Waiting.
        const auto request = std::make_shared<WebRequest>(address.empty() ? "file:///" : address);
        request->SetTimeout(10);
        request->Send();
        co_await request;
        const std::string& file = request->GetBody();
        // The body is decoded only if the request went well, and in the background with a copy of
        // its own.
        const bool isPicture =
            !request->IsNetworkError() && !request->IsHttpError() && co_await InBackground([file] { return IsPicture(file); });
        placements[placement] = {isPicture ? ZubPlacementState::Ready : ZubPlacementState::NoFill, isPicture ? file : ""};
    }

    // The service can outlive the component, so Show tests this before it uses it.
    const Ref<SampleAdvert> screen;
    Map<std::string, Placement> placements;
};

} // namespace

void SampleAdvert::WhenCreated()
{
    ZubAdProvider::service = std::make_shared<SampleAdNetwork>(*this);
}

Rect SampleAdvert::GetCross()
{
    // On a screen of 2000 by 1100 pixels the size is 100, which gives {1870, 30, 100, 100}: a gap
    // of 30 to the right and above.
    const float size = static_cast<float>(Screen::height) / 11;
    return {static_cast<float>(Screen::width) - 1.3f * size, 0.3f * size, size, size};
}

void SampleAdvert::Draw()
{
    const auto width = static_cast<float>(Screen::width);
    const auto height = static_cast<float>(Screen::height);
    const Rect cross = GetCross();
    const Rect sign{cross.x + cross.width / 4, cross.y + cross.height / 4, cross.width / 2, cross.height / 2};
    Overlay::Rectangle({0, 0, width, height}, Color::white, picture);
    Overlay::Rectangle(cross, UIPalette::cInk);
    Overlay::Line({sign.x, sign.y}, {sign.x + sign.width, sign.y + sign.height}, Color::white, 6);
    Overlay::Line({sign.x + sign.width, sign.y}, {sign.x, sign.y + sign.height}, Color::white, 6);
    const Overlay::TextStyle style{.size = static_cast<int>(cross.height / 2), .bold = true};
    // Rounded up, so 4.2 seconds show as 5, and the last part of a second as 1 rather than 0.
    Overlay::Text(FormatNumber(static_cast<std::int64_t>(std::ceil(left))), {cross.height / 2, cross.y}, style);
}

Task<bool> SampleAdvert::Show(Ref<Texture2D> newPicture)
{
    /// It's gone also if the task is stopped.
    struct Shown {
        // The callback is a member so that Remove gets the same one as Add. A copy would take it
        // away twice.
        explicit Shown(SampleAdvert& advert) : draw(Bind<&SampleAdvert::Draw>(&advert)) { Overlay::drawing->Add(draw); }
        Shown(const Shown&) = delete;
        ~Shown() { Overlay::drawing->Remove(draw); }
        const Callback<void()> draw;
    };
    const auto isLeft = [] {
        return std::ranges::any_of(Input::GetTouches(), [](const Touch& touch) {
            // Touches count y from the lower edge, the cross from the upper one. At a height of
            // 1100 a touch at 1020 becomes 80, which is within the cross from 30 to 130.
            return touch.phase == TouchPhase::Ended &&
                   GetCross().Contains({touch.position.x, static_cast<float>(Screen::height) - touch.position.y});
        });
    };
    // The component may be destroyed during a wait. This turns null then, and no member may be
    // touched any more.
    const Ref<SampleAdvert> self = this;
    picture = newPicture;
    bool isSeen = true;
    {
        const Shown shown(*this);
        // Unscaled time, so slow motion or a pause of the game doesn't make the advert longer.
        for (left = duration; left > 0 && isSeen; left -= Time::unscaledDelta) {
            co_await NextFrame{};
            if (!self)
                co_return false;
            isSeen = !isLeft();
        }
    }
    // Comes after the inner block, so Draw is off the overlay before its picture goes. The
    // exchange makes IsShown false at once.
    World::Destroy(std::exchange(picture, nullptr));
    co_return isSeen;
}

#include "exhibits/device/SampleAdNetwork.described.h"
