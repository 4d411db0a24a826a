/*
 * Plays clips on a small figure and compares its look, put into words, with the one expected
 * during and after them. The fixture builds the figure, a camera and the materials, `Make` turns
 * clips in JSON into a playing timeline, and `Looks` describes the result. Time moves only through
 * `Advance`, so the steps decide which clips and markers a frame meets. The last tests do without
 * `Looks` and check the markers and particles of a timeline directly.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/testing/Waiting.h"
#include "engine/Components.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "fight/camera/CameraController.h"
#include "fight/clips/TimelineClips.h"
#include "fight/effects/ParticleSystemController.h"
#include "fight/effects/PropsController.h"
#include "fight/figures/MaterialController.h"
#include "fight/timelines/TimelineDirector.h"
#include "fight/visuals/GameBehaviour.h"
#include "render/pipeline/PostProcessProfile.h"

namespace fight {
namespace {

using engine::Node;

/// A figure with a hat, a cane and a hand, and a camera that looks at it.
class TimelineClips : public testing::Test {
protected:
    TimelineClips() {
        // Clips in JSON are named by their class, so the kinds must be registered before `Make`
        // reads any.
        TimelineClip::SetKinds(TimelineClipKinds());
        _skin.SetName("skin");
        _bark.SetName("bark");
        Figure = &Node::Create("Figure");
        // The figure stays inactive until its components have their data. The props are resolved
        // after that.
        Figure->SetActive(false);
        auto& props = Figure->AddComponent<PropsController>();
        for (const char* const name : {"hat", "cane"}) {
            // The node has the same name as the prop, so the prop's relative path leads to it.
            Node::Create(name, Figure);
            props.Props.emplace_back();
            props.Props.back().Name = props.Props.back().RelativeTransformPath = name;
        }
        // Only the hat shows by default, which makes "hat skin" the usual look. The state "dance"
        // reverses this by hiding the hat and showing the cane.
        props.Props.front().EnabledByDefault = true;
        props.States = {{"dance", {{"hat", false}, {"cane", true}}}};
        Node::Create("Hand", Figure).SetLocalPosition({0, 2, 0});
        Figure->AddComponent<AttachmentTransforms>().Transforms = {{}};
        auto& hand = Figure->GetComponent<AttachmentTransforms>()->Transforms.front();
        hand.ID = hand.Path = "Hand";
        Figure->GetComponent<AttachmentTransforms>()->AfterLoad();

        _renderer = &Figure->AddComponent<engine::MeshRenderer>();
        _renderer->SharedMaterials = {_skin};
        auto& looks = Figure->AddComponent<MaterialController>();
        // A state names a look set, and the set names the materials: "planted" leads to "tree" and
        // so to the bark.
        looks.LookSets = {{"usual", {{"", {_skin}}}}, {"tree", {{"", {_bark}}}}};
        looks.States = {{"default_state", "usual"}, {"planted", "tree"}};
        Figure->SetActive(true);
        props.ResolveProps();

        _camera = &Node::Create("Rig").AddComponent<CameraController>();
        Node::Create("Fight").AddComponent<GameBehaviour>();
        Node& eye = Node::Create("Eye");
        eye.Tag = "MainCamera";
        eye.AddComponent<engine::Camera>();
        // `PostProcessClip` searches the main camera's own node for a volume, so it has to be on
        // the same node as the camera.
        _effects = &eye.AddComponent<render::PostProcessVolume>();
    }

    /// Creates a timeline of one second with these clips and a child node "trail".
    TimelineDirector& Make(const std::string& clips) {
        Node& node = Node::Create("Timeline");
        // The director gets its fields while the node is inactive, so it never runs half-filled.
        node.SetActive(false);
        Node::Create("trail", &node);
        auto& director = node.AddComponent<TimelineDirector>();
        // `ReadFields` gets the object as an untyped pointer along with its class. The cast to
        // void yields the address of the complete object, whichever base the reference refers to.
        engine::ReadFields(base::ParseJson(R"({"Duration": 1, "Tracks": [)" + clips + "]}"),
                           director.Class(), dynamic_cast<void*>(&director), &node,
                           [this](std::string_view name) -> engine::Object* {
                               // The names in the JSON stand for the fixture's own objects, and
                               // others give null. The cast gives the innermost branch the common
                               // base type; with a plain nullptr, the pointers to a material and
                               // to a profile would have no type in common.
                               return name == "skin"   ? &_skin
                                      : name == "bark" ? &_bark
                                      : name == "haze" ? &_haze
                                                       : static_cast<engine::Object*>(nullptr);
                           });
        node.SetActive(true);
        // The figure is what the clips find as their character, so it must be bound before a clip
        // starts.
        director.SetBindings({}, Figure);
        director.Play();
        return director;
    }

    // Adds words in a fixed order and only for what differs from a plain figure, so a forgotten
    // effect shows up as extra text in any comparison.
    std::string Looks(const TimelineDirector& timeline) const {
        std::string text;
        for (const char* const prop : {"hat", "cane"}) {
            if (Figure->Find(prop)->ActiveSelf()) text += std::string(prop) + " ";
        }
        text += _renderer->SharedMaterials.front()->Name();
        // There may be no block as long as nothing has set a property, which counts as no glow.
        const auto* const block = _renderer->PropertyBlock(0);
        const float glow = block ? block->GetVector(engine::ToPropertyId("_EmissionColor")).x : 0;
        // Rounding hides small errors of the blending. A single clip reads as 2, because the sum
        // starts at 1 and the clip adds 1.
        if (glow > 0) text += " glows by " + std::to_string(std::lround(glow));
        if (_skin.IsKeywordEnabled(engine::ToPropertyId("_ALPHATEST_ON"))) text += " with holes";
        // An attached trail has left the timeline's node, so its absence there is the sign that it
        // is attached.
        if (!timeline.SceneNode().Find("trail")) text += " with a trail";
        if (_camera->Shakes.Evaluate(0).SqrLength() > 0) text += " shaken";
        if (_effects->Profile) text += " in a haze";
        if (_effects->Weight < 1) text += " that fades";
        if (_camera->Modifiers.HasActiveModifiers()) text += " from elsewhere";
        return text;
    }

    engine::World _world;
    // Declared before the materials because they are constructed from it. Its emission is black by
    // default, so only a clip can make the figure glow.
    engine::Shader _shader{"paint",
                           "#pragma property _EmissionColor Color 0 0 0 1\n#pragma pass Forward\n"};
    engine::Material _skin{_shader}, _bark{_shader};
    Node* Figure;
    engine::MeshRenderer* _renderer;
    CameraController* _camera;
    render::PostProcessProfile _haze;
    render::PostProcessVolume* _effects;
};

// The clips play one after another on the same figure and camera. What a clip fails to undo would
// therefore also spoil the cases after it.
TEST_F(TimelineClips, ChangeAFigureDuringAndAfterTheClip) {
    const std::string usual = "hat skin";
    // `Clip` starts with the bare class name because the loop puts the "class" key in front of it.
    // `Afterwards` differs from the usual look for clips whose change is meant to last.
    const struct {
        const char* Clip;
        std::string During, Afterwards;
    } cases[] = {
        {R"("TogglePropClip", "PropName": "cane", "Active": true)", "hat cane skin",
         "hat cane skin"},
        {R"("TogglePropClip", "PropName": "hat", "ResetPropOnStop": true)", "skin", usual},
        {R"("SwitchPropStateClip", "StateName": "dance")", "cane skin", "cane skin"},
        {R"("SwitchPropStateClip", "StateName": "dance", "ResetStateOnStop": true)", "cane skin",
         usual},
        {R"("StackPropStateClip", "StateName": "dance")", "cane skin", usual},
        {R"("StackPropStateClip", "StateName": "dance", "Additive": true)", "hat cane skin", usual},
        {R"("SwapMaterialClip", "CurrentMaterial": "skin", "SwapMaterial": "bark")", "hat bark",
         "hat bark"},
        {R"("SwitchMaterialStateClip", "MaterialStateName": "planted")", "hat bark", "hat bark"},
        {R"("SetShaderEmissiveColorClip", "TargetMaterial": "skin")", "hat skin glows by 2", usual},
        {R"("SetShaderAlphaCutoffClip", "TargetMaterial": "skin")", "hat skin with holes", usual},
        {R"("AttachToCharacterClip", "Object": "trail", "Settings": {"AttachmentID": "Hand"})",
         "hat skin with a trail", usual},
        {R"("GameplayCameraShakeClip", "Settings": {"Amplitude": 9, "Frequency": 3})",
         "hat skin shaken", usual},
        {R"("OstrelShakeClip", "ImpulseIntensity": "Big")", "hat skin shaken", usual},
        {R"("GameplayCameraModifierClip", "Settings": {"Distance": 3})", "hat skin from elsewhere",
         usual},
        {R"("PostProcessClip", "Profile": "haze")", "hat skin in a haze", usual},
        {R"("PostProcessClip", "Profile": "haze", "BlendOutTime": 0.15)",
         "hat skin in a haze that fades", usual},
        {R"("InvulnerabilityClip")", usual, usual},
        {R"("SlideControlClip", "Distance": 2)", usual, usual},
    };
    for (const auto& [clip, during, afterwards] : cases) {
        TimelineDirector& timeline =
            Make(R"({"From": 0.2, "To": 0.4, "class": )" + std::string(clip) + "}");
        // The three steps reach 0.1, 0.3 and 0.5 seconds: before, within and after the clip. At
        // 0.3 a fade of 0.15 has 0.1 seconds left, so the weight is about 0.67 and the haze
        // "fades".
        timeline.Advance(0.1f);
        EXPECT_EQ(Looks(timeline), usual) << clip;
        timeline.Advance(0.2f);
        EXPECT_EQ(Looks(timeline), during) << clip;
        timeline.Advance(0.2f);
        EXPECT_EQ(Looks(timeline), afterwards) << clip;
        // The timeline must be gone before the next one plays on the same figure.
        DestroyNow(timeline.SceneNode());
        // Undoes the lasting changes to props and materials. The camera and its volume are not
        // reset here, so their clips have to clean up after themselves.
        Figure->GetComponent<PropsController>()->SwitchToDefaultState();
        Figure->GetComponent<MaterialController>()->SwitchToDefaultState();
    }
}

// Clips look up their targets only when they play, since these may not exist before.
TEST_F(TimelineClips, PlayThePropAnimationsOfTheirOwner) {
    // The animation lifts its node evenly from 0 to 2 within one second, so the height is twice
    // the clip's time.
    const engine::Content content{std::map<std::string, std::string>{
        {"lids/open.data.json", R"({"class": "AnimationClip", "Tracks": [
            {"Keys": [{"Time": 0}, {"Time": 1, "Position": [0, 2, 0], "Ease": "Linear"}]}]})"}}};
    engine::RegisterComponents();
    engine::AssetSystem assets{content.Settings()};
    base::Await(assets.Initialize());
    // The timeline already plays here, still bound to the figure and before the chest exists. That
    // works because the clip does not start until 0.2 seconds, when the chest is bound.
    TimelineDirector& timeline = Make(R"({"class": "PropAnimationClip", "PropName": "lid",
        "AnimationId": "open", "From": 0.2, "To": 0.8})");

    Node& chest = Node::Create("Chest");
    chest.SetActive(false);
    const Node& lid = Node::Create("lid", &chest);
    auto& props = chest.AddComponent<PropsController>();
    props.Props.emplace_back();
    props.Props.back().Name = props.Props.back().RelativeTransformPath = "lid";
    props.Props.back().EnabledByDefault = true;
    // Maps the clip's `AnimationId` to the asset defined at the top of the test.
    props.Animations = {{"open", "lids/open"}};
    chest.SetActive(true);
    props.ResolveProps();
    timeline.SetBindings({}, &chest);
    const auto heightAfter = [&](float seconds) {
        timeline.Advance(seconds);
        // The clip only sets the time, so the pose is evaluated by hand. The animator is missing
        // until the clip starts, since the clip itself adds it.
        if (auto* const animator = lid.GetComponent<engine::NodeAnimator>()) animator->Evaluate();
        return lid.LocalPosition().y;
    };
    EXPECT_EQ(heightAfter(0.1f), 0);
    // The timeline is at 0.7 seconds and the clip at 0.5, halfway up.
    EXPECT_NEAR(heightAfter(0.6f), 1, 0.01f);
    // At 0.9 seconds the clip is over, and its end has put the lid back.
    EXPECT_EQ(heightAfter(0.2f), 0);
}

// Two overlapping clips together are as strong as a single one.
TEST_F(TimelineClips, BlendInsteadOfAddingUp) {
    // The object is left open so that each use can add its own times.
    const char* const glow = R"({"class": "SetShaderEmissiveColorClip", "TargetMaterial": "skin",)";
    TimelineDirector& timeline = Make(std::string(glow) + R"("From": 0.2, "To": 0.6},)" + glow +
                                      R"("From": 0.4, "To": 0.8})");
    // At 0.3 seconds only the first clip plays, which gives the strength to compare with.
    timeline.Advance(0.3f);
    EXPECT_EQ(Looks(timeline), "hat skin glows by 2");
    // At 0.5 seconds both play. Added at full strength they would give 1 + 1 + 1 = 3, but weights
    // that total 1 keep it at 2.
    timeline.Advance(0.2f);
    EXPECT_EQ(Looks(timeline), "hat skin glows by 2");
}

TEST_F(TimelineClips, OverlappingPostProcessClipsAreFullyRemoved) {
    const char* const haze = R"({"class": "PostProcessClip", "Profile": "haze", )";
    TimelineDirector& timeline = Make(std::string(haze) + R"("From": 0.1, "To": 0.3},)" + haze +
                                      R"("From": 0.2, "To": 0.5})");
    // Small steps make the clips overlap between 0.2 and 0.3 seconds, and the last one ends after
    // both, at 0.6.
    for (int i = 0; i < 6; ++i) timeline.Advance(0.1f);
    EXPECT_EQ(Looks(timeline), "hat skin");
}

TEST_F(TimelineClips, EndWithTheirTimelineAndLastAtLeastOneFrame) {
    const char* const dance = R"({"class": "StackPropStateClip", "StateName": "dance")";
    // The first clip lasts a hundredth of a second. The second has no end of its own and so
    // depends on the timeline's.
    TimelineDirector& timeline =
        Make(std::string(dance) + R"(, "From": 0.1, "To": 0.11},)" + dance + R"(, "From": 0.5})");
    // This step jumps over the whole first clip, from 0 to 0.2 seconds, yet the frame must still
    // show it. The next step ends it.
    timeline.Advance(0.2f);
    EXPECT_EQ(Looks(timeline), "cane skin");
    timeline.Advance(0.1f);
    EXPECT_EQ(Looks(timeline), "hat skin");
    timeline.Advance(0.3f);
    EXPECT_EQ(Looks(timeline), "cane skin");
    // Interrupting at 0.6 seconds, before the regular end at 1, must also take back the pushed
    // state.
    timeline.Interrupt();
    timeline.Advance(0.1f);
    EXPECT_EQ(Looks(timeline), "hat skin");
}

// Markers at the very end of a loop are passed before the loop restarts.
TEST_F(TimelineClips, LoopsPassAllTheirMarkers) {
    // `Make` has already started the timeline, so it is played again once the markers and the loop
    // mode are set.
    TimelineDirector& timeline = Make("");
    timeline.VfxMarkers = {{.Time = 0}, {.Time = 0.95f}};
    timeline.SetWrapMode(TimelineWrapMode::Loop);
    std::string passed;
    timeline.OnMarker = [&](const VfxTimelineMarker& marker, float) {
        passed += marker.Time > 0 ? "end " : "begin ";
    };
    timeline.Play();
    // The steps add up to 2.1 seconds, two full loops and the start of a third. The step from 0.9
    // to 1.2 crosses the marker at 0.95 and the restart at once, and has to report them in this
    // order.
    for (int i = 0; i < 7; ++i) timeline.Advance(0.3f);
    EXPECT_EQ(passed, "begin end begin end begin ");
}

// Starting at 0.5 and advancing to 0.55 reports the marker at 0.4 as 0.15 seconds late, hence
// "15". The one at 0.1 is too old to be reported, and the one at 0.7 is still to come.
TEST_F(TimelineClips, ALateStartStillPassesRecentMarkers) {
    TimelineDirector& timeline = Make("");
    timeline.VfxMarkers = {{.Time = 0.1f}, {.Time = 0.4f}, {.Time = 0.7f}};
    std::string passed;
    timeline.OnMarker = [&](const VfxTimelineMarker&, float late) {
        passed += std::to_string(std::lround(late * 100)) + " ";
    };
    timeline.SetTime(0.5f);
    timeline.Play();
    timeline.Advance(0.05f);
    EXPECT_EQ(passed, "15 ");
}

TEST_F(TimelineClips, ParticlesFadeOutUnlessKilled) {
    for (const bool kills : {false, true}) {
        Node& node = Node::Create("Timeline");
        node.SetActive(false);
        Node& sparks = Node::Create("sparks", &node);
        auto& particles = sparks.AddComponent<engine::ParticleSystem>();
        particles.Burst = 3;
        sparks.AddComponent<ParticleSystemController>().KillOnStop = kills;
        auto& timeline = node.AddComponent<TimelineDirector>();
        timeline.Duration = 1;
        timeline.Shows.emplace_back().Node = "sparks";
        timeline.Shows.front().To = 0.2f;
        node.SetActive(true);
        timeline.Play();
        timeline.Advance(0.1f);
        EXPECT_FALSE(particles.Particles().empty());
        // At 0.3 seconds the node's show, which lasts until 0.2, is over. Without `KillOnStop` the
        // particles live on, and their node has to stay active for them to fade out.
        timeline.Advance(0.2f);
        EXPECT_EQ(particles.Particles().empty(), kills);
        EXPECT_EQ(sparks.ActiveSelf(), !kills);
        // Stopping the timeline itself leaves nothing behind, whichever way the particles are set.
        timeline.Stop();
        EXPECT_TRUE(particles.Particles().empty());
        EXPECT_FALSE(sparks.ActiveSelf());
    }
}

}  // namespace
}  // namespace fight
