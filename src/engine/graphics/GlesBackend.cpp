/*
 * Executes command lists on OpenGL ES, so it needs an active context throughout. `Submit` visits
 * the commands in order, and each `Run` overload turns one kind into device calls. The current
 * target, stencil override, globals and last applied pass state live in members that the overloads
 * share. Multisampled targets are copied into their textures when drawing moves on or something
 * reads them. `BeginFrame` limits how many frames are queued and delivers the pictures requested
 * with `ReadLater`.
 */
#include "engine/graphics/GlesBackend.h"

#include <EGL/egl.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "base/Exception.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/GlesObjects.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

// The number is a position in the table, such as 5 for GL_SRC_ALPHA. Fractions are cut off, and
// numbers beyond the table take its nearest end, because materials can supply any float.
GLenum ToFactor(float factor) {
    static constexpr GLenum Factors[] = {GL_ZERO,
                                         GL_ONE,
                                         GL_DST_COLOR,
                                         GL_SRC_COLOR,
                                         GL_ONE_MINUS_DST_COLOR,
                                         GL_SRC_ALPHA,
                                         GL_ONE_MINUS_SRC_COLOR,
                                         GL_DST_ALPHA,
                                         GL_ONE_MINUS_DST_ALPHA,
                                         GL_SRC_ALPHA_SATURATE,
                                         GL_ONE_MINUS_SRC_ALPHA};
    return Factors[std::clamp(static_cast<int>(factor), 0, 10)];
}

GLenum ToBlendOperation(float operation) {
    static constexpr GLenum Operations[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT,
                                            GL_MIN, GL_MAX};
    return Operations[std::clamp(static_cast<int>(operation), 0, 4)];
}

// Both ends of the table are GL_ALWAYS, so numbers outside it let everything pass.
GLenum ToComparison(float comparison) {
    static constexpr GLenum Comparisons[] = {GL_ALWAYS,   GL_NEVER,  GL_LESS,
                                             GL_EQUAL,    GL_LEQUAL, GL_GREATER,
                                             GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
    return Comparisons[std::clamp(static_cast<int>(comparison), 0, 8)];
}

// Numbers 3 and 4 stop at the ends of the stencil range, while 6 and 7 wrap around.
GLenum ToStencilOperation(float operation) {
    static constexpr GLenum Operations[] = {GL_KEEP, GL_ZERO,   GL_REPLACE,   GL_INCR,
                                            GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
    return Operations[std::clamp(static_cast<int>(operation), 0, 7)];
}

// A negative property marks a fixed value. Otherwise the material is asked at each draw, so a
// changed property takes effect with the next one.
float Resolve(const StateValue& value, const Material& material) {
    return value.Property < 0 ? value.Value : material.GetFloat(value.Property);
}

/// Flips the image vertically, because the device returns the bottom row first.
void TurnOver(Image& image) {
    const size_t row = static_cast<size_t>(image.Width) * 4;
    // Swaps rows from the outside in. Of 5 rows, 0 and 4 and then 1 and 3 change places, and the
    // middle one stays.
    for (int y = 0; y < image.Height / 2; ++y) {
        std::swap_ranges(image.At(0, y), image.At(0, y) + row, image.At(0, image.Height - 1 - y));
    }
}

/// Functions that read the device's clock; null if it has none.
struct TimerFunctions {
    PFNGLQUERYCOUNTEREXTPROC Mark = nullptr;
    PFNGLGETQUERYOBJECTUI64VEXTPROC Get = nullptr;
    TimerFunctions() {
        const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
        if (!extensions || !std::strstr(extensions, "GL_EXT_disjoint_timer_query")) return;
        Mark = reinterpret_cast<PFNGLQUERYCOUNTEREXTPROC>(eglGetProcAddress("glQueryCounterEXT"));
        Get = reinterpret_cast<PFNGLGETQUERYOBJECTUI64VEXTPROC>(
            eglGetProcAddress("glGetQueryObjectui64vEXT"));
        // Callers check only `Mark`, so it must be null unless results can be read as well.
        if (!Get) Mark = nullptr;
    }
};
// The first call looks up the functions and so needs an active context; later calls reuse the
// result.
const TimerFunctions& Timer() {
    static const TimerFunctions functions;
    return functions;
}

}  // namespace

// Reduces the state of a draw to a row of numbers and compares it with the row applied last, so
// that successive draws with equal state cost no device calls. This works only while `_state`
// matches the device: code that changes one of these settings elsewhere must invalidate it, as
// clearing does.
void GlesBackend::ApplyState(const CommandList::Draw& draw) {
    const PassState& pass = draw.Pass->State;
    const Material& material = *draw.Material;
    // The order is fixed by two places below: the stencil values must start at index 7, and the
    // structured binding names the numbers by position.
    PassNumbers state = {
        engine::Resolve(pass.SrcBlend, material),
        engine::Resolve(pass.DstBlend, material),
        engine::Resolve(pass.BlendOp, material),
        engine::Resolve(pass.ZWrite, material),
        engine::Resolve(pass.ZTest, material),
        engine::Resolve(pass.Cull, material),
        engine::Resolve(pass.ColorMask, material),
        engine::Resolve(pass.StencilRef, material),
        engine::Resolve(pass.StencilReadMask, material),
        engine::Resolve(pass.StencilWriteMask, material),
        engine::Resolve(pass.StencilComp, material),
        engine::Resolve(pass.StencilPass, material),
        engine::Resolve(pass.StencilFail, material),
        engine::Resolve(pass.StencilZFail, material),
    };
    if (_stencil) {
        const StateValue own[] = {static_cast<float>(_stencil->Reference),
                                  static_cast<float>(_stencil->ReadMask),
                                  static_cast<float>(_stencil->WriteMask),
                                  _stencil->Compare,
                                  _stencil->Pass,
                                  _stencil->Fail,
                                  _stencil->ZFail};
        // Replaces numbers 7 to 13, which are all the stencil values of the pass. Doing this
        // before the comparison lets a change of the override alone reach the device.
        std::ranges::transform(own, state.begin() + 7, &StateValue::Value);
    }
    if (state == _state) return;
    _state = state;
    const auto [source, destination, operation, zWrite, zTest, cull, mask, reference, readMask,
                writeMask, compare, onPass, onFail, onZFail] = state;
    const auto is = [](float number, auto value) { return number == static_cast<float>(value); };
    // One, zero and add simply overwrite the target, which is what happens without blending.
    if (is(source, BlendFactor::One) && is(destination, BlendFactor::Zero) &&
        is(operation, BlendOp::Add)) {
        glDisable(GL_BLEND);
    } else {
        glEnable(GL_BLEND);
        glBlendFunc(ToFactor(source), ToFactor(destination));
        glBlendEquation(ToBlendOperation(operation));
    }
    // The depth test stays enabled for all passes, because the device writes no depth without it.
    // A pass that wants no test compares with GL_ALWAYS.
    glDepthMask(zWrite != 0);
    glDepthFunc(ToComparison(zTest));
    if (is(cull, CullMode::Off)) {
        glDisable(GL_CULL_FACE);
    } else {
        glEnable(GL_CULL_FACE);
        glCullFace(is(cull, CullMode::Front) ? GL_FRONT : GL_BACK);
    }
    const int channels = static_cast<int>(mask);  // red is the highest bit
    // For example, 14 is 8 + 4 + 2, which writes the colors but leaves alpha alone.
    glColorMask((channels & 8) != 0, (channels & 4) != 0, (channels & 2) != 0, (channels & 1) != 0);
    // Such a stencil test changes nothing. The operation for failure doesn't matter here, since a
    // test that always passes can't fail.
    if (is(compare, CompareFunction::Always) && is(onPass, StencilOp::Keep) &&
        is(onZFail, StencilOp::Keep)) {
        glDisable(GL_STENCIL_TEST);
    } else {
        glEnable(GL_STENCIL_TEST);
        glStencilFunc(ToComparison(compare), static_cast<GLint>(reference),
                      static_cast<GLuint>(readMask));
        glStencilMask(static_cast<GLuint>(writeMask));
        glStencilOp(ToStencilOperation(onFail), ToStencilOperation(onZFail),
                    ToStencilOperation(onPass));
    }
}

GlesBackend::GlesBackend(int width, int height, bool hasWindow)
    : _width(width), _height(height), _hasWindow(hasWindow) {
    // glGetString returns null if no context is active. The empty version that results is what the
    // check below detects.
    const auto text = [](GLenum name) {
        const GLubyte* value = glGetString(name);
        return value ? std::string(reinterpret_cast<const char*>(value)) : std::string();
    };
    Device& device = Device::Current();
    device.GraphicsApi = GraphicsApi::OpenGLES3;
    device.GraphicsName = text(GL_RENDERER);
    device.GraphicsVendor = text(GL_VENDOR);
    device.GraphicsVersion = text(GL_VERSION);
    if (device.GraphicsVersion.empty())
        throw base::InvalidOperationError("No OpenGL ES context is active");

    GLint major = 0, minor = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    // Compute shaders came with OpenGL ES 3.1, so 3.0 lacks them.
    device.HasCompute = major > 3 || minor > 0;

    glFrontFace(GL_CW);
    glEnable(GL_DEPTH_TEST);
    // Shaders read these constants for attributes that a vertex array doesn't enable. The device's
    // own default would have 1 as the last component.
    for (GLuint i = 0; i < 8; ++i) glVertexAttrib4f(i, 0, 0, 0, 0);
    glVertexAttrib4f(3, 1, 1, 1, 1);  // colors
    // Marks the applied state as unknown, so that the first draw sends its own.
    _state.fill(-1);
    glGetIntegerv(GL_MAX_SAMPLES, &_mostSamples);
    Resize(width, height);
}

GlesBackend::~GlesBackend() {
    for (const GLsync frame : _frames) glDeleteSync(frame);
    // Queries that still wait for a result join the free ones, so that one call deletes them all.
    // Pictures that haven't been delivered are dropped without calling their functions.
    for (const Query& query : _queries) _freeQueries.push_back(query.Name);
    glDeleteQueries(static_cast<GLsizei>(_freeQueries.size()), _freeQueries.data());
    for (const Reading& reading : _readings) glDeleteBuffers(1, &reading.Buffer);
}

void GlesBackend::Resize(int width, int height) {
    _width = width;
    _height = height;
    // Without a window, a texture takes the place of the screen. Resizing replaces it, so its
    // previous contents are lost.
    if (!_hasWindow) {
        GLint most = 0;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
        if (std::max(width, height) > most) {
            throw base::ArgumentError("The device doesn't support textures larger than " +
                                      std::to_string(most) + " pixels per side");
        }
        _screen = std::make_unique<Texture>(
            TextureSettings{.Width = width, .Height = height, .IsTarget = true, .DepthBits = 24});
        _screen->SetName("Screen");
    }
}

// Waits if the device has fallen too far behind.
void GlesBackend::BeginFrame() {
    // This fence comes after all commands of the previous frame. If 2 frames may be queued, the
    // third fence makes the loop wait for the oldest.
    _frames.push_back(glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
    while (_frames.size() > static_cast<size_t>(QualitySettings::Current().QueuedFrames)) {
        constexpr GLuint64 Second = 1'000'000'000;
        // The flush makes sure that the fence reaches the device, as waiting for an unsent one
        // would be pointless. After a second the wait is given up and the fence is dropped anyway,
        // so a stuck device can't block this thread for good.
        glClientWaitSync(_frames.front(), GL_SYNC_FLUSH_COMMANDS_BIT, Second);
        glDeleteSync(_frames.front());
        _frames.pop_front();
    }
    ++_frame;
    // This must follow the loop and the new frame number, because both decide which pictures are
    // due.
    HandOver();
}

std::function<bool()> GlesBackend::SubmitFence() {
    // The function must be copyable, so its copies share the fence, and the last one deletes it.
    const std::shared_ptr<std::remove_pointer_t<GLsync>> fence(
        glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0), glDeleteSync);
    return [fence] {
        // A timeout of 0 only asks and doesn't wait. A failed wait counts as finished, so that
        // callers don't ask forever.
        return glClientWaitSync(fence.get(), GL_SYNC_FLUSH_COMMANDS_BIT, 0) != GL_TIMEOUT_EXPIRED;
    };
}

void GlesBackend::Submit(const CommandList& list) {
    // Commands for global lists hold only offsets, so `Run` needs the list to find their vectors.
    _list = &list;
    _target = nullptr;  // the previous list's target may have been destroyed
    _stencil = std::nullopt;
    // Gives each list the same start: the screen with a full viewport. Scissor, face order,
    // globals and keywords carry over from the list before.
    Run(CommandList::SetTarget{nullptr});
    for (const CommandList::Command& command : list.Commands()) {
        std::visit([this](const auto& c) { Run(c); }, command);
    }
    // No change of target follows the last draws, so their samples are copied here.
    Resolve();
    ReportErrors();
}

// Logs each kind of error only once, because most errors recur in every frame.
void GlesBackend::ReportErrors() {
    const GLenum error = glGetError();
    if (error == GL_NO_ERROR || std::count(_reportedErrors.begin(), _reportedErrors.end(), error)) {
        return;
    }
    _reportedErrors.push_back(error);
    char code[16];
    std::snprintf(code, sizeof(code), "0x%04X", error);
    Log::Error(std::string("The graphics device reports error ") + code);
}

// Copies what was drawn with multisampling into the target's texture.
void GlesBackend::Resolve() {
    // Null is the window, which has no texture to copy into. A target without a second framebuffer
    // isn't multisampled and has its picture already.
    if (!_target) return;
    const GlTexture& gl = Upload(*_target);
    if (!gl.ResolveFramebuffer) return;
    // The scissor would clip the copy as well.
    if (_hasScissor) glDisable(GL_SCISSOR_TEST);
    const int width = _target->Width(), height = _target->Height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, gl.Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, gl.ResolveFramebuffer);
    // Copying from a multisampled framebuffer requires equal rectangles on both sides. Depth isn't
    // copied.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // Binds both reading and drawing again, so that draws can continue in the same target.
    glBindFramebuffer(GL_FRAMEBUFFER, gl.Framebuffer);
    if (_hasScissor) glEnable(GL_SCISSOR_TEST);
}

void GlesBackend::Run(const CommandList::SetTarget& command) {
    const Texture* target = command.Target ? command.Target : _screen.get();
    // Later commands may sample the texture of the target being left, so it has to be complete
    // now. Selecting the same target again copies nothing.
    if (target != _target) Resolve();
    _target = target;
    glBindFramebuffer(GL_FRAMEBUFFER, target ? Upload(*target).Framebuffer : 0);
    // Since this resets the viewport, `SetViewport` has to come after `SetTarget`.
    glViewport(0, 0, target ? target->Width() : _width, target ? target->Height() : _height);
}

void GlesBackend::Run(const CommandList::SetViewport& command) {
    const Rect& r = command.Pixels;
    glViewport(static_cast<GLint>(r.x), static_cast<GLint>(r.y), static_cast<GLsizei>(r.width),
               static_cast<GLsizei>(r.height));
}

void GlesBackend::Run(const CommandList::SetScissor& command) {
    _hasScissor = command.Pixels.has_value();
    if (!command.Pixels) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    const Rect& r = *command.Pixels;
    glEnable(GL_SCISSOR_TEST);
    glScissor(static_cast<GLint>(r.x), static_cast<GLint>(r.y), static_cast<GLsizei>(r.width),
              static_cast<GLsizei>(r.height));
}

void GlesBackend::Run(const CommandList::Clear& command) {
    GLbitfield parts = 0;
    if (const auto& color = command.Background) {
        parts |= GL_COLOR_BUFFER_BIT;
        glClearColor(color->r, color->g, color->b, color->a);
    }
    if (command.Depth) parts |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    // Clearing obeys the write masks. Without these calls, a previous pass that doesn't write
    // depth, for example, would keep the depth from being cleared. The scissor still limits the
    // area.
    glColorMask(true, true, true, true);
    glDepthMask(true);
    glStencilMask(~0u);
    // The masks were changed without `ApplyState`, so the next draw must send its state again.
    _state.fill(-1);
    glClear(parts);
}

void GlesBackend::Run(const CommandList::SetGlobal& command) {
    _globals.Set(command.Id, command.Value);
}

void GlesBackend::Run(const CommandList::SetGlobalList& command) {
    const Vector4* first = _list->Vectors().data() + command.First;
    // Copies the vectors, so that the global outlasts the list, and drops all earlier ones, even
    // if there were more.
    _globals.List(command.Id).assign(first, first + command.Count);
}

// Reaches the device with the next draw, in `ApplyState`.
void GlesBackend::Run(const CommandList::SetStencil& command) { _stencil = command.State; }

void GlesBackend::Run(const CommandList::SetKeyword& command) { SwitchKeyword(command); }

void GlesBackend::Run(const CommandList::InvertCulling& command) {
    // `Submit` doesn't reset this, so a list that turns it on should also turn it off.
    glFrontFace(command.On ? GL_CCW : GL_CW);
}

void GlesBackend::Run(const CommandList::Draw& draw) {
    if (!draw.Material->Shader()) return;
    const GlProgram& program = ProgramFor(*draw.Material, *draw.Pass);
    if (program.Name == 0) return;
    const GlMesh& mesh = Upload(*draw.Mesh);
    // Uniforms belong to the program in use, so this must come before they are set.
    glUseProgram(program.Name);
    SetUniforms(draw, program);
    ApplyState(draw);
    glBindVertexArray(mesh.Array);
    const Mesh::Range& range = draw.Mesh->SubMeshes[static_cast<size_t>(draw.SubMesh)];
    // The pointer is a byte offset into the index buffer of the vertex array. Indices have 4
    // bytes, so a range that starts at index 6 begins at byte 24.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(range.Count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(static_cast<size_t>(range.First) * 4));
    ++_counters.Draws;
    _counters.Triangles += range.Count / 3;
    // At this point `_state` holds the numbers of this very draw, including a stencil override.
    if (OnDraw) OnDraw({draw.Material->Shader(), draw.Pass, _keywords, _state});
}

void GlesBackend::Run(const CommandList::Dispatch& command) {
    if (!command.Material->Shader()) return;
    const GlProgram& program = ProgramFor(*command.Material, *command.Pass);
    if (program.Name == 0) return;
    glUseProgram(program.Name);
    // A draw without mesh and overrides lets compute passes share the code that sets uniforms; the
    // values come from the material and the globals.
    SetUniforms({.Mesh = nullptr,
                 .SubMesh = 0,
                 .Material = command.Material,
                 .Pass = command.Pass,
                 .ObjectToWorld = {},
                 .Overrides = nullptr,
                 .MoreOverrides = nullptr},
                program);
    const auto [x, y, z] = command.Groups;
    glDispatchCompute(static_cast<GLuint>(x), static_cast<GLuint>(y), static_cast<GLuint>(z));
    // The device doesn't order shader writes to images before later reads by itself. All bits are
    // set because any kind of command may use the results.
    glMemoryBarrier(GL_ALL_BARRIER_BITS);
}

void GlesBackend::Run(const CommandList::MakeMipMaps& command) {
    // Mipmaps are made from the texture, which lacks the latest draws of a multisampled target
    // until they are copied.
    if (command.Target == _target) Resolve();
    const GlTexture& gl = Upload(*command.Target);
    glActiveTexture(UploadUnit);
    glBindTexture(gl.Kind, gl.Name);
    glGenerateMipmap(gl.Kind);
}

void GlesBackend::Run(const CommandList::MarkTime& command) {
    if (!Timer().Mark || _queries.size() >= 1000) return;  // nobody reads the results
    // Query names circulate: they move from the free ones to the queue and return once
    // `TakeGpuTimes` has read them.
    if (_freeQueries.empty()) glGenQueries(1, &_freeQueries.emplace_back());
    _queries.push_back({_freeQueries.back(), command.Id});
    _freeQueries.pop_back();
    Timer().Mark(_queries.back().Name, GL_TIMESTAMP_EXT);
}

void GlesBackend::TakeGpuTimes(std::vector<GpuTime>& times) {
    // Without the timer extension the queue stays empty, so the device isn't asked for a value
    // that it doesn't know.
    if (_queries.empty()) return;
    GLint jumped = 0;  // whether the device's clock has jumped since the last call
    glGetIntegerv(GL_GPU_DISJOINT_EXT, &jumped);
    while (!_queries.empty()) {
        const auto [name, id] = _queries.front();
        GLuint isThere = 0;
        glGetQueryObjectuiv(name, GL_QUERY_RESULT_AVAILABLE, &isThere);
        // Stops at the first missing result, which keeps the times in order. The rest stay queued
        // for the next call.
        if (!isThere) return;
        GLuint64 time = 0;
        Timer().Get(name, GL_QUERY_RESULT, &time);
        // After a jump of the clock the times can't be compared, so they are dropped, but their
        // queries are still reused.
        if (!jumped) times.push_back({id, static_cast<std::int64_t>(time)});
        _freeQueries.push_back(name);
        _queries.pop_front();
    }
}

// For a multisampled target, reads from the texture itself.
void GlesBackend::BindForReading() {
    Resolve();
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // glReadPixels can't read a multisampled framebuffer. Only the binding for reading changes
    // here.
    if (_target && Upload(*_target).ResolveFramebuffer) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, Upload(*_target).ResolveFramebuffer);
    }
}

void GlesBackend::Run(const CommandList::ReadPixels& command) {
    BindForReading();
    Image image(_target ? _target->Width() : _width, _target ? _target->Height() : _height);
    // Waits until the device has finished all drawing into the target; `ReadLater` avoids this.
    glReadPixels(0, 0, image.Width, image.Height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
    TurnOver(image);
    *command.Into = std::move(image);
    if (_target) glBindFramebuffer(GL_FRAMEBUFFER, Upload(*_target).Framebuffer);
}

// Lets the device copy the picture into a buffer and returns without waiting. `HandOver` calls
// `take` at the start of a later frame.
void GlesBackend::ReadLater(const Texture& target, std::function<void(const Image&)> take) {
    Run(CommandList::SetTarget{&target});
    BindForReading();
    Reading reading{_frame, 0, target.Width(), target.Height(), std::move(take)};
    glGenBuffers(1, &reading.Buffer);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, reading.Buffer);
    glBufferData(GL_PIXEL_PACK_BUFFER, GLsizeiptr{4} * reading.Width * reading.Height, nullptr,
                 GL_STREAM_READ);
    // While a pack buffer is bound, the last argument is an offset into it, so null means its
    // beginning.
    glReadPixels(0, 0, reading.Width, reading.Height, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // If the buffer stayed bound, `ReadPixels` would have its image's address taken for an offset.
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    // The picture has been resolved already, and forgetting the target keeps later commands from
    // touching it after its destruction.
    _target = nullptr;
    _readings.push_back(std::move(reading));
}

// Delivers pictures that the device has certainly finished: those of frames that aren't in
// `_frames` any more.
void GlesBackend::HandOver() {
    // With 2 fences left, a picture requested in frame 5 is due when frame 8 begins, as 5 + 2 < 8.
    // The remaining fences then cover frames 6 and 7. Requests are queued in frame order, so the
    // first one that isn't due ends the loop.
    while (!_readings.empty() && _readings.front().Frame + _frames.size() < _frame) {
        // Leaves the queue before its function is called, so that the function may request another
        // picture.
        const Reading reading = std::move(_readings.front());
        _readings.pop_front();
        Image image(reading.Width, reading.Height);
        const auto size = static_cast<GLsizeiptr>(image.Pixels.size());
        glBindBuffer(GL_PIXEL_PACK_BUFFER, reading.Buffer);
        // If mapping fails, the function is still called, with the image as it was created.
        if (const void* const pixels =
                glMapBufferRange(GL_PIXEL_PACK_BUFFER, 0, size, GL_MAP_READ_BIT)) {
            std::memcpy(image.Pixels.data(), pixels, image.Pixels.size());
            glUnmapBuffer(GL_PIXEL_PACK_BUFFER);
        }
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        glDeleteBuffers(1, &reading.Buffer);
        TurnOver(image);
        reading.Take(image);
    }
}

}  // namespace engine
