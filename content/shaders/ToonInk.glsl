#pragma property _Ink Vector 0.05 0.04 0.09 1
#pragma property _RimColor Vector 1 1 1 1
#pragma property _InkWidth Float 0.0062
#pragma property _DissolvePattern Texture black
#pragma keywords MX_CHARACTER_DISSOLVE MX_ENV_COLOR_GRADING
#pragma queue 2000
#pragma pass Ink LightMode=OutlineMesh
#pragma state Cull=Front

// The ink outline of a body: the inside of a slightly larger copy.
uniform vec4 _Ink, _RimColor;
uniform float _InkWidth, _SuppressPencilOutline, _GlobalOutlineWidth, _GlobalOutlineZBiasWS, _GlobalOutlineZBiasMaxWS;
VARYING vec3 vPosition;
VARYING vec3 vPlace;
VARYING vec3 vPlaceNormal;

#ifdef VERTEX
void main() {
    vPosition = Skin(vec4(aPosition, 1));
    vPlace = aPosition;
    vPlaceNormal = aNormal;
    gl_Position = _ViewProjection * vec4(vPosition, 1);
    // Keep the width on the screen constant for different distances, within limits.
    Widen(normalize(Skin(vec4(aTangent.xyz, 0))),
          _InkWidth * _GlobalOutlineWidth * (1.0 - _SuppressPencilOutline) * aUv.y * clamp(gl_Position.w, 1.5, 6.0));
    // Move the outline slightly behind the body, so that it covers little of it.
    float far = min(_GlobalOutlineZBiasWS * max(gl_Position.w / 5.0, 1.0), _GlobalOutlineZBiasMaxWS);
    vec4 back = _ViewProjection * vec4(vPosition + normalize(vPosition - _WorldSpaceCameraPos) * far, 1);
    gl_Position.z = back.z / back.w * gl_Position.w;
}
#endif

#ifdef FRAGMENT
void main() {
    vec3 color = _Ink.rgb;
#ifdef MX_CHARACTER_DISSOLVE
    if (mix(_DissolveBgColor.a, 1.0, Left(vPlace, vPlaceNormal)) < 0.5) discard;
    color = _RimColor.rgb;  // visible through the holes
#endif
    oColor = vec4(InScene(ToLinear(color), vPosition), 1);
}
#endif
