// Shows developers which parts of the scenery are omitted to the left and right of the camera's
// view.
#pragma queue 2450
#pragma pass Left LightMode=UniversalForward
#ifdef VERTEX
void main() { gl_Position = ToClip(aPosition); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(Dots(8.0) < 0.35 ? vec3(1, 0, 0.6) : vec3(0.1, 0, 0.06), 1); }
#endif
