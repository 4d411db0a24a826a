// A luminous picture above the town, with a frame of lamps where the mesh extends beyond the
// picture.
#pragma property _BaseMap Texture white
#pragma property _Visible Float 1
#pragma keywords MX_ENV_COLOR_GRADING FADES
#pragma queue 2100

uniform sampler2D _BaseMap;
uniform float _Visible;  // how much of a place that fades out is left; the rest is missing in dots
VARYING vec3 vPosition;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vPosition = (_ObjectToWorld * vec4(aPosition, 1)).xyz;
    vUv = aUv;
    gl_Position = _ViewProjection * vec4(vPosition, 1);
}
#endif

#ifdef FRAGMENT
vec3 Surface() {
#ifdef FADES
    if (Dot(12.0, 0.8 * _Visible) < 0.5) discard;
#endif
    vec2 beyond = max(-vUv, vUv - 1.0) * vec2(16, 9);
    float edge = max(beyond.x, beyond.y);
    if (edge <= 0.0) return texture(_BaseMap, vUv).rgb * 1.3;
    return edge > 0.2 && edge < 0.4 ? ToLinear(vec3(0.53, 0.97, 1)) * 1.5 : ToLinear(vec3(0.1, 0.09, 0.3));
}
#endif

#pragma pass Forward LightMode=UniversalForward
#ifdef FRAGMENT
void main() { oColor = vec4(InSurroundings(Surface(), vPosition), 1); }
#endif

#pragma pass Mirrored LightMode=MxReflections
#ifdef FRAGMENT
void main() { oColor = vec4(Surface(), 1); }
#endif
