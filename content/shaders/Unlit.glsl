// A plain or textured surface that isn't affected by light. Also used for sprites. Supports
// transparency.
#pragma property _BaseColor Color 1 1 1 1
#pragma property _Color Color 1 1 1 1
#pragma property _BaseMap Texture white
#pragma property _SrcBlend Float 5
#pragma property _DstBlend Float 10
#pragma property _ZWrite Float 0
#pragma property _Cull Float 0
#pragma queue 3000

#pragma pass Forward LightMode=UniversalForward
#pragma state SrcBlend=[_SrcBlend] DstBlend=[_DstBlend] ZWrite=[_ZWrite] Cull=[_Cull]
uniform vec4 _BaseColor;
uniform vec4 _Color;
uniform sampler2D _BaseMap;
VARYING vec2 vUv;
VARYING vec4 vColor;

#ifdef VERTEX
void main() {
    vUv = aUv;
    vColor = vec4(ToLinear(aColor.rgb), aColor.a) * _BaseColor * _Color;
    gl_Position = ToClip(aPosition);
}
#endif

#ifdef FRAGMENT
void main() {
    oColor = vColor * texture(_BaseMap, vUv);
}
#endif
