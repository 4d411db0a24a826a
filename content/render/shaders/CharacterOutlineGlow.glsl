// A glowing outline around a fighter, outside the ink outline. With the screen-space mask, it fades
// out in dots.
#pragma property _Cull Float 1
#pragma property _InkWidth Float 0.0062
#pragma keywords MX_SS_MASK
#pragma queue 2450
uniform float _InkWidth, _SsMaskRadiusSs, _SsMaskRadiusWs;
uniform vec4 _SsMaskOffsetWs, _SsMaskColor, _FighterLayerChannelMask;
uniform float _OutlineGlowBlendTexels, _OutlineGlowDownsamplePadding;

#ifdef VERTEX
// `more` is an additional width in pixels.
void Shine(float more) {
    vec3 n = normalize(Skin(vec4(aTangent.xyz, 0)));
    vec3 at = Skin(vec4(aPosition, 1)) + n * _SsMaskRadiusWs + _SsMaskOffsetWs.xyz;
    gl_Position = _ViewProjection * vec4(at, 1);
    float screen = 2.0 * (_SsMaskRadiusSs + more / _ScaledScreenParams.y);
    Widen(n, _InkWidth * aUv.y * clamp(gl_Position.w, 1.5, 6.0) + screen * gl_Position.w);
}
#endif

#pragma pass Outline LightMode=UniversalForward
#pragma state Cull=[_Cull]
#ifdef VERTEX
void main() {
#ifdef MX_SS_MASK
    Shine(_OutlineGlowBlendTexels * _OutlineGlowDownsamplePadding);
#else
    Shine(0.0);
#endif
    gl_Position.z += 0.006 * gl_Position.w;
}
#endif

#ifdef FRAGMENT
uniform sampler2D _SsMask;
void main() {
#ifdef MX_SS_MASK
    vec2 at = gl_FragCoord.xy / _ScaledScreenParams.xy;
    vec2 by = _OutlineGlowBlendTexels / vec2(textureSize(_SsMask, 0));
    float full = dot(texture(_SsMask, at), _FighterLayerChannelMask), around = full;
    for (int i = 0; i < 8; ++i) {
        float angle = float(i) * 0.7854;
        around += dot(texture(_SsMask, at + by * vec2(cos(angle), sin(angle))), _FighterLayerChannelMask);
    }
    if (full < 0.5 && Dots(4.0) > 0.13 * around) discard;
#endif
    oColor = vec4(ToLinear(_SsMaskColor.rgb) * 1.5, 1);
}
#endif

// Draws the mask itself, in which each fighter has a channel.
#pragma pass Mask LightMode=ScreenSpaceMask
#pragma state Cull=Off ZWrite=Off ZTest=Always SrcBlend=One DstBlend=One BlendOp=Max
#ifdef VERTEX
void main() { Shine(0.0); }
#endif
#ifdef FRAGMENT
void main() { oColor = _FighterLayerChannelMask; }
#endif
