// A surface with diffuse light from the main light, lamps and surroundings, and a soft highlight.
#pragma property _BaseColor Color 1 1 1 1
#pragma property _BaseMap Texture white
#pragma property _Smoothness Float 0.5
#pragma property _EmissionColor Color 0 0 0 0
#pragma property _Cutoff Float 0.5
#pragma keywords _ALPHATEST_ON MX_ENV_COLOR_GRADING _LIGHT_COOKIES
#pragma queue 2000

#pragma pass Forward LightMode=UniversalForward
uniform vec4 _BaseColor;
uniform sampler2D _BaseMap;
uniform float _Smoothness;
uniform vec4 _EmissionColor;
uniform float _Cutoff;
VARYING vec3 vPosition;
VARYING vec3 vNormal;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vPosition = (_ObjectToWorld * vec4(aPosition, 1)).xyz;
    vNormal = ToWorldNormal(aNormal);
    vUv = aUv;
    gl_Position = _ViewProjection * vec4(vPosition, 1);
}
#endif

#ifdef FRAGMENT
void main() {
    vec4 base = _BaseColor * texture(_BaseMap, vUv);
#ifdef _ALPHATEST_ON
    if (base.a < _Cutoff) discard;
#endif
    vec3 normal = normalize(vNormal);
    vec3 halfway = normalize(_MainLightPosition.xyz + normalize(_WorldSpaceCameraPos - vPosition));
    float diffuse = max(dot(normal, _MainLightPosition.xyz), 0.0);
    float highlight = pow(max(dot(normal, halfway), 0.0), exp2(1.0 + _Smoothness * 9.0));
    vec3 shadow = MainLightShadow(vPosition, normal) * MainLightCookie(vPosition);
    vec3 light = AmbientLight(normal) + _MainLightColor.rgb * diffuse * shadow + LampLight(vPosition, normal);
    vec3 shine = _MainLightColor.rgb * highlight * _Smoothness * step(0.001, diffuse) * shadow;
    oColor = vec4(InSurroundings(base.rgb * light + shine + _EmissionColor.rgb, vPosition), base.a);
}
#endif

#pragma pass Shadow LightMode=ShadowCaster
#pragma state ColorMask=0
#ifdef VERTEX
void main() { gl_Position = ToClip(aPosition); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(0); }
#endif
