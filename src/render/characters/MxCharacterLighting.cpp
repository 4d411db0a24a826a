/*
 * Works out the light that characters receive and sends it to shaders as global constants.
 * BeginCamera has to run first for each camera: it blends the characters' main light and builds a
 * light rig for each side, with positions relative to the rig anchor. SetRenderingLayerConstants
 * then runs for each layer to be drawn, compares with what it sent last and skips what is still
 * current. It mixes the layer's intents into the rim light, so MxCharacterLayerResolver must have
 * updated its layers earlier in the frame.
 */
#include "render/characters/MxCharacterLighting.h"

#include "engine/core/Node.h"
#include "engine/math/ColorSpace.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {

using engine::Clamp01, engine::CommandList, engine::Lerp, engine::Vector4;
using Layer = MxRenderingLayerIndex;

namespace {

/// Returns the light for intros and outros, which show a single fighter.
MxMainLightOverrides CinematicOverrides() {
    using enum MxRendererWorldSubStateId;
    const MxStylizedShadingConfig& shading = MxEnvironmentSettings::GetStylizedShading();
    // Flips only the yaw, and only with autoMirror set: 30 degrees for the left fighter become -30
    // for the right one, while the pitch stays.
    const auto mirrored = [](MxMainLightOverrides overrides) {
        if (overrides.autoMirror) overrides.yawAngle = -overrides.yawAngle;
        return overrides;
    };
    switch (MxRendererWorldContext::SubStateId) {
        case FightIntroLeft:
            return shading.mainLightOverrideIntroCinematic;
        case FightIntroRight:
            return mirrored(shading.mainLightOverrideIntroCinematic);
        case FightOutroLeft:
        case FightPostFightLeft:
            return shading.mainLightOverrideOutroCinematic;
        case FightOutroRight:
        case FightPostFightRight:
            return mirrored(shading.mainLightOverrideOutroCinematic);
        default:
            return {};
    }
}

Vector4 ToVector(Vector3 v) { return {v.x, v.y, v.z, 0}; }

}  // namespace

MxMainLight MxCharacterVirtualMainLight::GetCharacterMainLight(
    const MxMainLight& scene, const MxMainLightOverrides& overrides) {
    MxMainLight light = scene;
    const auto blend = [&light](bool isOfScene) {
        for (const MxCharacterVirtualMainLight* const each : ActiveComponents()) {
            const Layer layer = each->RenderingLayerIndex;
            // One pass takes the components on the Default layer, the other pass those on the
            // remaining layers.
            if ((layer == Layer::Default) != isOfScene) continue;
            const Config& own = each->config;
            const bool isMirrored = own.autoMirror && MxRenderingLayerMask::IsRightSide(layer);
            const MxMainLight target{own.intensity,
                                     own.color,
                                     {own.angles.x, isMirrored ? -own.angles.y : own.angles.y}};
            // Blends from the result so far, not from the scene's light, so components stack and
            // their order matters. Two of them with weight 0.5 that enable the same property leave
            // a quarter of its original value.
            light = MxMainLight::Lerp(light, target, Clamp01(own.weight), own.enabledProperties);
        }
    };
    // Cinematic angles replace the pitch or yaw outright, so they discard what the scene's
    // components did to that angle. Components on fighters' layers come last and can still change
    // it.
    blend(true);
    if (MxBits::Any(overrides.enabledProperties, MxMainLightPropMask::PitchAngle)) {
        light.eulerAngles.x = overrides.pitchAngle;
    }
    if (MxBits::Any(overrides.enabledProperties, MxMainLightPropMask::YawAngle)) {
        light.eulerAngles.y = overrides.yawAngle;
    }
    blend(false);
    return light;
}

void MxCharacterLighting::BeginCamera(const engine::CameraView& view) {
    const MxEnvironmentSettings::Properties& scene = MxEnvironmentSettings::GetActive();
    for (const MxCharacterLightRig* const rig :
         {&scene.leftTeamLightRig, &scene.rightTeamLightRig}) {
        for (const auto& light : rig->lights) {
            auto* const lamp = light ? light->SceneNode().GetComponent<engine::Light>() : nullptr;
            // The lamps only supply data for the rigs. MakeRig tests whether the rig's component
            // is running, not the lamp, so a lamp switched off here still counts there.
            if (lamp) lamp->SetEnabled(false);
        }
    }
    // Makes the first layer of this camera send everything. Otherwise a layer that the previous
    // camera drew last would pass for current, although the lights and rigs are rebuilt below.
    _isScene.reset();
    _side.reset();
    _layer.reset();
    // A negative index means that the view has no main light.
    _sceneMainLight = view.MainLight >= 0
                          ? MxMainLight::Of(view.Lights[static_cast<size_t>(view.MainLight)])
                          : MxMainLight();
    _characterMainLight =
        MxCharacterVirtualMainLight::GetCharacterMainLight(_sceneMainLight, CinematicOverrides());
    _data.CharacterMainLight = _characterMainLight;

    using enum MxLightRigSetup;
    const MxCharacterLightRig &left = scene.leftTeamLightRig, &right = scene.rightTeamLightRig;
    // The index is the value of Side. The left team's rig is never mirrored.
    _rigs[1] = MakeRig(left.rimLight.Get(), left, false, false);
    // Rim light and lamps are chosen independently, so the right side can have its own rim light
    // and mirrored lamps of the left. A setup other than LeftAndRight or MirrorLeft uses the left
    // rig as it stands.
    _rigs[2] = MakeRig((scene.rimSetup == LeftAndRight ? right : left).rimLight.Get(),
                       scene.lightsSetup == LeftAndRight ? right : left,
                       scene.rimSetup == MirrorLeft, scene.lightsSetup == MirrorLeft);
}

MxCharacterLighting::LightRig MxCharacterLighting::MakeRig(const MxCharacterRimLight* rim,
                                                           const MxCharacterLightRig& lights,
                                                           bool isRimMirrored,
                                                           bool areLightsMirrored) {
    const Vector3 anchor =
        MxRendererWorldContext::GetActiveRootBoneConfig().characterLightRigAnchorPos;
    // Flips x after subtracting the anchor, so the mirror plane passes through the anchor and not
    // the world's origin. With the anchor at x = 1, a lamp at x = 3 is seen at 2, or at -2 when
    // mirrored.
    const auto seen = [anchor](const engine::Component& from, bool isMirrored) {
        Vector3 at = from.SceneNode().Position() - anchor;
        if (isMirrored) at.x = -at.x;
        return at;
    };
    LightRig rig;
    // Without a running rim light the defaults of RimLight remain, which are black with zero
    // alpha.
    if (rim && rim->IsRunning()) {
        rig.rimLight = {rim->color, rim->ramp, rim->directionAtten, rim->frenselAtten,
                        seen(*rim, isRimMirrored)};
    }
    size_t count = 0;
    for (const auto& light : lights.lights) {
        // A lamp fills two of the four entries, so the count goes 0, 2, 4 and the first two
        // suitable lamps win. Lamps skipped below use up no entries.
        if (count == rig.lightRigCompact.size()) break;
        if (!light || !light->IsRunning()) continue;
        const auto* const lamp = light->SceneNode().GetComponent<engine::Light>();
        if (!lamp || lamp->Kind != engine::LightKind::Point) continue;
        const auto* const more = light->SceneNode().GetComponent<MxAdditionalLightData>();
        // A lamp without additional data passes this test and gets a source radius of 0.
        if (more && more->quality != MxLightQuality::Default) continue;
        const Vector3 at = seen(*light, areLightsMirrored);
        const Color color = lamp->FinalColor();
        // A range of 5 gives 0.04. The lower bound avoids a division by zero: a range of 0 gives
        // 10000.
        rig.lightRigCompact[count++] = {at.x, at.y, at.z,
                                        1 / std::max(lamp->Range * lamp->Range, 1e-4f)};
        rig.lightRigCompact[count++] = {color.r, color.g, color.b, more ? more->sourceRadius : 0};
    }
    return rig;
}

void MxCharacterLighting::SetRenderingLayerConstants(CommandList& commands, Layer layer,
                                                     bool isScene) {
    using namespace MxShaderIds;
    // Tested apart from the layer and before it, because main light and wind depend on this flag
    // alone and the return below would skip them when only the flag changes.
    if (MxMath::Change(_isScene, isScene)) {
        const auto& settings = MxEnvironmentSettings::GetActive();
        const MxMainLight& light = isScene ? _sceneMainLight : _characterMainLight;
        const MxWindConfig& wind = isScene ? settings.sceneWind : settings.characterWind;
        const engine::Color color = light.color * light.intensity;
        commands.Add(CommandList::SetKeyword{MxGlobalKeywords::ENVIRONMENT, isScene});
        commands.AddGlobal(MainLightPosition, ToVector(-light.Direction()));
        commands.AddGlobal(MainLightColor, Vector4{color.r, color.g, color.b, color.a});
        commands.AddGlobal(WindAmplitude, wind.amplitude);
        commands.AddGlobal(WindFrequency, wind.frequency);
        commands.AddGlobal(WindSpeed, wind.speed);
    }
    if (!MxMath::Change(_layer, layer)) return;
    // The side also selects the rig. Contact and Count get the dark one, and layers that are
    // neither these nor on the right count as left.
    const Side side = MxRenderingLayerMask::IsRightSide(layer)           ? Side::Right
                      : layer == Layer::Contact || layer == Layer::Count ? Side::None
                                                                         : Side::Left;
    const LightRig& rig = _rigs[static_cast<size_t>(side)];
    const auto intents = MxCharacterLayerResolver::GetCoalescedIntentState(layer);
    commands.AddGlobal(FighterLayerChannelMask,
                       MxRenderingLayerMask::GetFighterLayerChannelMask(layer));
    commands.AddGlobal(SuppressPencilOutline, intents.suppressPencilOutline);
    // Sent at each change of layer, since two layers on the same side can have different intents.
    PushBlendedRimRig(commands, rig.rimLight, intents);
    // Lamps and side constants are the same for all layers of a side, so going from one left layer
    // to another ends here.
    if (!MxMath::Change(_side, side)) return;
    commands.Add(
        CommandList::SetKeyword{MxGlobalKeywords::MX_CHARACTER_RIGHT_SIDE, side == Side::Right});
    commands.AddGlobal(CharacterSide, side == Side::Right ? -1.f : 1.f);
    commands.AddGlobal(LightRigLights, rig.lightRigCompact);
}

void MxCharacterLighting::PushBlendedRimRig(
    CommandList& commands, const RimLight& rim,
    const MxCharacterLayerResolver::CoalescedIntentState& intents) {
    // The weight is clamped, so a sum of intents above 1 can't overshoot. An attenuation of 1 with
    // a blend value of 0 and weight 0.25 becomes 0.75.
    const auto mix = [](const auto& own, const auto& blend) {
        return Lerp(own, blend.value, Clamp01(blend.weight));
    };
    // Mixes before the conversion to linear, as the reverse order would give other in-between
    // colors. Alpha stays that of the rig, because the intent's color has just three components.
    const Vector3 color =
        mix(Vector3{rim.color.r, rim.color.g, rim.color.b}, intents.rimColorBlend);
    const Color light = ToLinear(Color{color.x, color.y, color.z, rim.color.a});
    commands.AddGlobal(MxShaderIds::SceneRimColor, Vector4{light.r, light.g, light.b, light.a});
    const Vector2 ramp = mix(rim.ramp, intents.rimRampBlend);
    commands.AddGlobal(MxShaderIds::SceneRimRamp, Vector4{ramp.x, ramp.y, 0, 0});
    commands.AddGlobal(MxShaderIds::SceneRimPos, ToVector(mix(rim.position, intents.rimPosBlend)));
    commands.AddGlobal(MxShaderIds::SceneRimDirectionAtten,
                       mix(rim.directionAtten, intents.rimDirectionAttenBlend));
    commands.AddGlobal(MxShaderIds::SceneRimFrenselAtten,
                       mix(rim.frenselAtten, intents.rimFrenselAttenBlend));
}

}  // namespace render
