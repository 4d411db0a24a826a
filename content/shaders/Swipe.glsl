#pragma property _BaseColor Vector 1 1 1 1
#pragma queue 2605
#pragma pass Forward LightMode=UniversalForward
#pragma state ZWrite=Off Cull=Off

// The trail of a blow: a stroke with an ink outline that ends in a point. Its newest part is white.
uniform vec4 _BaseColor;
VARYING vec4 vColor;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vec4 at = _ObjectToWorld * vec4(aPosition, 1);
    vec3 away = normalize(transpose(_ViewProjection)[3].xyz);
    vec3 beside = cross(mat3(_ObjectToWorld) * aNormal, away);
    at.xyz += normalize(beside + vec3(0, 1e-5, 0)) * aTangent.x;
    vColor = aColor;
    vUv = vec2(aUv.x, abs(aUv.y * 2.0 - 1.0));
    gl_Position = _ViewProjection * vec4(BeforeWalls(at.xyz), 1);
}
#endif

#ifdef FRAGMENT
void main() {
    float across = vUv.y / max(1.0 - vUv.x, 0.01);
    if (across > 1.0) discard;
    vec3 color = mix(vColor.rgb * _BaseColor.rgb, vec3(1), step(vUv.x * 1.6 + across * 0.8, 0.9));
    oColor = vec4(ToLinear(across > 0.8 ? vec3(0.05, 0.04, 0.09) : color), 1);
}
#endif
