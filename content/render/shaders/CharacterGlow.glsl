// Makes a fighter glow, mostly along the rim. Weak light is drawn as dots.
#pragma property _Cull Float 2
#pragma property _RimColor Vector 1 1 1 1
#pragma queue 2450
#pragma pass Glow LightMode=UniversalForward PerCharacterProperties=_RimColor
#pragma state Cull=[_Cull]
uniform vec4 _RimColor;
uniform float _CharacterEffectWeight, _CharacterEffectFrenselSpecialGlowAmount, _CharacterEffectSpecialGlowAmount;
uniform vec4 _CharacterEffectFrenselColor, _CharacterEffectFrenselRamp, _CharacterEffectSpecialGlowOverrideTint;
uniform vec4 _SpecialGlowIntensity;  // x: surface, y: rim
uniform vec4 _SpecialOpacity;        // x: gloss, y: leather, z: skin
VARYING vec3 vPosition;
VARYING vec3 vNormal;
VARYING float vOpacity;

#ifdef VERTEX
void main() {
    vPosition = Skin(vec4(aPosition, 1));
    vNormal = Skin(vec4(aNormal, 0));
    vOpacity = aColor.a < 0.0 ? _SpecialOpacity.z : mix(_SpecialOpacity.y, _SpecialOpacity.x, min(aColor.a, 1.0));
    gl_Position = _ViewProjection * vec4(vPosition, 1);
    gl_Position.z -= 0.0005 * gl_Position.w;
}
#endif

#ifdef FRAGMENT
void main() {
    vec3 n = normalize(vNormal), view = normalize(_WorldSpaceCameraPos - vPosition);
    float rim = smoothstep(_CharacterEffectFrenselRamp.x, _CharacterEffectFrenselRamp.y,
                           1.0 - max(dot(n, view), 0.0));
    vec4 tint = _CharacterEffectSpecialGlowOverrideTint;
    vec3 power = ToLinear(mix(_RimColor.rgb, tint.rgb, tint.a));
    float special = _CharacterEffectFrenselSpecialGlowAmount;
    // The rim has the color of the special power or the effect's own color, the surface only that
    // of the power.
    vec3 rimLight = mix(ToLinear(_CharacterEffectFrenselColor.rgb), power * _SpecialGlowIntensity.y * 0.4, special);
    float rimShare = rim * max(special * vOpacity, _CharacterEffectFrenselColor.a);
    float surface = _CharacterEffectSpecialGlowAmount * 0.45 * vOpacity;
    if (Dots(5.0) > 0.75 * _CharacterEffectWeight * max(rimShare, surface)) discard;
    oColor = vec4(rimShare > surface ? rimLight : power * _SpecialGlowIntensity.x * 0.3, 1);
}
#endif
