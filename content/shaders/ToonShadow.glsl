#pragma property _Ink Vector 0.05 0.04 0.09 1
#pragma property _DissolvePattern Texture black
#pragma keywords MX_CHARACTER_DISSOLVE MX_ENV_COLOR_GRADING
#pragma queue 2000
#pragma pass Shadow LightMode=UniversalForward

// The shadow of a body on the floor, for when no light casts real shadows. The shadow of higher
// parts has fewer dots. If the main light is faint, the character stands in front of a picture
// without a floor, and no shadow is drawn.
uniform vec4 _Ink;
uniform vec4 _BlobShadowStrength;  // usually 0.45
uniform float _BlobShadowZBias, _BlobShadowGroundSmoothness;
VARYING vec3 vPosition;
VARYING float vHeight;
VARYING vec3 vPlace;
VARYING vec3 vPlaceNormal;

#ifdef VERTEX
void main() {
    vPosition = Skin(vec4(aPosition, 1));
    vPlace = aPosition;
    vPlaceNormal = aNormal;
    vHeight = vPosition.y;
    vPosition -= _MainLightPosition.xyz * (vHeight / max(_MainLightPosition.y, 0.2));
    vPosition.y = 0.001 + _BlobShadowZBias;
    bool isSeen = _MainLightShadowCount == 0.0 && _MainLightColor.g > 0.2;
    gl_Position = isSeen ? _ViewProjection * vec4(vPosition, 1) : vec4(0);
}
#endif

#ifdef FRAGMENT
void main() {
    float thin = 1.15 * _BlobShadowGroundSmoothness * clamp(vHeight / 1.9, 0.0, 1.0);
    if (Dots(5.0) > 1.67 * _BlobShadowStrength.x * (1.0 - thin)) discard;
#ifdef MX_CHARACTER_DISSOLVE
    if (Left(vPlace, vPlaceNormal) < 0.5) discard;
#endif
    oColor = vec4(InScene(ToLinear(_Ink.rgb), vPosition), 1);
}
#endif
