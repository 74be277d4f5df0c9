/*
 * Fades fog, light and background to those of a zone or tunnel and checks the values part way and
 * at the end. The fixture builds one scene with camera, bend shader, lighting manager and tunnel;
 * StartInZone hands a zone to LightingManager and sends the event that starts the fade, and
 * RunFrames moves it on. Results come from the bend shader, the global shader values and the
 * camera, whose children are the weather. Without m_transitionLerpTime a fade takes about 60
 * frames, and the fog starts out at 60.
 */
#include "presentation/world/ZoneLighting.h"
#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "platform/world/Camera.h"
#include "platform/world/World.h"
#include "presentation/world/GlobalBendShader.h"
#include "presentation/world/LightingManager.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

class Lighting : public EngineTest {
protected:
    Lighting() {
        m_camera = InstantiateXml(R"(<object>
            <GlobalBendShader/><ClipPlayer/><LightingManager m_tunnelLight="tunnel"/>
            <object name="tunnel" active="false"><ZoneLighting><m_lightingData>
              <item m_fogStartDistance="0" m_transitionLerpTime="2"/>
            </m_lightingData></ZoneLighting></object>
            <object tag="MainCamera" position="1 2 3"><Camera/></object></object>)")
                       .GetInSubtree<Camera>();
        RunFrames(1);
    }

    static void StartInZone(const std::string& entries) {
        LightingManager::Instance()->LoadZoneLighting(*ReadXmlTemplate(Format(R"(<object>
            <ZoneLighting m_environmentalEffect="rain"><m_lightingData>{0}</m_lightingData></ZoneLighting>
            <object name="rain" active="false"/></object>)",
                                                                              entries))
                                                           .Get<ZoneLighting>());
        // The fade begins with this event, so sending it again later is enough to restart it.
        PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    }
    static float FogStart() { return GlobalBendShader::Instance()->FogStartDistance(); }
    static glm::vec4 Global(std::string_view name) { return *World::Globals().Find(ShaderName(name)); }
    auto Weather() const { return m_camera->Owner().Children(); }

    Ref<Camera> m_camera;
};

TEST_F(Lighting, FadesTheLightFogAndBackgroundToTheZone) {
    StartInZone(R"(<item m_ambientLightColor="#000000" m_fogLightColor="#FF0000" m_fogStartDistance="20"
                         m_fogFadeDistance="50"/>)");
    RunFrames(30);
    // Halfway through the fade from 60 to 20.
    EXPECT_NEAR(FogStart(), 40, 1);
    EXPECT_NEAR(Global("_Ambient").r, 0.5f, 0.03f);
    RunFrames(35);
    // 65 frames are past the end of the fade, so exact values can be compared. The second number
    // is the reciprocal of the fade distance, 1 / 50.
    EXPECT_EQ(Global("_FogParameters"), glm::vec4(20, 1 / 50.0f, 0, 0));
    EXPECT_EQ(Global("_FogColor"), glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(m_camera->background, Color::Rgb(0xFF0000));
}

TEST_F(Lighting, UsesTheFirstEntryForTheDeviceAndAlwaysReplacesTheWeather) {
    // An entry for device 1 does not suit the test device. The first case has no other, so the fog
    // keeps its 60; in the second, 20 wins because it comes before 30.
    const std::pair<std::string, float> cases[] = {
        {R"(<item m_supportedDevices="1" m_fogStartDistance="10" m_transitionLerpTime="0"/>)", 60},
        {R"(<item m_supportedDevices="1" m_fogStartDistance="10"/>
            <item m_fogStartDistance="20" m_transitionLerpTime="0"/><item m_fogStartDistance="30"/>)",
         20}};
    for (const auto& [entries, fogStart] : cases) {
        StartInZone(entries);
        RunFrames(2);
        EXPECT_EQ(FogStart(), fogStart);
        // A single child in the second round too means that the earlier rain was removed.
        ASSERT_EQ(Weather().size(), 1u);
        EXPECT_TRUE(Weather()[0]->IsActive());
        EXPECT_EQ(Weather()[0]->Position(), glm::vec3(1, 2, 3));
    }
}

TEST_F(Lighting, ARepeatedSwitchRestartsTheFadeFromTheShownLight) {
    StartInZone(R"(<item m_fogStartDistance="100"/>)");
    RunFrames(30);
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    RunFrames(15);
    EXPECT_NEAR(FogStart(), 85, 1); // a quarter of the way from 80 to 100
    RunFrames(50);
    EXPECT_EQ(FogStart(), 100);
}

TEST_F(Lighting, ATunnelTakesOverMidFadeAndLastsUntilTheSwapSelection) {
    StartInZone(R"(<item m_fogStartDistance="100"/>)");
    RunFrames(30);
    PQEventDispatch::GenerateEvent(EventNames::EnterTunnel);
    // The tunnel's transition of 2 lasts 120 frames, so 60 are half of it. Its lighting names no
    // m_environmentalEffect, which leaves no weather.
    RunFrames(60);
    EXPECT_NEAR(FogStart(), 40, 1.5f); // halfway from 80 to 0
    EXPECT_TRUE(Weather().empty());

    PQEventDispatch::GenerateEvent(EventNames::ExitTunnel);
    // Leaving the tunnel does not switch back: the fade runs on to 0, as 60 + 70 frames exceed
    // 120.
    RunFrames(70);
    EXPECT_EQ(FogStart(), 0);

    PQEventDispatch::GenerateEvent(EventNames::TeamSwapCharacterSelected);
    RunFrames(70);
    EXPECT_EQ(FogStart(), 100);
    EXPECT_EQ(Weather().size(), 1u);
}

} // namespace
