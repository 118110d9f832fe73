/*
 * Clicks on a figure's head as the camera sees it and then above it, and compares the text that
 * the probe gives for each click. The camera, the DRCS and the probe share one object tagged
 * "MainCamera"; the click helper projects a world point through that camera into mouse input.
 */
#include "exhibits/characters/HitProbe.h"

#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/hitmesh/DRCS.h"

namespace
{

TEST(HitProbeTest, AClickTellsThePartOfTheBody)
{
    const SampleFigures sample;
    SceneObject& object = SceneObject::Create("Camera");
    object.SetTag("MainCamera");
    object.GetTransform().SetPosition({0, 1, -8});
    const auto& camera = object.AddComponent<Camera>();
    object.AddComponent<DRCS>();
    const auto& probe = object.AddComponent<HitProbe>();
    const auto factory = std::make_shared<CharacterSkinFactory>("civilian");
    SampleFigures::Await(*factory->Load());
    auto& figure = dynamic_cast<CharacterSkinInstance&>(*factory->Instantiate());
    World::Frame(0.1f);

    const auto click = [&](Vector3 target) {
        const Vector3 place = camera.WorldToScreen(target);
        Input::Send(MouseMove{{place.x, place.y}, {}});
        for (const bool isDown : {true, false}) {
            Input::Send(KeyChange{KeyCode::Mouse0, isDown});
            // The press and the release get a frame each, so neither is lost in the other.
            World::Frame(0.01f);
        }
        return probe.GetAnswer();
    };
    const Vector3 head = figure.BoneTransform(CharacterSkinInstance::BoneID("Head"))->GetPosition();
    EXPECT_EQ(click(head + Vector3{0, 0.1f, 0}), "Head of civilian");
    EXPECT_EQ(figure.flashColor, Color::white);
    // One unit above the head the answer must be empty, so the first click's text may not linger.
    EXPECT_EQ(click(head + Vector3{0, 1, 0}), "");
}

} // namespace
