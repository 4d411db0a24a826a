// Draws nothing. Replaces a material where only the drawing order of an object matters.
#pragma pass DrawNothing LightMode=UniversalForward
#pragma state ColorMask=0 ZWrite=Off

#ifdef VERTEX
void main() { gl_Position = vec4(0, 0, 0, 1); }
#endif

#ifdef FRAGMENT
void main() { oColor = vec4(0); }
#endif
