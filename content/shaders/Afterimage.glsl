#pragma property _MainTex Texture black
#pragma property _MainTex_ST Vector 1 1 0 0
#pragma property _BaseColor Color 1 1 1 1
#pragma property _Fade Float 1
#pragma queue 2590
#pragma pass Forward LightMode=UniversalForward
#pragma state ZWrite=Off Cull=Off SrcBlend=SrcAlpha DstBlend=OneMinusSrcAlpha

// The afterimage of a character who moves faster than the eye: his picture, drawn in dots.
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST, _BaseColor;
uniform float _Fade;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = ToClip(aPosition);
}
#endif

#ifdef FRAGMENT
void main() {
    vec4 shown = texture(_MainTex, vUv);
    if (shown.a < 0.1 || Dots(5.0) > 0.8 * shown.a * _Fade) discard;
    oColor = vec4(shown.rgb * _BaseColor.rgb, 1);
}
#endif
