/*
 * Checks what is derived from the device: the graphics scores, the shader LOD and render scale,
 * and the texture resolution, as well as configuration messages that change particle systems. The
 * tests overwrite the process-wide device and configuration, run the code under test and compare
 * its result with fixed numbers. The fixture puts the shared state back after each test, so the
 * tests don't depend on their order.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/particles/ParticleSystem.h"
#include "render/device/MxGpuScore.h"
#include "render/device/MxParticleLodHelper.h"
#include "render/device/MxPerfEstimator.h"
#include "render/device/MxTextureMipLimiter.h"
#include "render/pipeline/MxPlayerConnectionSupport.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

constexpr int Arm = 0x13B5, Qualcomm = 0x5143, Samsung = 0x144D;

/// Lets tests change the device's properties, and restores them afterwards.
struct DeviceTest : testing::Test {
    ~DeviceTest() override {
        // The device is restored first because the workload is computed from it.
        device = own;
        MxPerfEstimator::UpdateDesiredWorkload();
        MxRenderingConfig::Instance = {};
        engine::QualitySettings::Current() = {};
    }
    void PoseAsPhone(int vendor, unsigned id, const char* name) {
        device.Platform = 11;
        device.GraphicsApi = engine::GraphicsApi::Vulkan;
        device.GraphicsVendorId = vendor;
        device.GraphicsDeviceId = static_cast<int>(id);
        device.GraphicsName = name;
        // The diagonal is about 2632 pixels, or 6.1 inches at 431 dpi. That is below the limit of
        // 7 in `ChassisFactor`, so scores of this phone contain the factor 0.85.
        device.ScreenWidth = 2400;
        device.ScreenHeight = 1080;
        device.Dpi = 431;
    }
    engine::Device& device = engine::Device::Current();
    // This must be a copy, not a reference, and it is made before the test body changes anything.
    const engine::Device own = device;
};

TEST_F(DeviceTest, ScoresPhonesByTheirGraphicsProcessors) {
    using MxGpuDeviceVulkanVendorRecordsArm64::GetEstimatedGpuScore;
    // Apart from the unknown vendor, a score is 0.85 * Gflops / 3500. For example, 2148 Gflops
    // give 0.521657, and 121 give 0.029386. The Samsung number 0x1000 lies below all known ones of
    // that vendor, which leads to the entry 0x73A0.
    const struct {
        int Vendor;
        unsigned Device;
        const char* Name;
        float Score;
    } cases[] = {
        {Qualcomm, 0x43050A01, "Adreno (TM) 740", 0.521657f},
        {Qualcomm, 0x43050A07, "Adreno (TM) 740", 0.521657f},  // the nearest known device below
        {Arm, 0x90930010, "Mali-G57 MC2", 0.029386f},          // identified by its name
        {Arm, 0x90930010, "Mali-G57", 0.043471f},              // no name matches
        {Samsung, 0x1000, "Xclipse", 0.243586f},               // the vendor's lowest device
        {0x1234, 1, "Unknown", 1},
    };
    for (const auto& [vendor, id, name, score] : cases) {
        PoseAsPhone(vendor, id, name);
        EXPECT_NEAR(GetEstimatedGpuScore(), score, 1e-6f) << name;
    }
    PoseAsPhone(Qualcomm, 0x44050A31, "Adreno (TM) 840");
    // 2632 pixels at 300 dpi are 8.8 inches, so the factor becomes 1, and 3686 Gflops yield
    // 1.053143.
    device.Dpi = 300;  // a tablet
    EXPECT_NEAR(GetEstimatedGpuScore(), 1.053143f, 1e-6f);
    device.GraphicsApi = engine::GraphicsApi::OpenGLES3;
    EXPECT_EQ(GetEstimatedGpuScore(), 1);
}

TEST_F(DeviceTest, ScoresPhonesByTheirModels) {
    // The cases go through the lookup steps in turn. A listed model wins even if the graphics name
    // suggests a faster chip, and "iPad8,8" and "iPad8,9" lie on both sides of a range limit.
    // "iPhone19,1" isn't listed, so its chip decides. "iPhone17,9" and "iPad9,1" have no chip name
    // and fall back to their generation. "iPad99" lacks the comma, which leaves the constant.
    const struct {
        const char *Model, *Graphics;
        float Score;
    } cases[] = {{"iPhone10,1", "Apple A19 Pro GPU", 0.2324f},
                 {"iPad8,8", "", 0.4416f},
                 {"iPad8,9", "", 0.4608f},
                 {"iPhone19,1", "Apple A19 Pro GPU", 0.738f},
                 {"iPhone19,1", "Apple A19 GPU", 0.697f},
                 {"iPhone17,9", "", 0.615f},
                 {"iPad9,1", "", 0.3162f},
                 {"iPad99", "", 0.3f}};
    for (const auto& [model, graphics, score] : cases) {
        device.Model = model;
        device.GraphicsName = graphics;
        // Exact comparison works because the scores are returned from the tables without
        // arithmetic.
        EXPECT_EQ(MxGpuDeviceAppleFingerprint::GetEstimatedGpuScore(), score) << model;
    }
}

TEST_F(DeviceTest, ShaderLodAndResolutionDependOnTheDevice) {
    // Both heights lead to the same 756 lines: 1080 * 0.7 and 720 * 1.05.
    const struct {
        unsigned Device;
        const char* Name;
        int Height;
        float ShaderLod, RenderScale;
    } cases[] = {{0x90930010, "Mali-G57 MC2", 1080, 0.25f, 0.7f},
                 {0x90930010, "Mali-G57 MC2", 720, 0.25f, 1.05f}};
    const auto estimate = [this] {
        // The update runs for platform 13 and then for 11, so each estimate follows a change of
        // platform. The result is the one for 11.
        for (const int platform : {13, 11}) {
            device.Platform = platform;
            MxPerfEstimator::UpdateDesiredWorkload();
        }
        return MxScreenWorkload::GetCurrent();
    };
    for (const auto& [id, name, height, lod, scale] : cases) {
        PoseAsPhone(Arm, id, name);
        device.ScreenHeight = height;
        EXPECT_EQ(estimate(), (MxScreenWorkload{true, 2, lod, scale}));
    }
    PoseAsPhone(Qualcomm, 0x43050A01, "Adreno (TM) 740");
    EXPECT_EQ(estimate(), (MxScreenWorkload{true, 2, 1, 0.9f}));
    // With no platform in this set, the same phone gets a shader LOD of 0.75 at full resolution
    // instead of 1 at 0.9.
    MxRenderingConfig::Instance.builtinStaticRenderScalePlatforms = MxPlatformFlags::None;
    MxPerfEstimator::UpdateDesiredWorkload();
    EXPECT_EQ(MxScreenWorkload::GetCurrent(), (MxScreenWorkload{true, 2, 0.75f, 1}));

    EXPECT_EQ(MxSceneWorkload::GetWorkload(1).lightmapMem, 26'464'269u);
    EXPECT_TRUE(MxSceneWorkload::GetWorkload(0).IsWithinBudget(MxSceneWorkload::GetCurrent()));
    // The check two lines above passed with the default configuration. With level 1 as the desired
    // workload, the budget of level 0 is exceeded.
    MxRenderingConfig::Instance.desiredSceneWorkload = MxSceneWorkload::GetWorkload(1);
    MxRenderingConfig::Instance.desiredSceneWorkload.enabled = true;
    EXPECT_FALSE(MxSceneWorkload::GetWorkload(0).IsWithinBudget(MxSceneWorkload::GetCurrent()));
}

TEST_F(DeviceTest, TextureResolutionDependsOnTheMemory) {
    // An override of 0 leaves the decision to the memory; any other tested value replaces it, so
    // 3000 with a large budget gets full resolution. 16,384,000 is the smallest budget that still
    // gives limit 2.
    const struct {
        int Memory, Override, Limit;
    } cases[] = {{3000, 0, 1},          {6000, 0, 0},          {6000, 70'000'000, 1},
                 {6000, 16'384'000, 2}, {6000, 16'383'999, 3}, {3000, 300'000'000, 0}};
    for (const auto& [memory, budget, limit] : cases) {
        device.SystemMemory = memory;
        MxRenderingConfig::Instance.overrideTextureMemoryBudget = budget;
        MxTextureMipLimiter::BeforeRender();
        EXPECT_EQ(engine::QualitySettings::Current().MipLimit, limit) << memory << " " << budget;
    }
}

TEST_F(DeviceTest, TheDeviceProfileCanEditParticleSystems) {
    engine::World world;
    world.CreateScene("scene");
    engine::Shader shader("Shader", "#pragma property _Mode Float 0\n#pragma pass Test");
    engine::Material additive(shader), fading(shader);
    additive.Properties.SetFloat(MxShaderIds::Mode, 5);
    fading.Properties.SetFloat(MxShaderIds::Mode, 2);
    engine::Node& node = engine::Node::Create("sparks");
    auto& particles = node.AddComponent<engine::ParticleSystem>();
    particles.SharedMaterials = {additive, fading};
    auto& helper = node.AddComponent<MxParticleLodHelper>();
    // The ranges are interpolated by `particleLod`: at 0.5 the emission rate is 0.2 + 0.5 * 0.8 =
    // 0.6, and at 0 the color scale is 0.05.
    helper.lodRangeEmitRate = {0.2f, 1};
    helper.lodRangeColorScale = {0.05f, 1};
    helper.lodRangeActive = {-1, 1};

    const std::string guid = MxConnectionHelper::GetTypeGuid("MxRenderingConfig");
    MxPlayerConnectionSupport::Receive(guid, R"({"particleLod": 0.5, "bloomCheap": true})");
    EXPECT_TRUE(MxRenderingConfig::Instance.bloomCheap);
    // The message takes effect at once, without a frame in between.
    EXPECT_FLOAT_EQ(particles.RateShare, 0.6f);
    EXPECT_THROW(MxPlayerConnectionSupport::Receive(guid, "{"), base::FormatError);
    EXPECT_THROW(MxPlayerConnectionSupport::Receive("other", "{}"), base::NotFoundError);
    // Messages that are malformed or have an unknown type throw and leave the configuration as it
    // was.
    EXPECT_TRUE(MxRenderingConfig::Instance.bloomCheap);

    MxPlayerConnectionSupport::Receive(guid, R"({"particleLod": 0})");
    const engine::PropertyId color = engine::ToPropertyId("_LodScaleColor");
    // The blocks are numbered like the materials. Their `_Mode` decides the first component, 10
    // for mode 5 and 1 for mode 2, while the last one is the color scale.
    EXPECT_EQ(particles.PropertyBlock(0)->GetVector(color), engine::Vector4(10, 1, 10, 0.05f));
    EXPECT_EQ(particles.PropertyBlock(1)->GetVector(color), engine::Vector4(1, 1, 10, 0.05f));
    // 1.2 lies outside the active range from -1 to 1, which disables the system.
    MxPlayerConnectionSupport::Receive(guid, R"({"particleLod": 1.2})");
    EXPECT_FALSE(particles.Enabled());
}

}  // namespace
}  // namespace render
