// Draws a fighter where the arena hides him.
#pragma queue 2450
#pragma pass Xray LightMode=Overlay
#pragma state ZTest=Greater ZWrite=Off StencilRef=0 StencilComp=Equal
uniform vec4 _CharacterEffectBaseColor, _CharacterEffectTint, _CharacterEffectTintRamp;
uniform float _CharacterEffectWeight;
VARYING vec3 vPosition;
VARYING vec3 vNormal;

#ifdef VERTEX
void main() {
    vPosition = Skin(vec4(aPosition, 1));
    vNormal = Skin(vec4(aNormal, 0));
    gl_Position = _ViewProjection * vec4(vPosition, 1);
}
#endif

#ifdef FRAGMENT
void main() {
    if (Dots(5.0) > 0.6 * _CharacterEffectWeight) discard;
    float rim = 1.0 - max(dot(normalize(vNormal), normalize(_WorldSpaceCameraPos - vPosition)), 0.0);
    float tint = smoothstep(_CharacterEffectTintRamp.x, _CharacterEffectTintRamp.y, rim) * _CharacterEffectTint.a;
    oColor = vec4(ToLinear(mix(_CharacterEffectBaseColor.rgb, _CharacterEffectTint.rgb, tint)), 1);
}
#endif
