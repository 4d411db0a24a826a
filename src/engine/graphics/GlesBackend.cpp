#include "engine/graphics/GlesBackend.h"

#include <algorithm>
#include <cstring>

#include "base/Exception.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

struct PixelFormat {
    GLenum Internal, Format, Type;
};
PixelFormat FormatOf(TextureFormat format) {
    switch (format) {
        case TextureFormat::R8:
            return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
        case TextureFormat::RGBA16F:
            return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
        default:
            return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    }
}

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

const PropertyId ObjectToWorldId = ToPropertyId("_ObjectToWorld");

}  // namespace

// ---- resources

struct GlesBackend::GlTexture : DeviceObject {
    GLuint Name = 0;
    GLuint Framebuffer = 0;  // of a target
    GLuint ColorBuffer = 0;  // with several samples a pixel; resolved into the texture
    GLuint DepthBuffer = 0;
    GLuint ResolveFramebuffer = 0;

    ~GlTexture() override {
        const GLuint framebuffers[] = {Framebuffer, ResolveFramebuffer};
        const GLuint buffers[] = {ColorBuffer, DepthBuffer};
        glDeleteFramebuffers(2, framebuffers);
        glDeleteRenderbuffers(2, buffers);
        glDeleteTextures(1, &Name);
    }
};

struct GlesBackend::GlMesh : DeviceObject {
    GLuint Array = 0;
    GLuint Buffers[2] = {};

    ~GlMesh() override {
        glDeleteVertexArrays(1, &Array);
        glDeleteBuffers(2, Buffers);
    }
};

struct GlesBackend::GlProgram {
    std::uint64_t Keywords;  // bits in the shader's list
    GLuint Name = 0;         // 0: doesn't compile
    struct Uniform {
        PropertyId Id;
        GLint Location;
        GLenum Type;
        GLint Count;
        int Unit;  // of a texture
    };
    std::vector<Uniform> Uniforms;
};

struct GlesBackend::GlPass : DeviceObject {
    std::vector<GlProgram> Variants;
    ~GlPass() override {
        for (const GlProgram& variant : Variants) glDeleteProgram(variant.Name);
    }
};

GlesBackend::GlTexture& GlesBackend::Upload(const Texture& texture) {
    const TextureSettings& settings = texture.Settings();
    const PixelFormat format = FormatOf(settings.Format);
    auto* gl = static_cast<GlTexture*>(texture.OnDevice().get());
    if (!gl) {
        auto created = std::make_unique<GlTexture>();
        gl = created.get();
        texture.OnDevice() = std::move(created);
        int levels = 1;
        if (settings.MipMaps) {
            while (std::max(settings.Width, settings.Height) >> levels) ++levels;
        }
        glGenTextures(1, &gl->Name);
        glBindTexture(GL_TEXTURE_2D, gl->Name);
        glTexStorage2D(GL_TEXTURE_2D, levels, format.Internal, settings.Width, settings.Height);
        const bool isPoint = settings.Filter == FilterMode::Point;
        const GLenum minify = levels == 1 ? (isPoint ? GL_NEAREST : GL_LINEAR)
                              : isPoint   ? GL_NEAREST_MIPMAP_NEAREST
                              : settings.Filter == FilterMode::Trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                                         : GL_LINEAR_MIPMAP_NEAREST;
        static constexpr GLint Wraps[] = {GL_CLAMP_TO_EDGE, GL_REPEAT, GL_MIRRORED_REPEAT};
        const GLint wrap = Wraps[static_cast<int>(settings.Wrap)];
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, static_cast<GLint>(minify));
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isPoint ? GL_NEAREST : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
        if (settings.Format == TextureFormat::R8) {  // reads as white with that alpha
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
        }
        if (settings.IsTarget) {
            const auto buffer = [&](GLuint& name, GLenum internal, GLenum attachment) {
                glGenRenderbuffers(1, &name);
                glBindRenderbuffer(GL_RENDERBUFFER, name);
                if (settings.Samples > 1) {
                    glRenderbufferStorageMultisample(GL_RENDERBUFFER, settings.Samples, internal,
                                                     settings.Width, settings.Height);
                } else {
                    glRenderbufferStorage(GL_RENDERBUFFER, internal, settings.Width,
                                          settings.Height);
                }
                glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, name);
            };
            if (settings.Samples > 1) {
                glGenFramebuffers(1, &gl->ResolveFramebuffer);
                glBindFramebuffer(GL_FRAMEBUFFER, gl->ResolveFramebuffer);
                glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                                       gl->Name, 0);
            }
            glGenFramebuffers(1, &gl->Framebuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, gl->Framebuffer);
            if (settings.Samples > 1) {
                buffer(gl->ColorBuffer, format.Internal, GL_COLOR_ATTACHMENT0);
            } else {
                glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                                       gl->Name, 0);
            }
            if (settings.DepthBits > 0) {
                buffer(
                    gl->DepthBuffer,
                    settings.DepthBits <= 16   ? GL_DEPTH_COMPONENT16
                    : settings.DepthBits <= 24 ? GL_DEPTH24_STENCIL8
                                               : GL_DEPTH32F_STENCIL8,
                    settings.DepthBits <= 16 ? GL_DEPTH_ATTACHMENT : GL_DEPTH_STENCIL_ATTACHMENT);
            }
            if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
                Log::Error("The device can't draw into the texture " + texture.Name());
            }
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            Run(CommandList::SetTarget{_target});
        }
    }
    if (auto& updates = texture.Updates(); !updates.empty()) {
        glBindTexture(GL_TEXTURE_2D, gl->Name);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        for (const Texture::Update& update : updates) {
            glTexSubImage2D(GL_TEXTURE_2D, 0, update.X, update.Y, update.Width, update.Height,
                            format.Format, format.Type, update.Pixels.data());
        }
        updates.clear();
        if (settings.MipMaps) glGenerateMipmap(GL_TEXTURE_2D);
        ++_counters.Uploads;
    }
    return *gl;
}

GlesBackend::GlMesh& GlesBackend::Upload(const Mesh& mesh) {
    if (mesh.OnDevice()) return *static_cast<GlMesh*>(mesh.OnDevice().get());
    auto created = std::make_unique<GlMesh>();
    GlMesh& gl = *created;
    mesh.OnDevice() = std::move(created);
    glGenVertexArrays(1, &gl.Array);
    glBindVertexArray(gl.Array);
    glGenBuffers(2, gl.Buffers);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gl.Buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Indices.size() * 4),
                 mesh.Indices.data(), GL_STATIC_DRAW);

    // The attributes stand one after the other in a single buffer.
    const struct {
        const void* Data;
        size_t Count;
        int Floats;
    } attributes[] = {{mesh.Positions.data(), mesh.Positions.size(), 3},
                      {mesh.Normals.data(), mesh.Normals.size(), 3},
                      {mesh.Tangents.data(), mesh.Tangents.size(), 4},
                      {mesh.Colors.data(), mesh.Colors.size(), 4},
                      {mesh.Uv.data(), mesh.Uv.size(), 2},
                      {mesh.Uv2.data(), mesh.Uv2.size(), 2},
                      {mesh.BoneWeights.data(), mesh.BoneWeights.size(), 4},
                      {mesh.BoneIndices.data(), mesh.BoneIndices.size(), 4}};
    std::vector<std::byte> bytes;
    glBindBuffer(GL_ARRAY_BUFFER, gl.Buffers[0]);
    for (GLuint i = 0; i < std::size(attributes); ++i) {
        const auto& [data, count, floats] = attributes[i];
        if (count == 0) continue;
        if (count != mesh.Positions.size()) {
            throw base::InvalidOperationError("Mesh " + mesh.Name() +
                                              " has lists of unequal length");
        }
        const size_t offset = bytes.size(),
                     size = count * static_cast<size_t>(floats) * sizeof(float);
        bytes.resize(offset + size);
        std::memcpy(&bytes[offset], data, size);
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, floats, GL_FLOAT, GL_FALSE, 0,
                              reinterpret_cast<const void*>(offset));
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(),
                 GL_STATIC_DRAW);
    ++_counters.Uploads;
    return gl;
}

const Texture& GlesBackend::DefaultTexture(std::string_view name) {
    static constexpr struct {
        const char* Name;
        std::array<std::uint8_t, 4> Color;
    } Defaults[] = {{"white", {255, 255, 255, 255}},
                    {"black", {0, 0, 0, 0}},
                    {"grey", {128, 128, 128, 128}},
                    {"bump", {128, 128, 255, 255}}};
    size_t index = 0;
    for (size_t i = 0; i < 4; ++i) {
        if (name == Defaults[i].Name) index = i;
    }
    auto& texture = _defaultTextures[index];
    if (!texture) {
        texture = std::make_unique<Texture>(TextureSettings{});
        const auto& color = Defaults[index].Color;
        texture->SetPixels(0, 0, 1, 1, {color.begin(), color.end()});
    }
    return *texture;
}

// ---- programs

namespace {

GLuint CompileStage(GLenum stage, const std::string& text, const std::string& name) {
    const GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        char log[2000] = "";
        glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
        Log::Error("Shader " + name + " doesn't compile: " + log);
    }
    return shader;
}

}  // namespace

GlesBackend::GlProgram& GlesBackend::ProgramFor(const CommandList::Draw& draw) {
    const Shader& shader = *draw.Material->Shader();
    std::uint64_t bits = 0;
    _keywords.clear();
    for (size_t i = 0; i < shader.Keywords().size(); ++i) {
        const PropertyId keyword = shader.Keywords()[i];
        if (draw.Material->IsKeywordEnabled(keyword) ||
            std::find(_globalKeywords.begin(), _globalKeywords.end(), keyword) !=
                _globalKeywords.end()) {
            bits |= std::uint64_t{1} << i;
            _keywords.push_back(keyword);
        }
    }
    if (!draw.Pass->OnDevice) draw.Pass->OnDevice = std::make_unique<GlPass>();
    auto& variants = static_cast<GlPass&>(*draw.Pass->OnDevice).Variants;
    for (GlProgram& variant : variants) {
        if (variant.Keywords == bits) return variant;
    }

    GlProgram& program = variants.emplace_back();
    program.Keywords = bits;
    std::string head = "#version 300 es\n";
    for (const PropertyId keyword : _keywords) head += "#define " + NameOf(keyword) + " 1\n";
    const std::string body = std::string(ShaderPrelude) + "#line 1\n" + draw.Pass->Source;
    const GLuint vertex =
        CompileStage(GL_VERTEX_SHADER, head + "#define VERTEX 1\n" + body, shader.Name());
    const GLuint fragment =
        CompileStage(GL_FRAGMENT_SHADER, head + "#define FRAGMENT 1\n" + body, shader.Name());
    program.Name = glCreateProgram();
    glAttachShader(program.Name, vertex);
    glAttachShader(program.Name, fragment);
    glLinkProgram(program.Name);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint linked = 0;
    glGetProgramiv(program.Name, GL_LINK_STATUS, &linked);
    if (!linked) {
        char log[2000] = "";
        glGetProgramInfoLog(program.Name, sizeof(log), nullptr, log);
        Log::Error("Shader " + shader.Name() + " doesn't link: " + log);
        glDeleteProgram(std::exchange(program.Name, 0));
        return program;
    }

    GLint count = 0;
    glGetProgramiv(program.Name, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[256];
        GLsizei length = 0;
        GlProgram::Uniform uniform{};
        glGetActiveUniform(program.Name, static_cast<GLuint>(i), sizeof(name), &length,
                           &uniform.Count, &uniform.Type, name);
        uniform.Location = glGetUniformLocation(program.Name, name);
        std::string_view bare(name, static_cast<size_t>(length));
        if (bare.ends_with("[0]")) bare.remove_suffix(3);
        uniform.Id = ToPropertyId(bare);
        if (uniform.Type == GL_SAMPLER_2D) uniform.Unit = unit++;
        program.Uniforms.push_back(uniform);
    }
    return program;
}

void GlesBackend::SetUniforms(const CommandList::Draw& draw, GlProgram& program) {
    const Shader& shader = *draw.Material->Shader();
    for (const GlProgram::Uniform& uniform : program.Uniforms) {
        if (uniform.Id == ObjectToWorldId) {
            glUniformMatrix4fv(uniform.Location, 1, GL_FALSE, draw.ObjectToWorld.m.data());
            continue;
        }
        const PropertyValue* value = nullptr;
        for (const PropertySet* set : {draw.Overrides, draw.MoreOverrides,
                                       &draw.Material->Properties, &std::as_const(_globals)}) {
            if (set && (value = set->Find(uniform.Id))) break;
        }
        const Shader::Property* property = value ? nullptr : shader.FindProperty(uniform.Id);

        if (uniform.Type == GL_SAMPLER_2D) {
            const auto* ref = value ? std::get_if<Ref<Texture>>(value) : nullptr;
            const Texture* texture = ref ? ref->Get() : nullptr;
            if (!texture) {
                if (!property) property = shader.FindProperty(uniform.Id);
                texture = &DefaultTexture(property ? property->DefaultTexture : "black");
            }
            const GLuint name = Upload(*texture).Name;
            glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(uniform.Unit));
            glBindTexture(GL_TEXTURE_2D, name);
            glUniform1i(uniform.Location, uniform.Unit);
            continue;
        }

        // A value may be given in another kind than the shader's: a float for a vector counts as x.
        Vector4 vector;
        const float* floats = &vector.x;
        GLsizei count = 1;
        if (!value) {
            if (property) vector = property->Default;
        } else if (const auto* number = std::get_if<float>(value)) {
            vector.x = *number;
        } else if (const auto* four = std::get_if<Vector4>(value)) {
            vector = *four;
        } else if (const auto* matrix = std::get_if<Matrix4x4>(value)) {
            floats = matrix->m.data();
        } else if (const auto* list = std::get_if<std::vector<Vector4>>(value);
                   list && !list->empty()) {
            floats = &list->front().x;
            count = std::min(uniform.Count, static_cast<GLsizei>(list->size()));
        }
        switch (uniform.Type) {
            case GL_FLOAT:
                glUniform1f(uniform.Location, *floats);
                break;
            case GL_INT:
            case GL_BOOL:
                glUniform1i(uniform.Location, static_cast<GLint>(*floats));
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(uniform.Location, 1, floats);
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(uniform.Location, 1, floats);
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(uniform.Location, count, floats);
                break;
            case GL_FLOAT_MAT4:
                if (value && std::holds_alternative<Matrix4x4>(*value)) {
                    glUniformMatrix4fv(uniform.Location, 1, GL_FALSE, floats);
                }
                break;
            default:
                break;
        }
    }
}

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
    if (source == 1 && destination == 0) {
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

// ---- commands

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
    Run(CommandList::SetTarget{nullptr});
}

void GlesBackend::Submit(const CommandList& list) {
    for (const CommandList::Command& command : list.Commands()) {
        std::visit([this](const auto& c) { Run(c); }, command);
    }
    Resolve();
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
