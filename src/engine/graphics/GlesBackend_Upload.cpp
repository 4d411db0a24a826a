#include <algorithm>

#include "engine/device/Log.h"
#include "engine/graphics/GlesObjects.h"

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

}  // namespace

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
            const auto* before =
                _target ? static_cast<GlTexture*>(_target->OnDevice().get()) : nullptr;
            glBindFramebuffer(GL_FRAMEBUFFER, before ? before->Framebuffer : 0);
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
    const bool isNew = !mesh.OnDevice();
    if (isNew) {
        auto created = std::make_unique<GlMesh>();
        glGenVertexArrays(1, &created->Array);
        glGenBuffers(2, created->Buffers);
        mesh.OnDevice() = std::move(created);
    }
    GlMesh& gl = static_cast<GlMesh&>(*mesh.OnDevice());
    if (!mesh.TakeChanged()) return gl;
    // What changes once will change again.
    const GLenum usage = isNew ? GL_STATIC_DRAW : GL_STREAM_DRAW;
    glBindVertexArray(gl.Array);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gl.Buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Indices.size() * 4),
                 mesh.Indices.data(), usage);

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
    const auto sizeOf = [](const auto& attribute) {
        return static_cast<GLsizeiptr>(attribute.Count * attribute.Floats * sizeof(float));
    };
    GLsizeiptr size = 0;
    for (const auto& attribute : attributes) size += sizeOf(attribute);
    glBindBuffer(GL_ARRAY_BUFFER, gl.Buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, size, nullptr, usage);
    GLintptr offset = 0;
    for (GLuint i = 0; i < std::size(attributes); ++i) {
        if (attributes[i].Count == 0) {
            glDisableVertexAttribArray(i);
            continue;
        }
        glBufferSubData(GL_ARRAY_BUFFER, offset, sizeOf(attributes[i]), attributes[i].Data);
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, attributes[i].Floats, GL_FLOAT, GL_FALSE, 0,
                              reinterpret_cast<const void*>(offset));
        offset += sizeOf(attributes[i]);
    }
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

}  // namespace engine
