// Stands in for a look where only something's place in the picture's order counts.
#pragma pass DrawNothing LightMode=UniversalForward
#pragma state ColorMask=0 ZWrite=Off

#ifdef VERTEX
void main() { gl_Position = vec4(0, 0, 0, 1); }
#endif

#ifdef FRAGMENT
void main() { oColor = vec4(0); }
#endif
