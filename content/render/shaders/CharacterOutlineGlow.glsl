// A line that shines around a fighter, outside of his ink line.
#pragma property _Cull Float 1
#pragma property _InkWidth Float 0.0062
#pragma queue 2450
#pragma pass Outline LightMode=UniversalForward
#pragma state Cull=[_Cull]
uniform float _InkWidth, _SsMaskRadiusSs, _SsMaskRadiusWs;
uniform vec4 _SsMaskOffsetWs, _SsMaskColor;

#ifdef VERTEX
void main() {
    vec3 n = normalize(Skin(vec4(aTangent.xyz, 0)));
    vec3 at = Skin(vec4(aPosition, 1)) + n * _SsMaskRadiusWs + _SsMaskOffsetWs.xyz;
    gl_Position = _ViewProjection * vec4(at, 1);
    vec4 away = _ViewProjection * vec4(n, 0);
    float width = _InkWidth * aUv.y * clamp(gl_Position.w, 1.5, 6.0) + 2.0 * _SsMaskRadiusSs * gl_Position.w;
    gl_Position.xy += normalize(away.xy * vec2(1.778, 1.0) + 1e-5) * width * vec2(0.5625, 1.0);
    gl_Position.z += 0.006 * gl_Position.w;
}
#endif

#ifdef FRAGMENT
void main() { oColor = vec4(ToLinear(_SsMaskColor.rgb) * 1.5, 1); }
#endif
