// A glowing picture. It can contain several drawings side by side, of which a random one is shown
// twelve times a second, for example for lightning. Timelines fade it in and out.
#pragma property _BaseMap Texture white
#pragma property _Color Color 1 1 1 1
#pragma property _Power Float 1
#pragma property _Drawings Float 1
#pragma property _Fade Float 1
#pragma queue 3000

#pragma pass Forward LightMode=UniversalForward
#pragma state SrcBlend=SrcAlpha DstBlend=One ZWrite=Off Cull=Off
uniform vec4 _Color;
uniform sampler2D _BaseMap;
uniform float _Power, _Drawings, _Fade;
VARYING vec2 vUv;
VARYING float vStrength;

#ifdef VERTEX
float Chance(float seed) { return fract(sin(seed * 12.9898) * 43758.5453); }

void main() {
    float drawing = floor(_Time.y * 12.0) + dot(_ObjectToWorld[3].xyz, vec3(7.0, 3.0, 5.0));
    vUv = aUv + vec2(floor(Chance(drawing) * _Drawings) / _Drawings, 0.0);
    vStrength = _Drawings > 1.5 ? 0.45 + 0.55 * step(0.3, Chance(drawing + 0.7)) : 1.0;
    gl_Position = ToClip(aPosition);
}
#endif

#ifdef FRAGMENT
void main() {
    vec4 picture = texture(_BaseMap, vUv);
    float shown = picture.a * _Color.a * _Fade * vStrength;
    // The center is white, whatever the color.
    vec3 light = mix(_Color.rgb, vec3(1), smoothstep(0.75, 1.0, picture.a) * min(_Power - 1.0, 0.6));
    oColor = vec4(picture.rgb * light * _Power, shown);
}
#endif
