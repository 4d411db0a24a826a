/*
 * Opens an EGL display without a surface and makes an OpenGL ES 3 context current on it. The
 * constructor and destructor share one display per process, while each object owns its own
 * context.
 */
#include "engine/graphics/OffscreenContext.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "base/Exception.h"

namespace engine {

namespace {

// The display stays open until the process ends, because the driver is slow to load and leaks some
// memory when it is unloaded.
EGLDisplay Display() {
    // The initializer runs once, so a failure is remembered too: later calls return
    // `EGL_NO_DISPLAY` without another attempt.
    static const EGLDisplay display = [] {
        const auto get = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(
            eglGetProcAddress("eglGetPlatformDisplayEXT"));
        const EGLDisplay opened =
            get ? get(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr) : EGL_NO_DISPLAY;
        return opened && eglInitialize(opened, nullptr, nullptr) ? opened : EGL_NO_DISPLAY;
    }();
    return display;
}

}  // namespace

OffscreenContext::OffscreenContext() {
    if (!Display() || !eglBindAPI(EGL_OPENGL_ES_API)) {
        throw base::InvalidOperationError("No offscreen graphics device is available");
    }
    // The surface type has to be 0 here, because EGL otherwise looks for configurations that
    // support windows.
    const EGLint configAttributes[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0,
                                       EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(Display(), configAttributes, &config, 1, &count);
    const EGLint contextAttributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    _context = eglCreateContext(Display(), count > 0 ? config : EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT,
                                contextAttributes);
    if (!_context || !eglMakeCurrent(Display(), EGL_NO_SURFACE, EGL_NO_SURFACE, _context)) {
        throw base::InvalidOperationError("OpenGL ES 3 isn't available offscreen");
    }
}

OffscreenContext::~OffscreenContext() {
    // EGL puts off destroying a context that is still current, so it is released first.
    eglMakeCurrent(Display(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(Display(), _context);
}

}  // namespace engine
