// A picture that covers the whole screen. Its colors are premultiplied by alpha, in the byte order
// blue, green, red, alpha.
#pragma property _Picture Texture white
#pragma queue 4000

#pragma pass Interface
#pragma state SrcBlend=One DstBlend=OneMinusSrcAlpha ZWrite=Off ZTest=Always Cull=Off
uniform sampler2D _Picture;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
    vUv = aUv;
    gl_Position = vec4(aPosition.xy * 2.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
void main() {
    oColor = texture(_Picture, vUv).bgra;
}
#endif
