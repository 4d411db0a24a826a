#include "engine/graphics/Shader.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#include "base/Exception.h"

namespace engine {
namespace {

// Stands for states that take a number or a property but no words; the search for a word then
// finds nothing.
constexpr std::span<const base::TypeInfo::EnumValue> NoWords() { return {}; }
// Gives ZWrite the words Off for 0 and On for 1.
enum class Switch { Off, On };
ENUM_NAMES(Switch, Off, On)

void SetState(PassState& state, const std::string& name, const std::string& text) {
    // Connects each name to the member it sets and to the words it accepts. A value is tried as a
    // property in brackets first, then as a word and finally as a number, so a new state needs
    // only its member and a line here.
    static const struct {
        const char* Name;
        StateValue PassState::*Value;
        std::span<const base::TypeInfo::EnumValue> Words;
    } States[] = {{"SrcBlend", &PassState::SrcBlend, EnumNamesOf(BlendFactor())},
                  {"DstBlend", &PassState::DstBlend, EnumNamesOf(BlendFactor())},
                  {"BlendOp", &PassState::BlendOp, EnumNamesOf(BlendOp())},
                  {"ZWrite", &PassState::ZWrite, EnumNamesOf(Switch())},
                  {"ZTest", &PassState::ZTest, EnumNamesOf(CompareFunction())},
                  {"Cull", &PassState::Cull, EnumNamesOf(CullMode())},
                  {"ColorMask", &PassState::ColorMask, NoWords()},
                  {"StencilRef", &PassState::StencilRef, NoWords()},
                  {"StencilReadMask", &PassState::StencilReadMask, NoWords()},
                  {"StencilWriteMask", &PassState::StencilWriteMask, NoWords()},
                  {"StencilComp", &PassState::StencilComp, EnumNamesOf(CompareFunction())},
                  {"StencilPass", &PassState::StencilPass, EnumNamesOf(StencilOp())},
                  {"StencilFail", &PassState::StencilFail, EnumNamesOf(StencilOp())},
                  {"StencilZFail", &PassState::StencilZFail, EnumNamesOf(StencilOp())}};
    const auto found = std::ranges::find(
        States, name, [](const auto& each) { return std::string_view(each.Name); });
    if (found == std::end(States)) throw base::FormatError("Shader: unknown state " + name);
    StateValue& value = state.*found->Value;
    // A name in brackets leaves the state to a property: [_Cull] stores 0 and the id of _Cull,
    // without the brackets. The property doesn't have to be declared before this line.
    if (text.starts_with('[')) {
        value = {0, ToPropertyId(text.substr(1, text.size() - 2))};
        return;
    }
    // Words have to match exactly: ZWrite=on isn't found here, and then fails below because it
    // isn't a number either.
    for (const auto& [word, number] : found->Words) {
        if (text == word) {
            value = static_cast<float>(number);
            return;
        }
    }
    // strtof stops at the first character that doesn't belong to a number, so a rest as in 2x is
    // an error. An empty text leaves no rest and needs its own test.
    char* end = nullptr;
    value = std::strtof(text.c_str(), &end);
    if (text.empty() || *end) throw base::FormatError("Shader: unknown state value " + text);
}

// Reads what follows the word property: a name, a type and the default. For _Cutoff Float 0.5, the
// type has index 0 and the default is stored in x, since numbers of any type share one vector.
Shader::Property ReadProperty(std::istringstream& words) {
    // The positions have to match the values of PropertyType, because the index is converted to it
    // directly. The loop below has to cover the same number of names.
    static constexpr const char* Types[] = {"Float", "Int", "Vector", "Color", "Texture"};
    std::string name, type;
    words >> name >> type;
    for (int i = 0; i < 5; ++i) {
        if (type != Types[i]) continue;
        Shader::Property property{ToPropertyId(name), static_cast<PropertyType>(i), {}, {}};
        if (property.Type == PropertyType::Texture) {
            words >> property.DefaultTexture;
        } else {
            Vector4& v = property.Default;
            // The default is optional: components without a number keep their initial values.
            words >> v.x >> v.y >> v.z >> v.w;
        }
        return property;
    }
    // Also reached when the line ends after the name, as the type is empty then.
    throw base::FormatError("Shader: unknown property type " + type);
}

}  // namespace

// Common declarations for the stages, which select their part with VERTEX, FRAGMENT or COMPUTE.
// They have to precede the shader code that uses them. The array sizes are limits for whoever
// fills them: 192 / 3 = 64 bones with three matrix rows each, 10 / 5 = 2 cascades, 32 / 4 = 8
// lamps and 16 / 4 = 4 shadows of lamps. Loops run up to the counts in the uniforms, so these must
// not exceed the limits. LampShadow() takes numbers that start at 1; with 0 the lamp is not
// shadowed.
const char* const ShaderPrelude = R"(
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler3D;
precision highp samplerCube;
precision highp sampler2DShadow;
#ifdef COMPUTE
precision highp image2D;
precision highp image3D;
#endif
uniform mat4 _ObjectToWorld;
uniform mat4 _ViewProjection;
uniform vec3 _WorldSpaceCameraPos;
uniform vec4 _ScaledScreenParams;  // width and height of the picture in pixels
uniform vec4 _Time;             // scaled game time: t/20, t, 2t, 3t
uniform vec4 _MainLightPosition;  // direction towards the light
uniform vec4 _MainLightColor;
uniform float _MainLightShadowCount;  // number of cascades; 0 if nothing casts shadows
// Colors are linear. Shaders that compute colors as they appear on a screen convert their result.
// Both functions stay within two of 255 steps of the exact curves, whose powers are expensive.
vec3 ToLinear(vec3 look) {
    return look * (look * (look * (look * 0.135665 + 0.223616) + 0.612229) + 0.0427804);
}
vec3 ToDisplay(vec3 light) {
    light = clamp(light, 0.0, 4.0);
    vec3 root = sqrt(light);
    return max(1.056683 * root + 0.114123 * sqrt(root) - 0.126393 * light - 0.040876, 0.0);
}
#ifdef VERTEX
#define VARYING out
uniform vec4 _Bones[192];
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aTangent;
layout(location = 3) in vec4 aColor;
layout(location = 4) in vec2 aUv;
layout(location = 5) in vec2 aUv2;
layout(location = 6) in vec4 aBoneWeights;
layout(location = 7) in vec4 aBoneIndices;
vec4 ToClip(vec3 position) { return _ViewProjection * (_ObjectToWorld * vec4(position, 1)); }
// Returns a point (w = 1) or direction (w = 0) of a skinned mesh in world space.
vec3 Skin(vec4 v) {
    vec3 p = vec3(0);
    for (int i = 0; i < 4; ++i) {
        int b = int(aBoneIndices[i]) * 3;
        p += aBoneWeights[i] * vec3(dot(_Bones[b], v), dot(_Bones[b + 1], v), dot(_Bones[b + 2], v));
    }
    return p;
}
// The stage of a fight ends at walls. Whatever flies beyond a wall is drawn in front of it, by moving
// it there along the viewer's line of sight.
vec3 BeforeWalls(vec3 at) {
    const float end = 12.55;
    vec3 sight = at - _WorldSpaceCameraPos;
    if (abs(at.x) <= end || abs(_WorldSpaceCameraPos.x) >= end) return at;
    return _WorldSpaceCameraPos + sight * ((sign(at.x) * end - _WorldSpaceCameraPos.x) / sight.x);
}
// Moves a vertex outwards on the screen. `by` is relative to half the screen's height.
void Widen(vec3 outwards, float by) {
    vec4 away = _ViewProjection * vec4(outwards, 0);
    vec2 sides = vec2(_ScaledScreenParams.x / _ScaledScreenParams.y, 1.0);
    gl_Position.xy += normalize(away.xy * sides + 1e-5) * by / sides;
}
vec3 ToWorldNormal(vec3 normal) {  // also correct for non-uniform scales
    mat3 m = mat3(_ObjectToWorld);
    mat3 cofactors = mat3(cross(m[1], m[2]), cross(m[2], m[0]), cross(m[0], m[1]));
    return normalize(cofactors * normal * sign(dot(m[0], cofactors[0])));
}
#endif
#ifdef FRAGMENT
#define VARYING in
out vec4 oColor;
uniform vec4 _GlobalHalftoneAffine;  // a rotation, scaled by 315
// Returns the size in pixels of a dot that has `size` pixels in a picture 720 pixels high.
float DotSize(float size) { return size * max(_ScaledScreenParams.y / 720.0, 1.0); }
// Returns this pixel's position in a pattern whose unit is 1.4 times the size of a dot.
vec2 OnPattern(vec4 affine, float size) {
    vec2 at = gl_FragCoord.xy * (0.7071 / 315.0 / DotSize(size));
    return at.x * affine.xy + at.y * affine.zw;
}
// Returns this pixel's position in the diagonal grid of dots.
vec2 AmongDots(float size) {
    vec2 at = OnPattern(_GlobalHalftoneAffine, size);
    return vec2(at.x - at.y, at.x + at.y);
}
// Returns the distance to the center of the nearest dot, from 0 to 0.7 of the grid's spacing.
float Dots(float size) { return length(fract(AmongDots(size)) - 0.5); }
// Returns how much of this pixel is covered by a dot of that radius.
float Dot(float size, float radius) { return clamp((radius - Dots(size)) * DotSize(size) + 0.5, 0.0, 1.0); }
#ifdef MX_CHARACTER_DISSOLVE
uniform sampler2D _DissolvePattern;
uniform vec4 _DissolveRamp, _DissolveBgColor;
uniform float _DissolvePatternScale, _DissolvePlanarSharpness;
// Returns how much of a dissolving character is left, from 0 to 1. `place` is a position on it before
// it was moved.
float Left(vec3 place, vec3 n) {
    vec3 side = pow(abs(n) + 1e-3, vec3(_DissolvePlanarSharpness));
    place *= _DissolvePatternScale;
    vec3 seen = vec3(texture(_DissolvePattern, place.zy).r, texture(_DissolvePattern, place.xz).r,
                     texture(_DissolvePattern, place.xy).r);
    float pattern = dot(seen, side) / (side.x + side.y + side.z);
    return clamp((pattern - _DissolveRamp.x) / max(_DissolveRamp.y - _DissolveRamp.x, 1e-3), 0.0, 1.0);
}
#endif
uniform vec4 norvu_SHAr, norvu_SHAg, norvu_SHAb, norvu_SHBr, norvu_SHBg, norvu_SHBb, norvu_SHC;
uniform float _LampCount;
uniform vec4 _MxAdditionalLightsData[8];  // x: the lamp's radius
uniform vec4 _Lamps[32];  // for each: position and 1/range^2, color, direction, scale and offset of its cone
vec3 AmbientLight(vec3 n) {
    vec4 a = vec4(n, 1), b = n.xyzz * n.yzzx;
    vec3 light = vec3(dot(norvu_SHAr, a), dot(norvu_SHAg, a), dot(norvu_SHAb, a)) +
                 vec3(dot(norvu_SHBr, b), dot(norvu_SHBg, b), dot(norvu_SHBb, b)) +
                 norvu_SHC.rgb * (n.x * n.x - n.y * n.y);
    return max(light, 0.0);
}
uniform vec4 _MainLightShadows[10];  // for each cascade: the rows of its matrix, and its bounding sphere
uniform sampler2DShadow _MainLightShadowmap;
uniform float _LampShadowCount;
uniform vec4 _LampShadows[16];
uniform sampler2DShadow _LampShadowmap;
// Returns 1 where the main light arrives, and 0 in shadow.
float MainLightShadow(vec3 position, vec3 n) {
    for (int i = 0; i < int(_MainLightShadowCount) * 5; i += 5) {
        vec4 sphere = _MainLightShadows[i + 4];
        if (distance(position, sphere.xyz) > sphere.w) continue;
        // Test a point slightly above the surface, so that it doesn't shade itself.
        vec4 p = vec4(position + n * sphere.w * 0.003, 1);
        vec3 at = vec3(dot(_MainLightShadows[i], p), dot(_MainLightShadows[i + 1], p),
                       dot(_MainLightShadows[i + 2], p) - 0.0005);
        vec2 pixel = 0.7 / vec2(textureSize(_MainLightShadowmap, 0));
        return 0.25 * (texture(_MainLightShadowmap, at + vec3(pixel, 0)) +
                       texture(_MainLightShadowmap, at - vec3(pixel, 0)) +
                       texture(_MainLightShadowmap, at + vec3(pixel.x, -pixel.y, 0)) +
                       texture(_MainLightShadowmap, at + vec3(-pixel.x, pixel.y, 0)));
    }
    return 1.0;
}
#ifdef _LIGHT_COOKIES
uniform sampler2D _MainLightCookieTexture;
uniform mat4 _MainLightWorldToLight;
uniform float _MainLightCookieTextureFormat;  // 0: colors, 1: alpha, 2: red
// Returns how much of the main light passes through its cookie.
vec3 MainLightCookie(vec3 position) {
    vec4 light = texture(_MainLightCookieTexture, (_MainLightWorldToLight * vec4(position, 1)).xy * 0.5 + 0.5);
    return _MainLightCookieTextureFormat < 0.5   ? light.rgb
           : _MainLightCookieTextureFormat < 1.5 ? light.aaa
                                                 : light.rrr;
}
#else
vec3 MainLightCookie(vec3 position) { return vec3(1); }
#endif
float LampShadow(float which, vec3 position, vec3 n) {
    int i = int(which) * 4 - 4;
    if (i < 0 || which > _LampShadowCount) return 1.0;
    vec4 p = vec4(position + n * 0.02, 1);
    vec3 at = vec3(dot(_LampShadows[i], p), dot(_LampShadows[i + 1], p), dot(_LampShadows[i + 2], p));
    return texture(_LampShadowmap, at / dot(_LampShadows[i + 3], p) - vec3(0, 0, 0.0005));
}
vec3 LampLight(vec3 position, vec3 n) {
    vec3 light = vec3(0);
    for (int i = 0; i < int(_LampCount) * 4; i += 4) {
        vec3 way = _Lamps[i].xyz - position;
        float far = dot(way, way), reach = clamp(1.0 - pow(far * _Lamps[i].w, 2.0), 0.0, 1.0);
        way *= inversesqrt(max(far, 1e-6));
        float cone = clamp(dot(-way, _Lamps[i + 2].xyz) * _Lamps[i + 3].x + _Lamps[i + 3].y, 0.0, 1.0);
        float near = max(_MxAdditionalLightsData[i / 4].x, 0.1);  // the light doesn't increase within the lamp itself
        light += _Lamps[i + 1].rgb * max(dot(n, way), 0.0) * reach * reach * cone * cone / max(far, near * near) *
                 LampShadow(_Lamps[i + 3].z, position, n);
    }
    return light;
}
uniform vec4 _MxPostFxFogColor, _MxPostFxHeightFogPlane, _MxEnvEffectsExposure;
uniform float _MxPostFxFogDensity, _MxPostFxFogExposure, _MxPostFxFogStartDist;
uniform sampler3D _MxEnvColorGradingLut3D;
uniform sampler2D _MxEnvColorGradingLut2D;
uniform vec4 _MxEnvColorGradingLut3D_Params, _MxEnvColorGradingLut2D_Params;
uniform float _MxEnvColorGradingExposure;
// Applies a color grading table to a linear color.
#ifndef NO_COMPUTE
#define COLOR_TABLE sampler3D
vec3 Graded(COLOR_TABLE table, vec4 params, vec3 light) { return texture(table, light * params.x + params.y).rgb; }
#else  // a flat table, whose slices are side by side and have logarithmic steps
#define COLOR_TABLE sampler2D
vec3 Graded(COLOR_TABLE table, vec4 params, vec3 light) {
    vec3 at = log2(max(light, 0.0) * 5.555556 + 0.047996) * (0.244161 * 0.30103) + 0.386036;
    at = clamp(at, 0.0, 1.0) * params.z;
    float slice = floor(at.b);
    vec2 place = vec2((at.r + 0.5) * params.y + slice, at.g + 0.5) * params.y;
    return mix(texture(table, place).rgb, texture(table, place + vec2(params.y, 0)).rgb, at.b - slice);
}
#endif
uniform sampler2D _PlanarReflectTex;
uniform vec4 _MxPlanarReflectProperties;  // x: vertical scale of the reflection, y: blur
// Returns what the scene's floor reflects at this pixel. Alpha tells how much of the floor that hides.
vec4 Reflection() {
    float high = _MxPlanarReflectProperties.x;
    if (high <= 0.0) return vec4(0);
    vec2 at = gl_FragCoord.xy / _ScaledScreenParams.xy;
    return textureLod(_PlanarReflectTex, vec2(at.x, at.y * high), log2(max(_MxPlanarReflectProperties.y, 1.0)));
}
// Applies the scene's fog and color grading to the light of an object at that position.
vec3 InScene(vec3 light, vec3 position) {
    if (_MxPostFxFogDensity > 0.0) {
        float way = max(distance(position, _WorldSpaceCameraPos) - _MxPostFxFogStartDist, 0.0);
        float thick = clamp(dot(_MxPostFxHeightFogPlane, vec4(position, 1)), 0.0, 1.0);
        light = mix(_MxPostFxFogColor.rgb * _MxPostFxFogExposure, light, exp(-_MxPostFxFogDensity * thick * way));
    }
#ifdef MX_ENV_COLOR_GRADING
#ifdef NO_COMPUTE
    light *= _MxEnvColorGradingExposure;
    light = Graded(_MxEnvColorGradingLut2D, _MxEnvColorGradingLut2D_Params, light);
#else
    light = Graded(_MxEnvColorGradingLut3D, _MxEnvColorGradingLut3D_Params, light);
#endif
#endif
    return light;
}
// The same for the surroundings, which special effects can darken or brighten.
vec3 InSurroundings(vec3 light, vec3 position) {
    vec4 by = _MxEnvEffectsExposure;
    if (by.z > 0.0) {
        float far = clamp((distance(position, _WorldSpaceCameraPos) - by.x) / max(by.y - by.x, 0.001), 0.0, 1.0);
        light *= mix(by.z, by.w, far);
    }
    return InScene(light, position);
}
#endif
)";

// Returns an empty view both for a missing tag and for one with an empty value. Of duplicate tags
// the first counts. The view refers to the string in Tags, so it must not be used after the pass
// is gone.
std::string_view ShaderPass::Tag(PropertyId name) const {
    for (const auto& [tag, value] : Tags) {
        if (tag == name) return value;
    }
    return {};
}

Shader::Shader(std::string name, std::string_view text) {
    SetName(std::move(name));
    // Collects the code before the first pass, such as functions that several passes use. It no
    // longer grows once a pass has begun.
    std::string common;
    std::istringstream lines{std::string(text)};
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::istringstream words(line);
        std::string pragma, kind;
        words >> pragma >> kind;
        if (pragma != "#pragma") {
            (_passes.empty() ? common : _passes.back().Source) += line + "\n";
            continue;
        }
        if (kind == "property") {
            _properties.push_back(ReadProperty(words));
        } else if (kind == "keywords") {
            for (std::string word; words >> word;) _keywords.push_back(ToPropertyId(word));
        } else if (kind == "queue") {
            words >> _renderQueue;
        } else if (kind == "pass") {
            ShaderPass& pass = _passes.emplace_back();
            words >> pass.Name;
            // Makes errors refer to lines of the file, whatever precedes the pass.
            pass.Source = "#line " + std::to_string(number) + "\n";
            // In pass Paint LightMode=UniversalForward, the words after the name are tags. They
            // are split at the first equals sign, so a value may contain another one: A=b=c is the
            // tag A with the value b=c.
            for (std::string tag; words >> tag;) {
                const size_t equals = tag.find('=');
                if (equals == tag.npos) throw base::FormatError("Shader: tag without value " + tag);
                pass.Tags.emplace_back(ToPropertyId(tag.substr(0, equals)), tag.substr(equals + 1));
                // This tag is also kept as an id, so comparing it needs no text.
                if (tag.substr(0, equals) == "LightMode") {
                    pass.LightMode = ToPropertyId(pass.Tags.back().second);
                }
            }
        } else if (kind == "lod" && !_passes.empty()) {
            words >> _passes.back().LeastLod;
            // The upper limit is optional: lod 200 changes only LeastLod, and lod 200 400 also
            // sets MostLod to 400.
            if (int most = 0; words >> most) _passes.back().MostLod = most;
        } else if (kind == "compute" && !_passes.empty()) {
            for (int& size : _passes.back().ComputeGroup) words >> size;
        } else if (kind == "state" && !_passes.empty()) {
            // One line can set several states: SrcBlend=One DstBlend=One makes two calls. A later
            // line can overwrite a state of the same pass.
            for (std::string state; words >> state;) {
                // Without an equals sign, the whole word is the name and the text is empty, which
                // SetState() rejects.
                const size_t equals = state.find('=');
                SetState(_passes.back().State, state.substr(0, equals),
                         equals == state.npos ? "" : state.substr(equals + 1));
            }
        } else {
            throw base::FormatError("Shader " + Name() + ", line " + std::to_string(number) +
                                    ": unknown #pragma " + kind);
        }
        (_passes.empty() ? common : _passes.back().Source) += "\n";  // keeps the line numbers
    }
    if (_passes.empty()) throw base::FormatError("Shader " + Name() + " has no pass");
    // Counts the words of all keyword lines, including repeated ones: 64 are accepted, 65 are not.
    if (_keywords.size() > 64) throw base::FormatError("Shader " + Name() + ": too many keywords");
    // Each pass gets its own copy of the common code. It goes in front of the pass's #line
    // directive, so its length doesn't shift the line numbers of the pass.
    for (ShaderPass& pass : _passes) pass.Source.insert(0, common);
}

// Returns null if the shader doesn't declare the property. The first of several declarations
// counts, and the pointer is valid only as long as the shader's list of properties.
const Shader::Property* Shader::FindProperty(PropertyId id) const {
    for (const Property& property : _properties) {
        if (property.Id == id) return &property;
    }
    return nullptr;
}

// Returns the first pass, in the order of the text, whose tag has this value, or null. With passes
// for UniversalForward, ShadowCaster and again UniversalForward, a search for the last value
// returns the first pass, not the third. A pass without the tag counts as having an empty value,
// so an empty value finds the first pass that lacks the tag.
const ShaderPass* Shader::FindPass(PropertyId tag, std::string_view value) const {
    for (const ShaderPass& pass : _passes) {
        if (pass.Tag(tag) == value) return &pass;
    }
    return nullptr;
}

}  // namespace engine
