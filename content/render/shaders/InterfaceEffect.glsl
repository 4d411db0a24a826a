#pragma property _Arrow Float 0
#pragma queue 2610
#pragma pass Forward LightMode=UniversalForward
#pragma state ZWrite=Off Cull=Off

// Particles in front of the interface: shiny bubbles, or arrows that point upwards. Both have an
// ink outline.
uniform float _Arrow;
VARYING vec3 vColor;
VARYING vec2 vCorner;

#ifdef VERTEX
void main() {
    mat4 seen = transpose(_ViewProjection);
    vec3 at = (_ObjectToWorld * vec4(aPosition, 1)).xyz;
    at += (normalize(seen[0].xyz) * aUv.x + normalize(seen[1].xyz) * aUv.y) * aTangent.x;
    vColor = aColor.rgb;
    vCorner = aUv;
    gl_Position = _ViewProjection * vec4(at, 1);
}
#endif

#ifdef FRAGMENT
void main() {
    vec2 c = vCorner;
    float edge = length(c);
    if (_Arrow > 0.5) edge = max(abs(c.x) / 0.95, abs(c.y + abs(c.x) * 0.8 - 0.35) / 0.6);
    if (edge > 1.0) discard;
    vec3 color = mix(vColor, vec3(1), step(length(c - vec2(-0.25, 0.3)), 0.2) * (1.0 - _Arrow));
    oColor = vec4(ToLinear(edge > 0.74 ? vec3(0.05, 0.04, 0.09) : color), 1);
}
#endif
