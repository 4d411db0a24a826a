#pragma keywords BLOOM VIGNETTE LENS ABERRATION GRADING GRAIN
// The post-processing effects of a camera's picture. The glow of bright areas is computed by
// downsampling and upsampling, and the final pass combines all effects.
uniform sampler2D _BlitTexture;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vUv = aUv;
    gl_Position = vec4(aPosition.xy * 2.0, 0, 1);
}
#endif

#ifdef FRAGMENT
// Returns the average of four samples, `reach` texels away.
vec3 Around(vec2 reach) {
    vec2 by = reach / vec2(textureSize(_BlitTexture, 0));
    return 0.25 * (texture(_BlitTexture, vUv + by).rgb + texture(_BlitTexture, vUv - by).rgb +
                   texture(_BlitTexture, vUv + vec2(by.x, -by.y)).rgb +
                   texture(_BlitTexture, vUv + vec2(-by.x, by.y)).rgb);
}
uniform vec4 _BloomThreshold;  // x: threshold, y: softness, z: maximum
uniform vec4 _BloomSettings;   // x: reach, y: fast mode
#endif

#pragma pass DepthOfField
#pragma state ZWrite=Off ZTest=Always Cull=Off
#ifdef FRAGMENT
uniform sampler2D _CameraDepths;
uniform vec4 _ZBufferParams;
// x: focus distance, y: how fast sharpness decreases, z: maximum blur, w: height / width
uniform vec4 _FocusSettings;

// Returns the blur radius of a point; negative in front of the focus.
float Spread(vec2 at) {
    float away = 1.0 / (_ZBufferParams.z * textureLod(_CameraDepths, at, 0.0).r + _ZBufferParams.w);
    return clamp((away - _FocusSettings.x) / away * _FocusSettings.y, -_FocusSettings.z, _FocusSettings.z);
}

void main() {
    float own = Spread(vUv);
    vec4 sum = vec4(texture(_BlitTexture, vUv).rgb, 1);
    for (float i = 0.5; i < 32.0; ++i) {
        float far = sqrt(i / 32.0) * _FocusSettings.z;
        vec2 at = vUv + far * vec2(cos(i * 2.39996) * _FocusSettings.w, sin(i * 2.39996));
        // Don't let a blurred background bleed over the edge of a sharp object.
        float spread = Spread(at), reach = spread > own ? min(abs(spread), abs(own)) : abs(spread);
        float counts = clamp((reach - far) * 1000.0 + 0.5, 0.0, 1.0);
        sum += vec4(textureLod(_BlitTexture, at, 0.0).rgb, 1) * counts;
    }
    oColor = vec4(sum.rgb / sum.a, 1);
}
#endif

#pragma pass BloomPrefilter
#pragma state ZWrite=Off ZTest=Always Cull=Off
#ifdef FRAGMENT
void main() {
    vec3 c = min(Around(vec2(1)), _BloomThreshold.z);
    float bright = max(c.r, max(c.g, c.b));
    float soft = clamp(bright - _BloomThreshold.x + _BloomThreshold.y, 0.0, 2.0 * _BloomThreshold.y);
    soft = soft * soft / (4.0 * _BloomThreshold.y + 1e-4);
    oColor = vec4(c * max(soft, bright - _BloomThreshold.x) / max(bright, 1e-4), 1);
}
#endif

#pragma pass BloomDown
#pragma state ZWrite=Off ZTest=Always Cull=Off
#ifdef FRAGMENT
void main() {
    vec3 c = Around(vec2(1));
    if (_BloomSettings.y < 0.5) c = 0.5 * (c + Around(vec2(2, 0.01)) * 0.5 + Around(vec2(0.01, 2)) * 0.5);
    oColor = vec4(c, 1);
}
#endif

#pragma pass BloomUp
#pragma state ZWrite=Off ZTest=Always Cull=Off SrcBlend=One DstBlend=One
#ifdef FRAGMENT
void main() {
    vec3 c = Around(vec2(0.5 * _BloomSettings.x));
    if (_BloomSettings.y < 0.5) c = 0.5 * (c + Around(vec2(_BloomSettings.x)));
    oColor = vec4(c, 1);
}
#endif

#pragma pass Final
#pragma state ZWrite=Off ZTest=Always Cull=Off
#ifdef FRAGMENT
uniform sampler2D _BloomTex;
uniform vec4 _BloomColor;
uniform vec4 _VignetteSettings;  // x: intensity, y: smoothness, z: roundness, w: width / height
uniform vec4 _VignetteCenter;
uniform vec4 _VignetteColor;
uniform vec4 _LensShift;  // xy: center, zw: strength along each axis
uniform float _LensScale;
uniform vec4 _Aberration;
uniform vec4 _GrainSettings;  // x: intensity, y: size, z: reduction in bright areas, w: colored
uniform vec4 _GrainMoment;
uniform COLOR_TABLE _GradingTable;
uniform vec4 _GradingParams;
uniform float _GradingExposure;

vec3 Noise(vec2 at) {
    vec3 p = fract(vec3(at.xyx) * vec3(0.1031, 0.1030, 0.0973));
    p += dot(p, p.yxz + 33.33);
    return fract((p.xxy + p.yzz) * p.zyx) - 0.5;
}

void main() {
    vec2 uv = vUv;
#ifdef LENS
    vec2 bent = uv - 0.5 - _LensShift.xy;
    uv = 0.5 + _LensShift.xy + bent * (1.0 + _LensShift.zw * dot(bent, bent)) * _LensScale;
#endif
    vec3 c = texture(_BlitTexture, uv).rgb;
#ifdef ABERRATION
    vec2 away = uv - 0.5, by = away * dot(away, away) * _Aberration.x;
    c.rb = vec2(texture(_BlitTexture, uv - by).r, texture(_BlitTexture, uv + by).b);
    if (_Aberration.y < 0.5) {
        c.rb = 0.5 * (c.rb + vec2(texture(_BlitTexture, uv - by * 0.5).r, texture(_BlitTexture, uv + by * 0.5).b));
    }
#endif
#ifdef BLOOM
    c += texture(_BloomTex, uv).rgb * _BloomColor.rgb;
#endif
#ifdef VIGNETTE
    vec2 off = (vUv - _VignetteCenter.xy) * 2.0;
    off.x *= mix(1.0, _VignetteSettings.w, _VignetteSettings.z);
    float edge = smoothstep(1.0 - _VignetteSettings.y, 1.0 + _VignetteSettings.y, length(off) * 0.75);
    c *= mix(vec3(1), _VignetteColor.rgb, edge * _VignetteSettings.x);
#endif
#ifdef GRADING
    c = Graded(_GradingTable, _GradingParams, c * _GradingExposure);
#endif
#ifdef GRAIN
    vec3 noise = Noise(floor(gl_FragCoord.xy / _GrainSettings.y) + _GrainMoment.xy);
    float light = sqrt(clamp(dot(c, vec3(0.2126, 0.7152, 0.0722)), 0.0, 1.0));
    c += c * mix(noise.xxx, noise, _GrainSettings.w) * _GrainSettings.x * (1.0 - _GrainSettings.z * light);
#endif
    oColor = vec4(max(c, 0.0), 1);
}
#endif
