#pragma property _MainTex_ST Vector 1 1 0 0
#pragma queue 2605
#pragma pass Forward LightMode=UniversalForward
#pragma state ZWrite=Off Cull=Off

// A line with a white core and an ink outline. It flickers as its texture offset changes.
uniform vec4 _MainTex_ST;
VARYING vec4 vColor;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vec4 at = _ObjectToWorld * vec4(aPosition, 1);
    vec3 away = normalize(transpose(_ViewProjection)[3].xyz);
    vec3 beside = cross(mat3(_ObjectToWorld) * aNormal, away);
    at.xyz += normalize(beside + vec3(0, 1e-5, 0)) * aTangent.x;
    vColor = aColor;
    vUv = vec2(aUv.x + _MainTex_ST.z, aUv.y * 2.0 - 1.0);
    gl_Position = _ViewProjection * at;
}
#endif

#ifdef FRAGMENT
void main() {
    if (vColor.a < 0.05) discard;
    float across = abs(vUv.y) / max(vColor.a, 0.05);
    if (across > 1.0) discard;
    float core = 0.35 + 0.12 * sin(vUv.x * 40.0);
    vec3 color = across > 0.78 ? vec3(0.05, 0.04, 0.09) : across > core ? vColor.rgb : vec3(1);
    oColor = vec4(ToLinear(color), 1);
}
#endif
