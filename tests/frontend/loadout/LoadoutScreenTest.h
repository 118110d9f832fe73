// LoadoutScreenTest.h: the player on the screens for perks and for the squad, in the whole program.
#pragma once

#include "cards/loadouts/LoadoutCards.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/loadout/LoadoutScreen.h"
#include "frontend/loadout/XUILoadoutSlot.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"

// Base of the tests for both screens. The constructor starts the program and waits for the map, so
// a test's body begins there. The helpers are static, so lambdas without captures can call them
// too.
class LoadoutScreenTest : public MissionTest
{
protected:
    LoadoutScreenTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    static UIElementCollection_LoadoutScreen& GetElements()
    {
        // Looked up anew at every call and dereferenced at once, so a screen with these elements
        // must exist by then.
        return World::FindObject<MenuMode_ElementCollection_LoadoutScreen>()->elements;
    }

    /// "Calm, -, Bounty": the cards in the slots.
    static std::string DescribeSlots(const std::vector<MetaID>& ids)
    {
        std::string text;
        for (const MetaID& id : ids) {
            const SharedCard card = ProfileManager::Instance()->FindCard(id);
            const std::string name = card ? card->fID.substr(0, card->fID.find('_')) : "-";
            // "perkCalm_1_0" is cut at the first '_' to "perkCalm", then starts at its first
            // capital: "Calm". The "-" of an empty slot has no capital, and substr would throw on
            // npos, hence the 0.
            text += (text.empty() ? "" : ", ") + name.substr(card ? name.find_first_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ") : 0);
        }
        return text;
    }

    static XUILoadoutSlot& GetSlot(std::size_t slot)
    {
        return *GetElements().uiElementActive->GetSceneObject().GetComponentsInChildren<XUILoadoutSlot>(true)[slot];
    }
    /// In the list, where it must be in view.
    static XUIMiniCardV& GetThumbnail(const char* name)
    {
        XUIGroupedCardList& list = GetElements().cards->GetCards();
        EXPECT_TRUE(AwaitThat([&] { return list.FindCardElementByBaseID(name, false) != nullptr; })) << name;
        return list.FindCardElementByBaseID(name, false)->GetSceneObject().RequireComponent<XUIMiniCardV>();
    }
    /// Beside its button.
    static void Tap(const char* name) { Touch(GetThumbnail(name).uiTextBlockName->GetSceneObject()); }
    /// The finger rests there for a moment, and goes to the other one.
    static void Drag(const char* name, std::size_t slot) { Drag(*GetThumbnail(name).uiTextBlockName, GetSlot(slot).GetUIElement()); }
    static void Drag(const UIElement& from, const UIElement& to) { Lift(BeginDrag(from, to)); }
    /// Returns where the finger is.
    static Vector2 BeginDrag(const UIElement& from, const UIElement& to)
    {
        const auto locate = [](const UIElement& element) {
            const Vector3 point = element.GetRoot()->GetActiveCamera()->WorldToScreen(element.GetTransform().GetPosition());
            return Vector2{point.x, point.y};
        };
        // Both ends are measured before the touch begins, so the path stays fixed even if the
        // elements move during the drag.
        const Vector2 start = locate(from);
        const Vector2 way = locate(to) - start;
        Input::Send(::Touch{.fingerId = 1, .position = start, .phase = TouchPhase::Began});
        Run(0.4f);
        for (int step = 1; step <= 10; ++step) {
            // From x = 100 to x = 300 the moves go to 120, 140 and so on up to 300. Without the
            // cast, the integer division would give 0 until the last step.
            Input::Send(::Touch{.fingerId = 1, .position = start + way * (float(step) / 10), .phase = TouchPhase::Moved});
            World::Frame(0.02f);
        }
        return start + way;
    }
    static void Lift(Vector2 position)
    {
        // The same finger as in BeginDrag, which leaves it down.
        Input::Send(::Touch{.fingerId = 1, .position = position, .phase = TouchPhase::Ended});
        Run(0.1f);
    }

    // Constructed before the constructor's body runs, so it is there when Start() is called.
    const LogCapture log;
};
