// Turns a fighter into a window to a picture, which is parallel to the screen and moves with one of
// the bones.
#pragma property _Cull Float 2
#pragma property _CharacterEffectMainTex Texture white
#pragma property _CharacterEffectTintMask Texture white
#pragma queue 2450
#pragma pass Window LightMode=UniversalForward
#pragma state Cull=[_Cull]
uniform sampler2D _CharacterEffectMainTex, _CharacterEffectTintMask;
uniform vec4 _CharacterEffectMainTexAttach, _CharacterEffectTintMaskAttach;
uniform vec4 _CharacterEffectBaseColor, _CharacterEffectTint, _CharacterEffectTintRamp;
uniform float _CharacterEffectWeight;
VARYING vec4 vMain;  // the centers of the picture and of the mask in clip space
VARYING vec4 vMask;

#ifdef VERTEX
void main() {
    gl_Position = _ViewProjection * vec4(Skin(vec4(aPosition, 1)), 1);
    gl_Position.z -= 0.0005 * gl_Position.w;
    vMain = _ViewProjection * vec4(_CharacterEffectMainTexAttach.xyz, 1);
    vMask = _ViewProjection * vec4(_CharacterEffectTintMaskAttach.xyz, 1);
}
#endif

#ifdef FRAGMENT
// The picture covers about a meter.
vec2 Place(vec4 middle) {
    vec2 seen = gl_FragCoord.xy / _ScaledScreenParams.xy * 2.0 - 1.0 - middle.xy / middle.w;
    return 0.5 + seen * vec2(_ScaledScreenParams.x / _ScaledScreenParams.y, 1.0) * middle.w * 0.35;
}
void main() {
    if (Dots(5.0) > 0.75 * _CharacterEffectWeight) discard;
    vec3 base = texture(_CharacterEffectMainTex, Place(vMain)).rgb * ToLinear(_CharacterEffectBaseColor.rgb);
    float mask = texture(_CharacterEffectTintMask, Place(vMask)).r;
    float tint = smoothstep(_CharacterEffectTintRamp.x, _CharacterEffectTintRamp.y, mask);
    oColor = vec4(mix(base, ToLinear(_CharacterEffectTint.rgb), tint * _CharacterEffectTint.a), 1);
}
#endif
