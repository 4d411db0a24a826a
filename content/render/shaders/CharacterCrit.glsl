// Makes a fighter look like a misprint: with two displaced copies behind him, and dots in their
// colors on his body.
#pragma property _Cull Float 2
#pragma queue 2450
uniform vec4 _CharacterEffectColorA, _CharacterEffectColorB, _CharacterEffectOffsetA, _CharacterEffectOffsetB;
uniform float _CharacterEffectWeight, _CharacterSide;

#ifdef VERTEX
void Displaced(vec3 by) {
    vec3 at = Skin(vec4(aPosition, 1)) + by * vec3(_CharacterSide, 1, 1) * _CharacterEffectWeight;
    gl_Position = _ViewProjection * vec4(at, 1);
    gl_Position.z += 0.004 * gl_Position.w;
}
#endif

#pragma pass CopyA LightMode=UniversalForward
#pragma state Cull=[_Cull]
#ifdef VERTEX
void main() { Displaced(_CharacterEffectOffsetA.xyz); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(ToLinear(_CharacterEffectColorA.rgb), 1); }
#endif

#pragma pass CopyB LightMode=UniversalForward
#pragma state Cull=[_Cull]
#ifdef VERTEX
void main() { Displaced(_CharacterEffectOffsetB.xyz); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(ToLinear(_CharacterEffectColorB.rgb), 1); }
#endif

#pragma pass Flash LightMode=UniversalForward
#pragma state Cull=[_Cull]
VARYING vec3 vNormal;
#ifdef VERTEX
void main() {
    vNormal = Skin(vec4(aNormal, 0));
    gl_Position = _ViewProjection * vec4(Skin(vec4(aPosition, 1)), 1);
    gl_Position.z -= 0.0005 * gl_Position.w;
}
#endif
#ifdef FRAGMENT
void main() {
    // Each color covers the side to which its copy is displaced.
    vec3 n = normalize(vNormal);
    float a = dot(n, normalize(_CharacterEffectOffsetA.xyz * vec3(_CharacterSide, 1, 1) + 1e-5));
    float b = dot(n, normalize(_CharacterEffectOffsetB.xyz * vec3(_CharacterSide, 1, 1) + 1e-5));
    if (Dots(6.0) > 0.7 * _CharacterEffectWeight * clamp(max(a, b) * 2.2 - 1.1, 0.0, 1.0)) discard;
    oColor = vec4(ToLinear(a > b ? _CharacterEffectColorA.rgb : _CharacterEffectColorB.rgb), 1);
}
#endif
