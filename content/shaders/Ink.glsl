#pragma queue 2600
#pragma pass Forward LightMode=UniversalForward
#pragma state ZWrite=Off Cull=Off

// Flat drawings that face the viewer. Their x axis follows the node's z axis as seen on the screen,
// and their z axis points away from the viewer. Later triangles of the mesh cover earlier ones.
VARYING vec3 vColor;

#ifdef VERTEX
void main() {
    mat4 seen = transpose(_ViewProjection);
    vec3 right = normalize(seen[0].xyz);
    vec3 up = normalize(seen[1].xyz);
    vec3 away = normalize(seen[3].xyz);

    vec3 blow = _ObjectToWorld[2].xyz;
    vec2 ahead = vec2(dot(blow, right), dot(blow, up));
    ahead = length(ahead) > 0.2 * length(blow) ? normalize(ahead) : vec2(1, 0);
    // Keep the drawing upright, whether it points to the left or to the right.
    vec2 above = vec2(-ahead.y, ahead.x) * (ahead.x < 0.0 ? -1.0 : 1.0);
    vec2 flatly = ahead * aPosition.x + above * aPosition.y;
    float size = length(_ObjectToWorld[1].xyz);
    vec3 at = _ObjectToWorld[3].xyz +
              size * (right * flatly.x + up * flatly.y + away * aPosition.z);
    // Parts below the floor are laid onto it, towards the viewer.
    float below = max(0.015 - at.y, 0.0);
    at.y += below;
    at.z -= min(below, 0.4);
    vColor = aColor.rgb;
    gl_Position = _ViewProjection * vec4(BeforeWalls(at), 1);
}
#endif

#ifdef FRAGMENT
void main() { oColor = vec4(ToLinear(vColor), 1); }
#endif
