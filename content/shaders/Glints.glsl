// Glowing sparks, stretched in the direction of their flight.
#pragma property _Mode Float 5
#pragma property _LodScaleColor Vector 1 1 1 1
#pragma queue 3000
#pragma pass Forward LightMode=UniversalForward
#pragma state SrcBlend=SrcAlpha DstBlend=One ZWrite=Off Cull=Off
// Brightens the fewer particles on weak devices; xy: color, zw: opacity.
uniform vec4 _LodScaleColor;
VARYING vec4 vColor;
VARYING vec2 vCorner;

#ifdef VERTEX
void main() {
    mat4 seen = transpose(_ViewProjection);
    vec3 right = normalize(seen[0].xyz);
    vec3 up = normalize(seen[1].xyz);
    vec3 flight = mat3(_ObjectToWorld) * aNormal;
    vec2 ahead = vec2(dot(flight, right), dot(flight, up));
    float fast = length(ahead) / max(aTangent.x, 0.001);
    ahead = fast > 0.01 ? normalize(ahead) : vec2(1, 0);
    vCorner = aUv;
    vec2 corner = aUv * aTangent.x * vec2(1.0 + min(fast * 0.06, 4.0), 1.0);
    vec2 flatly = ahead * corner.x + vec2(-ahead.y, ahead.x) * corner.y;
    vec3 at = (_ObjectToWorld * vec4(aPosition, 1)).xyz + right * flatly.x + up * flatly.y;
    vColor = vec4(ToLinear(aColor.rgb), aColor.a);
    vColor *= vec4(vec3(_LodScaleColor.x * _LodScaleColor.y), _LodScaleColor.z * _LodScaleColor.w);
    gl_Position = _ViewProjection * vec4(at, 1);
}
#endif

#ifdef FRAGMENT
void main() {
    float near = max(1.0 - length(vCorner), 0.0);
    // A four-pointed star with a white center.
    float points = max(1.0 - sqrt(abs(vCorner.x)) - sqrt(abs(vCorner.y)), 0.0) * 2.0;
    float heart = smoothstep(0.45, 0.8, near);
    oColor = vec4(mix(vColor.rgb * 1.6, vec3(2.0), heart), vColor.a * clamp(points + heart + near * near * 0.5, 0.0, 1.0));
}
#endif
