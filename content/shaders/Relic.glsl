// A picture over which a color spreads in dots, either from the center or upwards. Bright areas of
// the picture then glow in that color. The picture's edges can also glow by themselves.
#pragma property _BaseMap Texture white
#pragma property _Color Color 1 1 1 1
#pragma property _Gacha_Summon_Rarity_Coverage Float -4
#pragma property _Gacha_Summon_Rarity_Color Color 1 1 1 1
#pragma property _Middle Vector 0.5 0.5 0 0
#pragma property _Rises Float 0
#pragma property _RimOcclusionScale Float 5
#pragma property _ZWrite Float 0
#pragma property _Cull Float 0
#pragma queue 3000

#pragma pass Forward LightMode=UniversalForward
#pragma state SrcBlend=SrcAlpha DstBlend=OneMinusSrcAlpha ZWrite=[_ZWrite] Cull=[_Cull]
uniform vec4 _Color;
uniform sampler2D _BaseMap;
uniform float _Gacha_Summon_Rarity_Coverage;  // how far the color has spread
uniform vec4 _Gacha_Summon_Rarity_Color;
uniform vec4 _Middle;
uniform float _Rises;              // 1: the color rises from below, as the coverage goes from -2.4 to 2.4
uniform float _RimOcclusionScale;  // 5: dark edges, -10: bright edges
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vUv = aUv;
    gl_Position = ToClip(aPosition);
}
#endif

#ifdef FRAGMENT
void main() {
    vec4 picture = texture(_BaseMap, vUv) * _Color;
    vec2 out_ = abs(vUv - 0.5) * 2.0;
    float spread = _Gacha_Summon_Rarity_Coverage + 0.6 - length(vUv - _Middle.xy) * 2.0;
    float rise = (_Gacha_Summon_Rarity_Coverage * 0.44 + 1.0 - vUv.y * 2.0) * 2.0;
    float way = clamp(mix(spread, rise, _Rises) * 2.0 + 0.5, 0.0, 1.0);
    float dotted = clamp((way * 0.78 - Dots(_ScaledScreenParams.y / 80.0)) * 9.0 + 0.5, 0.0, 1.0);
    float bright = dot(picture.rgb, vec3(0.3, 0.5, 0.2));
    vec3 color = _Gacha_Summon_Rarity_Color.rgb;
    vec3 glow = color * (0.03 + 3.2 * pow(bright, 1.5)) + bright * bright * 0.3;
    // The color is brightest where it is just arriving.
    glow += color * (0.1 + bright) * (1.0 - abs(way * 2.0 - 1.0));
    vec3 light = mix(picture.rgb, glow, dotted * 0.94);
    float rim = clamp((5.0 - _RimOcclusionScale) / 15.0, 0.0, 1.0);
    light += rim * smoothstep(1.0 - 0.7 * rim, 1.0, max(out_.x, out_.y)) * vec3(1.6, 1.3, 1.8);
    oColor = vec4(light, picture.a);
}
#endif
