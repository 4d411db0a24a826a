// Blurs a picture along one direction.
#pragma pass Blur
#pragma state ZWrite=Off ZTest=Always Cull=Off
uniform sampler2D _BlitTexture;
uniform vec4 offsets;  // distance between samples
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vUv = aUv;
    gl_Position = vec4(aPosition.xy * 2.0, 0, 1);
}
#endif

#ifdef FRAGMENT
void main() {
    vec3 c = texture(_BlitTexture, vUv).rgb * 0.4;
    c += 0.15 * (texture(_BlitTexture, vUv + offsets.xy).rgb + texture(_BlitTexture, vUv - offsets.xy).rgb);
    c += 0.10 * (texture(_BlitTexture, vUv + 3.0 * offsets.xy).rgb + texture(_BlitTexture, vUv - 3.0 * offsets.xy).rgb);
    c += 0.05 * (texture(_BlitTexture, vUv + 5.0 * offsets.xy).rgb + texture(_BlitTexture, vUv - 5.0 * offsets.xy).rgb);
    oColor = vec4(c, 1);
}
#endif
