// A soft round shadow on the floor, of something that is as high above it as its place says.
#pragma queue 2500
#pragma pass BlobShadow LightMode=BlobShadow
#pragma state SrcBlend=Zero DstBlend=OneMinusSrcAlpha ColorMask=14 ZWrite=Off Cull=Off
uniform vec4 _BlobShadowStrength;  // where the sun shines, and where it comes from below
uniform float _BlobShadowZBias;    // metres towards the viewer
uniform float _BlobShadowSceneHeightAtten;    // how much goes with each metre of height
uniform float _BlobShadowGroundSmoothness;    // the share of it that is edge
VARYING vec3 vShade;  // across it, and how strong it is

#ifdef VERTEX
void main() {
    vec3 at = (_ObjectToWorld * vec4(aPosition.x, 0, aPosition.y, 1)).xyz;
    float strength = _MainLightPosition.y > 0.0 ? _BlobShadowStrength.x : _BlobShadowStrength.y;
    vShade = vec3(aPosition.xy * 2.0, strength * clamp(1.0 - at.y * _BlobShadowSceneHeightAtten, 0.0, 1.0));
    at.y = 0.0;
    at += normalize(_WorldSpaceCameraPos - at) * _BlobShadowZBias;
    gl_Position = _ViewProjection * vec4(at, 1);
}
#endif

#ifdef FRAGMENT
void main() {
    float inside = (1.0 - length(vShade.xy)) / max(_BlobShadowGroundSmoothness, 0.01);
    oColor = vec4(0, 0, 0, vShade.z * smoothstep(0.0, 1.0, inside));
}
#endif
