// Bakes the lookup table for color grading. The volume texture covers linear values from 0 to 2.
// The flat table, for devices without compute shaders, has a much larger range.
#pragma keywords TONEMAPPING_NEUTRAL TONEMAPPING_ACES TONEMAPPING_CUSTOM
precision highp float;
uniform vec4 _ColorBalance, _ColorFilter, _HueSatCon;
uniform vec4 _ChannelMixerRed, _ChannelMixerGreen, _ChannelMixerBlue;
uniform vec4 _Lift, _InvGamma, _Gain;
uniform sampler2D _Curves;
uniform vec4 _CustomToneCurve;  // x: 1 / white point; y, z: begin and end of the straight section
uniform vec4 _ToeSegmentA, _MidSegmentA, _ShoSegmentA;  // xy: offset, zw: scale
uniform vec4 _ToeSegmentB, _MidSegmentB, _ShoSegmentB;  // x: logarithm of the factor, y: exponent

// Samples a curve. The last sample also applies to all higher values.
vec4 Curve(float at, float row) { return texture(_Curves, vec2(at + 1.0 / 256.0, row)); }

float Luminance(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }

// Returns the hue from 0 to 1, from red over green to blue.
float Hue(vec3 c) {
    float most = max(c.r, max(c.g, c.b)), range = most - min(c.r, min(c.g, c.b));
    if (range < 1e-5) return 0.0;
    float sixth = most == c.r   ? (c.g - c.b) / range
                  : most == c.g ? (c.b - c.r) / range + 2.0
                                : (c.r - c.g) / range + 4.0;
    return fract(sixth / 6.0);
}

vec3 Grade(vec3 c) {
    c *= _ColorBalance.rgb * _ColorFilter.rgb;
    c = vec3(dot(c, _ChannelMixerRed.rgb), dot(c, _ChannelMixerGreen.rgb), dot(c, _ChannelMixerBlue.rgb));
    c = max(c, 0.0);

    // In the curves, half of a channel's range means "no change".
    float light = Luminance(c), hue = Hue(c);
    float vivid = 1.0 - min(c.r, min(c.g, c.b)) / max(max(c.r, max(c.g, c.b)), 1e-5);
    vec4 atHue = Curve(hue, 0.25);
    float amount = _HueSatCon.y * atHue.g * Curve(vivid, 0.25).b *
                   Curve(min(ToDisplay(vec3(light)).r, 1.0), 0.25).a * pow(255.0 / 128.0, 3.0);
    c = mix(vec3(light), c, amount);
    float angle = 6.2831853 * (_HueSatCon.x + atHue.r - 128.0 / 255.0);
    vec3 grey = vec3(0.57735027);
    c = c * cos(angle) + cross(grey, c) * sin(angle) + grey * dot(grey, c) * (1.0 - cos(angle));

    c = 0.18 * pow(max(c, 0.0) / 0.18, vec3(_HueSatCon.z));
    c = c * _Gain.rgb + _Lift.rgb * (1.0 - min(c, 1.0));
    c = pow(max(c, 0.0), _InvGamma.rgb);

    // Apply the difference between each curve and the identity.
    vec3 look = min(ToDisplay(c), 1.0), straight = min(look, 127.0 / 128.0);
    vec3 bent = look + vec3(Curve(look.r, 0.75).r, Curve(look.g, 0.75).g, Curve(look.b, 0.75).b) - straight;
    straight = clamp(bent, 0.0, 127.0 / 128.0);
    bent += vec3(Curve(bent.r, 0.75).a, Curve(bent.g, 0.75).a, Curve(bent.b, 0.75).a) - straight;
    vec3 off = bent - look;
    return mix(c, ToLinear(max(bent, 0.0)) + max(c - 1.0, 0.0), step(0.003, abs(off)));
}

// Compresses bright values towards white, but keeps them distinguishable.
vec3 Neutral(vec3 c) {
    vec3 over = max(c - 0.6, 0.0) / 0.4;
    return min(c, 0.6) + 0.4 * over / (1.0 + over * 0.7);
}

vec3 Aces(vec3 c) { return clamp(c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14), 0.0, 1.0); }

float Tone(float light) {
    float x = light * _CustomToneCurve.x;
    vec4 a = _ShoSegmentA, b = _ShoSegmentB;
    if (x < _CustomToneCurve.z) a = _MidSegmentA, b = _MidSegmentB;
    if (x < _CustomToneCurve.y) a = _ToeSegmentA, b = _ToeSegmentB;
    float along = (x - a.x) * a.z;
    return along > 0.0 ? exp(b.x + b.y * log(along)) * a.w + a.y : a.y;
}
vec3 Custom(vec3 c) { return vec3(Tone(c.r), Tone(c.g), Tone(c.b)); }

#ifdef COMPUTE
layout(rgba16f, binding = 1) writeonly uniform highp image3D _Output;
vec3 Here() { return Grade(vec3(gl_GlobalInvocationID) * (2.0 / 31.0)); }
void Store(vec3 c) { imageStore(_Output, ivec3(gl_GlobalInvocationID), vec4(c, 1)); }
#endif

#pragma pass KGenLut3D_NoTonemap_MX_LUT2
#pragma compute 4 4 4
void main() { Store(Here()); }

#pragma pass KGenLut3D_NeutralTonemap_MX_LUT2
#pragma compute 4 4 4
void main() { Store(Neutral(Here())); }

#pragma pass KGenLut3D_AcesTonemap_MX_LUT2
#pragma compute 4 4 4
void main() { Store(Aces(Here())); }

#pragma pass KGenLut3D_CustomTonemap_MX_LUT2
#pragma compute 4 4 4
void main() { Store(Custom(Here())); }

#pragma pass LutGenHDR2D
#pragma state ZWrite=Off ZTest=Always Cull=Off
#ifdef VERTEX
void main() { gl_Position = vec4(aPosition.xy * 2.0, 0, 1); }
#endif
#ifdef FRAGMENT
void main() {
    vec2 at = floor(gl_FragCoord.xy);
    vec3 place = vec3(mod(at.x, 32.0), at.y, floor(at.x / 32.0)) / 31.0;
    vec3 c = Grade((pow(vec3(10), (place - 0.386036) / 0.244161) - 0.047996) / 5.555556);
#if defined(TONEMAPPING_NEUTRAL)
    c = Neutral(c);
#elif defined(TONEMAPPING_ACES)
    c = Aces(c);
#elif defined(TONEMAPPING_CUSTOM)
    c = Custom(c);
#endif
    oColor = vec4(c, 1);
}
#endif
