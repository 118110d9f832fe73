// The names that particle systems have in documents, as other programs write them.
#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/ParticleSystemRenderer.h"
#include "sceneio/SceneSerialization.h"

namespace
{

// Fire has both particle components, and Lamp lies below it through "p": 1. Fire refers to Lamp by
// id 4 and to its light by id 5 before the text has come to either, so a reference can't be
// resolved at the moment it is read.
constexpr std::string_view document = R"({"root": true, "g": [
    {"n": "Fire", "i": 1, "c": [
        {"t": "ParticleSystem", "i": 2, "p": {
            "ars": false,
            "main": {
                "cs": 4, "du": 3.0, "lp": false, "sl": {"con": 9.0, "cmin": 1.0, "cmax": 2.0, "cmul": 1.0, "cmod": "TwoConstants"}, "slm": 2.0,
                "ss": {"con": 0.0, "cmin": 0.0, "cmax": 0.0, "cmul": 1.0, "cmod": "Curve",
                       "ac": {"k": [{"t": 0.0, "v": 9.0}]}, "acmax": {"k": [{"t": 0.0, "v": 2.0}]}},
                "ssm": 3.0, "sc": {"c": {"r": 1.0}, "cmax": {"g": 1.0, "a": 1.0}, "m": "Color"}, "sspc": "Custom", "sm": "Hierarchy", "mp": 50},
            "emission": {"e": true, "rot": {"cmax": 7.0, "cmod": "Constant"}, "rotm": 7.0},
            "shape": {"e": true, "st": "ConeVolume", "box": {"x": 2.0}, "sda": 0.5},
            "noise": {"e": true, "om": 0.25, "s": {"cmax": 4.0}, "sm": 4.0, "q": "Low"},
            "textureSheetAnimation": {"e": true, "uvcm": "UV0, UV2", "ntx": 4},
            "lights": {"e": true, "l": 5, "ra": 1.0},
            "trails": {"e": true, "tm": "RepeatPerSegment", "ws": true}}},
        {"t": "ParticleSystemRenderer", "i": 3, "p": {"rm": "Stretch", "vs": 0.5, "mat": "Glow", "tm": "Glow", "p": {"y": 1.0}}}]},
    {"n": "Lamp", "i": 4, "p": 1, "c": [{"t": "Light", "i": 5}]}]})";

// Runs once on the text above and once on what the writer makes of it, so a check here has to hold
// for both.
void Expect(const SceneObject& root, const Material& glow)
{
    const auto& system = root.RequireComponent<ParticleSystem>();
    EXPECT_FALSE(system.useAutoRandomSeed);
    const ParticleMain& main = system.main;
    EXPECT_TRUE(main.customSimulationSpace && main.customSimulationSpace->GetName() == "Lamp");
    EXPECT_EQ(main.duration, 3);
    EXPECT_FALSE(main.loop);
    // TwoConstants goes from cmin to cmax with the second argument. The 9 under con isn't used,
    // and slm is no further factor, or this would be 2 and the next one 4.
    EXPECT_EQ(main.startLifetime.Evaluate(0, 0), 1);
    EXPECT_EQ(main.startLifetime.Evaluate(0, 1), 2) << "The multiplier is that of the curves.";
    // The 2 of acmax times the 3 of ssm makes 6. Neither the 9 of ac nor the cmul of 1 takes part.
    EXPECT_EQ(main.startSpeed.Evaluate(0.5f, 0), 6) << "The maximum is the single curve, whatever else is said of that one.";
    EXPECT_EQ(main.startColor.Evaluate(0, 0), Color(0, 1, 0, 1));
    EXPECT_EQ(main.simulationSpace, ParticleSpace::Custom);
    EXPECT_EQ(main.scalingMode, ParticleMain::ScalingMode::Hierarchy);
    EXPECT_EQ(main.maxParticles, 50);
    EXPECT_TRUE(system.emission.enabled && system.shape.enabled && !system.colorOverLifetime.enabled);
    // rotm only repeats the rate; as a factor it would make 7 * 7 = 49.
    EXPECT_EQ(system.emission.rateOverTime.Evaluate(0, 0), 7);
    EXPECT_EQ(system.shape.shapeType, ParticleShape::Type::ConeVolume);
    // The text gives x alone, so y and z become 0.
    EXPECT_EQ(system.shape.scale, Vector3(2, 0, 0));
    EXPECT_EQ(system.noise.octaveMultiplier, 0.25f);
    EXPECT_EQ(system.noise.strength.constantMax, 4);
    // UV0 counts 1 and UV2 counts 4, together 5.
    EXPECT_EQ(int(system.textureSheetAnimation.uvChannelMask), 5);
    EXPECT_TRUE(system.lights.light && system.lights.light->GetName() == "Lamp");
    EXPECT_EQ(system.trails.textureMode, BandTexture::RepeatPerSegment);
    EXPECT_TRUE(system.trails.worldSpace);
    const auto& renderer = root.RequireComponent<ParticleSystemRenderer>();
    EXPECT_EQ(renderer.renderMode, ParticleSystemRenderer::RenderMode::Stretch);
    EXPECT_EQ(renderer.velocityScale, 0.5f);
    EXPECT_EQ(renderer.pivot, Vector3(0, 1, 0));
    EXPECT_EQ(renderer.GetMaterial(), &glow);
    EXPECT_EQ(renderer.trailMaterial, &glow);
}

TEST(ParticleFormsTest, AreReadAndWritten)
{
    World::Reset();
    // Made before anything is read, so that the last check covers both readings and the writing
    // between them.
    LogCapture log;
    Material& glow = World::CreateAsset<Material>();
    const SceneReading reading{.file = "fire", .loadAsset = [&](const std::string& path) { return path == "Glow" ? &glow : nullptr; }};
    SceneObject& read = *SceneSerialization::Deserialize(document, reading).at(0);
    Expect(read, glow);
    const std::string written =
        SceneSerialization::Serialize(read, {.findPath = [&](const Object& asset) { return std::string(&asset == &glow ? "Glow" : ""); }});
    // Reading back would also succeed if writer and reader agreed on other names, so the text
    // itself is searched for the short ones.
    EXPECT_NE(written.find(R"("rot":{"cmax":7)"), std::string::npos) << written;
    Expect(*SceneSerialization::Deserialize(written, reading).at(0), glow);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

} // namespace
