#include "engine/graphics/GlesBackend.h"

#include <algorithm>
#include <cstdio>

#include "base/Exception.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/GlesObjects.h"

namespace engine {
namespace {

GLenum BlendFactor(float factor) {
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

GLenum BlendOperation(float operation) {
    static constexpr GLenum Operations[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT,
                                            GL_MIN, GL_MAX};
    return Operations[std::clamp(static_cast<int>(operation), 0, 4)];
}

GLenum Comparison(float comparison) {
    static constexpr GLenum Comparisons[] = {GL_ALWAYS,   GL_NEVER,  GL_LESS,
                                             GL_EQUAL,    GL_LEQUAL, GL_GREATER,
                                             GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
    return Comparisons[std::clamp(static_cast<int>(comparison), 0, 8)];
}

float Resolve(const StateValue& value, const Material& material) {
    return value.Property < 0 ? value.Value : material.GetFloat(value.Property);
}

}  // namespace

void GlesBackend::ApplyState(const CommandList::Draw& draw) {
    const PassState& pass = draw.Pass->State;
    const Material& material = *draw.Material;
    const std::array<float, 7> state = {
        engine::Resolve(pass.SrcBlend, material), engine::Resolve(pass.DstBlend, material),
        engine::Resolve(pass.BlendOp, material),  engine::Resolve(pass.ZWrite, material),
        engine::Resolve(pass.ZTest, material),    engine::Resolve(pass.Cull, material),
        engine::Resolve(pass.ColorMask, material)};
    if (state == _state) return;
    _state = state;
    const auto [source, destination, operation, zWrite, zTest, cull, mask] = state;
    if (source == 1 && destination == 0 && operation == 0) {
        glDisable(GL_BLEND);
    } else {
        glEnable(GL_BLEND);
        glBlendFunc(BlendFactor(source), BlendFactor(destination));
        glBlendEquation(BlendOperation(operation));
    }
    glDepthMask(zWrite != 0);
    glDepthFunc(Comparison(zTest));
    if (cull == 0) {
        glDisable(GL_CULL_FACE);
    } else {
        glEnable(GL_CULL_FACE);
        glCullFace(cull == 1 ? GL_FRONT : GL_BACK);
    }
    const int channels = static_cast<int>(mask);  // red is the highest bit
    glColorMask((channels & 8) != 0, (channels & 4) != 0, (channels & 2) != 0, (channels & 1) != 0);
}

GlesBackend::GlesBackend(int width, int height, bool hasWindow)
    : _width(width), _height(height), _hasWindow(hasWindow) {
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
        throw base::InvalidOperationError("There is no OpenGL ES context");

    glFrontFace(GL_CW);
    glEnable(GL_DEPTH_TEST);
    for (GLuint i = 0; i < 8; ++i) glVertexAttrib4f(i, 0, 0, 0, 0);
    glVertexAttrib4f(3, 1, 1, 1, 1);  // colours
    _state.fill(-1);
    Resize(width, height);
}

GlesBackend::~GlesBackend() = default;

void GlesBackend::Resize(int width, int height) {
    _width = width;
    _height = height;
    if (!_hasWindow) {
        _screen = std::make_unique<Texture>(
            TextureSettings{.Width = width, .Height = height, .IsTarget = true, .DepthBits = 24});
        _screen->SetName("Screen");
    }
}

void GlesBackend::Submit(const CommandList& list) {
    _target = nullptr;  // what the list before has drawn into may be gone
    Run(CommandList::SetTarget{nullptr});
    for (const CommandList::Command& command : list.Commands()) {
        std::visit([this](const auto& c) { Run(c); }, command);
    }
    Resolve();
    ReportErrors();
}

// Each kind once: most come again with every frame.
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

// Brings what was drawn with several samples a pixel into the texture.
void GlesBackend::Resolve() {
    if (!_target || _target->Settings().Samples <= 1) return;
    const GlTexture& gl = Upload(*_target);
    const int width = _target->Width(), height = _target->Height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, gl.Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, gl.ResolveFramebuffer);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, gl.Framebuffer);
}

void GlesBackend::Run(const CommandList::SetTarget& command) {
    const Texture* target = command.Target ? command.Target : _screen.get();
    if (target != _target) Resolve();
    _target = target;
    glBindFramebuffer(GL_FRAMEBUFFER, target ? Upload(*target).Framebuffer : 0);
    glViewport(0, 0, target ? target->Width() : _width, target ? target->Height() : _height);
}

void GlesBackend::Run(const CommandList::SetViewport& command) {
    const Rect& r = command.Pixels;
    glViewport(static_cast<GLint>(r.x), static_cast<GLint>(r.y), static_cast<GLsizei>(r.width),
               static_cast<GLsizei>(r.height));
}

void GlesBackend::Run(const CommandList::SetScissor& command) {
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
    glColorMask(true, true, true, true);
    glDepthMask(true);
    _state.fill(-1);
    glClear(parts);
}

void GlesBackend::Run(const CommandList::SetGlobal& command) {
    _globals.Set(command.Id, command.Value);
}

void GlesBackend::Run(const CommandList::SetKeyword& command) {
    std::erase(_globalKeywords, command.Keyword);
    if (command.On) _globalKeywords.push_back(command.Keyword);
}

void GlesBackend::Run(const CommandList::InvertCulling& command) {
    glFrontFace(command.On ? GL_CCW : GL_CW);
}

void GlesBackend::Run(const CommandList::Draw& draw) {
    if (!draw.Material->Shader()) return;
    GlProgram& program = ProgramFor(draw);
    if (program.Name == 0) return;
    const GlMesh& mesh = Upload(*draw.Mesh);
    glUseProgram(program.Name);
    SetUniforms(draw, program);
    ApplyState(draw);
    glBindVertexArray(mesh.Array);
    const Mesh::Range& range = draw.Mesh->SubMeshes[static_cast<size_t>(draw.SubMesh)];
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(range.Count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(static_cast<size_t>(range.First) * 4));
    ++_counters.Draws;
    _counters.Triangles += static_cast<int>(range.Count / 3);
    if (OnDraw) OnDraw({draw.Material->Shader(), draw.Pass, _keywords, _state});
}

void GlesBackend::Run(const CommandList::MakeMipMaps& command) {
    if (command.Target == _target) Resolve();
    glBindTexture(GL_TEXTURE_2D, Upload(*command.Target).Name);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void GlesBackend::Run(const CommandList::ReadPixels& command) {
    Resolve();
    const int width = _target ? _target->Width() : _width;
    const int height = _target ? _target->Height() : _height;
    if (_target && _target->Settings().Samples > 1) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, Upload(*_target).ResolveFramebuffer);
    }
    Image image(width, height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
    const size_t row = static_cast<size_t>(width) * 4;
    for (int y = 0; y < height / 2; ++y) {
        std::swap_ranges(image.At(0, y), image.At(0, y) + row, image.At(0, height - 1 - y));
    }
    *command.Into = std::move(image);
    if (_target) glBindFramebuffer(GL_FRAMEBUFFER, Upload(*_target).Framebuffer);
}

}  // namespace engine
