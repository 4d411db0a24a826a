#pragma queue 2610
#pragma pass Forward LightMode=UniversalForward
#pragma state ZWrite=Off Cull=Off

// Round particles with an ink outline, stretched in the direction of their flight.
VARYING vec3 vColor;
VARYING vec2 vCorner;

#ifdef VERTEX
void main() {
    mat4 seen = transpose(_ViewProjection);
    vec3 right = normalize(seen[0].xyz);
    vec3 up = normalize(seen[1].xyz);
    vec3 flight = mat3(_ObjectToWorld) * aNormal;
    vec2 ahead = vec2(dot(flight, right), dot(flight, up));
    float fast = length(ahead);
    ahead = fast > 0.01 ? ahead / fast : vec2(1, 0);
    vCorner = aUv;
    vec2 corner = aUv * aTangent.x * vec2(1.0 + min(fast * 0.25, 1.5), 1.0);
    vec2 flatly = ahead * corner.x + vec2(-ahead.y, ahead.x) * corner.y;
    vec3 at = (_ObjectToWorld * vec4(aPosition, 1)).xyz + right * flatly.x + up * flatly.y;
    at.y = max(at.y, 0.015);
    vColor = aColor.rgb;
    gl_Position = _ViewProjection * vec4(BeforeWalls(at), 1);
}
#endif

#ifdef FRAGMENT
void main() {
    float far = length(vCorner);
    if (far > 1.0) discard;
    oColor = vec4(ToLinear(far > 0.72 ? vec3(0.05, 0.04, 0.09) : vColor), 1);
}
#endif
