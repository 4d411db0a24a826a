/*
 * Creates the device's side of textures and meshes and brings it up to date just before use. Both
 * Upload methods return early if nothing has changed. Otherwise a texture gets its storage, a
 * framebuffer if it is a target, and then its pending pixels, while a mesh gets its buffers filled
 * anew. This can happen in the middle of a draw, so textures are changed on a unit of their own,
 * and MakeTarget and CopyDepths bind the current target again when they are done. The texture or
 * mesh owns the result through OnDevice.
 */
#include <algorithm>

#include "engine/device/Log.h"
#include "engine/graphics/GlesFormats.h"
#include "engine/graphics/GlesObjects.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

/// Halves the size of a picture several times. Pixels beyond its edge are ignored.
Texture::Update Shrink(const Texture::Update& update, int times) {
    // Each pixel of the result is the average of a block with this side length, for example 4 for
    // two halvings. A side never shrinks below 1: a strip of 1 by 8 pixels becomes 1 by 2.
    const int step = 1 << times;
    Texture::Update small{update.X >> times,
                          update.Y >> times,
                          std::max(1, update.Width >> times),
                          std::max(1, update.Height >> times),
                          update.Layer,
                          {}};
    // Assumes 4 bytes per pixel. Create sets a mip limit only for formats where this holds.
    small.Pixels.resize(size_t{4} * small.Width * small.Height);
    for (int y = 0; y < small.Height; ++y) {
        for (int x = 0; x < small.Width; ++x) {
            int sums[4] = {}, count = 0;
            for (int row = y * step; row < std::min((y + 1) * step, update.Height); ++row) {
                for (int column = x * step; column < std::min((x + 1) * step, update.Width);
                     ++column, ++count) {
                    const std::uint8_t* pixel =
                        &update.Pixels[4 * (size_t{1} * row * update.Width + column)];
                    for (int i = 0; i < 4; ++i) sums[i] += pixel[i];
                }
            }
            // Divides by the number of pixels that were found, not by the size of the block, since
            // a narrow strip doesn't fill it. The result is rounded down: 510 / 4 gives 127. The
            // minimum of 1 avoids a division by zero for an empty update.
            for (int i = 0; i < 4; ++i) {
                small.Pixels[4 * (size_t{1} * y * small.Width + x) + i] =
                    static_cast<std::uint8_t>(sums[i] / std::max(1, count));
            }
        }
    }
    return small;
}

GLenum KindOf(TextureShape shape) {
    return shape == TextureShape::Cube     ? GL_TEXTURE_CUBE_MAP
           : shape == TextureShape::Volume ? GL_TEXTURE_3D
                                           : GL_TEXTURE_2D;
}

}  // namespace

// Binds the new texture to the active unit, so Upload selects its own unit first. The storage
// can't change its size or format afterwards, which OpenGL ES also demands of textures that are
// bound as images.
std::unique_ptr<GlesBackend::GlTexture> GlesBackend::Create(const Texture& texture) {
    const TextureSettings& settings = texture.Settings();
    auto gl = std::make_unique<GlTexture>();
    const GLenum kind = gl->Kind = KindOf(settings.Shape);
    int width = settings.Width, height = settings.Height, levels = 1;
    // With mip maps, the texture gets all levels down to a single pixel: 8 by 4 pixels make 4
    // levels, with widths of 8, 4, 2 and 1.
    if (settings.MipMaps) {
        const bool isPicture =
            settings.Format == TextureFormat::RGBA8 || settings.Format == TextureFormat::SRGBA8;
        // Stops when the shorter side reaches 1 and counts only the halvings that were done. With
        // a limit of 3, a picture of 8 by 2 becomes 4 by 1 with a count of 1. Upload shrinks the
        // pixels by this count, so that they fit the storage.
        while (isPicture && !settings.IsTarget && kind == GL_TEXTURE_2D &&
               gl->MipLimit < QualitySettings::Current().MipLimit && std::min(width, height) > 1) {
            width /= 2;
            height /= 2;
            ++gl->MipLimit;
        }
        while (std::max(width, height) >> levels) ++levels;
    }
    glGenTextures(1, &gl->Name);
    glBindTexture(kind, gl->Name);
    const GLenum internal = InternalFormat(settings.Format);
    if (kind == GL_TEXTURE_3D) {
        glTexStorage3D(kind, levels, internal, width, height, settings.Layers);
    } else {
        // For a cube, this reserves all six sides.
        glTexStorage2D(kind, levels, internal, width, height);
    }
    // Depths may only be filtered if they are used for comparisons.
    const bool isPoint =
        settings.Filter == FilterMode::Point || (IsDepth(settings.Format) && !settings.Compares);
    const GLenum minify = levels == 1 ? (isPoint ? GL_NEAREST : GL_LINEAR)
                          : isPoint   ? GL_NEAREST_MIPMAP_NEAREST
                          : settings.Filter == FilterMode::Trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                                     : GL_LINEAR_MIPMAP_NEAREST;
    // In the order of the values of the wrap setting, which serves as the index.
    static constexpr GLint Wraps[] = {GL_CLAMP_TO_EDGE, GL_REPEAT, GL_MIRRORED_REPEAT};
    const GLint wrap = Wraps[static_cast<int>(settings.Wrap)];
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, static_cast<GLint>(minify));
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, isPoint ? GL_NEAREST : GL_LINEAR);
    for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R}) {
        glTexParameteri(kind, way, wrap);
    }
    if (settings.Compares) {
        glTexParameteri(kind, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        // A lookup yields 1 where the reference is at most the stored depth, so a greater stored
        // depth never hides anything.
        glTexParameteri(kind, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    }
    // A stored 128 is read as (1, 1, 1, 0.5).
    if (settings.Format == TextureFormat::R8) {  // reads as white with this alpha
        glTexParameteri(kind, GL_TEXTURE_SWIZZLE_R, GL_ONE);
        glTexParameteri(kind, GL_TEXTURE_SWIZZLE_G, GL_ONE);
        glTexParameteri(kind, GL_TEXTURE_SWIZZLE_B, GL_ONE);
        glTexParameteri(kind, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    return gl;
}

// A depth texture is attached directly, without multisampling. A color texture is attached
// directly if it has one sample per pixel; with more, draws go to a separate buffer, and a second
// framebuffer holds the texture for the resolved colors.
void GlesBackend::MakeTarget(const Texture& texture, GlTexture& gl) {
    const TextureSettings& settings = texture.Settings();
    // A request for 8 samples becomes 4 if the device allows no more.
    const int samples = std::min(settings.Samples, _mostSamples);
    // Attaches the buffer to the framebuffer that is bound, so it may only be called once the
    // right one is.
    const auto buffer = [&](GLuint& name, GLenum internal, GLenum attachment) {
        glGenRenderbuffers(1, &name);
        glBindRenderbuffer(GL_RENDERBUFFER, name);
        if (samples > 1) {
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, internal, settings.Width,
                                             settings.Height);
        } else {
            glRenderbufferStorage(GL_RENDERBUFFER, internal, settings.Width, settings.Height);
        }
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, name);
    };
    // Works for flat textures only, so a target can't be a cube or a volume.
    const auto attach = [&](GLenum attachment) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, gl.Name, 0);
    };
    const bool isDepth = IsDepth(settings.Format);
    // Must come before the framebuffers are bound here, because this upload may create the other
    // target and bind framebuffers itself.
    const GLuint shared = settings.DepthOf && !isDepth ? Upload(*settings.DepthOf).DepthBuffer : 0;
    if (samples > 1 && !isDepth) {
        glGenFramebuffers(1, &gl.ResolveFramebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, gl.ResolveFramebuffer);
        attach(GL_COLOR_ATTACHMENT0);
    }
    glGenFramebuffers(1, &gl.Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, gl.Framebuffer);
    if (isDepth) {
        attach(GL_DEPTH_ATTACHMENT);
    } else if (samples > 1) {
        buffer(gl.ColorBuffer, InternalFormat(settings.Format), GL_COLOR_ATTACHMENT0);
    } else {
        attach(GL_COLOR_ATTACHMENT0);
    }
    if (settings.DepthOf && !isDepth) {
        // The shared buffer is attached for depth and stencil at once, so the other target needs
        // more than 16 depth bits. It also needs the same number of samples, or the framebuffer is
        // incomplete.
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                                  shared);
    } else if (settings.DepthBits > 0 && !isDepth) {
        // Up to 16 bits there is no stencil buffer; 17 to 24 bits and more than 24 bits come with
        // one of 8 bits.
        buffer(gl.DepthBuffer,
               settings.DepthBits <= 16   ? GL_DEPTH_COMPONENT16
               : settings.DepthBits <= 24 ? GL_DEPTH24_STENCIL8
                                          : GL_DEPTH32F_STENCIL8,
               settings.DepthBits <= 16 ? GL_DEPTH_ATTACHMENT : GL_DEPTH_STENCIL_ATTACHMENT);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        Log::Error("The device can't draw into the texture " + texture.Name());
    }
    // Clear the new texture without affecting the draws that are in progress.
    if (_hasScissor) glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    glDepthMask(true);
    // The color and depth masks have just been changed, so the remembered pass state no longer
    // describes the device.
    _state.fill(-1);
    glClearColor(0, 0, 0, 0);
    // Clears only what the texture itself stores. The depth buffer of a color target is left
    // alone, as it may belong to another target.
    glClear(isDepth ? GL_DEPTH_BUFFER_BIT : GL_COLOR_BUFFER_BIT);
    if (_hasScissor) glEnable(GL_SCISSOR_TEST);
    // Reads the device's object directly, because another Upload could start creating a target
    // here. If the new texture is the current target itself, its framebuffer is already set and
    // gets bound.
    const auto* before = _target ? static_cast<GlTexture*>(_target->OnDevice().get()) : nullptr;
    glBindFramebuffer(GL_FRAMEBUFFER, before ? before->Framebuffer : 0);
}

// A depth texture can't be read while it is drawn into, so it gets a copy of the other target's
// depths.
void GlesBackend::CopyDepths(const Texture& texture) {
    const Texture& from = *texture.Settings().DepthOf;
    // Both are uploaded before anything is bound, since creating a target changes the bound
    // framebuffer.
    const GLuint source = Upload(from).Framebuffer, copy = Upload(texture).Framebuffer;
    // The scissor would also limit the copy.
    if (_hasScissor) glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy);
    const int width = from.Width(), height = from.Height();
    // OpenGL ES copies depths only without filtering and between equal formats. If the source is
    // multisampled, both rectangles must be equal too, as they are here.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    // Replaces both bindings, the one for reading and the one for drawing.
    glBindFramebuffer(GL_FRAMEBUFFER, _target ? Upload(*_target).Framebuffer : 0);
    if (_hasScissor) glEnable(GL_SCISSOR_TEST);
}

GlesBackend::GlTexture& GlesBackend::Upload(const Texture& texture) {
    const TextureSettings& settings = texture.Settings();
    auto* gl = static_cast<GlTexture*>(texture.OnDevice().get());
    auto& updates = texture.Updates();
    // The usual way out. It makes no OpenGL call, so the active unit stays the same.
    if (gl && updates.empty()) return *gl;
    glActiveTexture(UploadUnit);
    if (!gl) {
        // Stored before MakeTarget runs, which looks up the current target through OnDevice, and
        // that may be this texture.
        texture.OnDevice() = Create(texture);
        gl = static_cast<GlTexture*>(texture.OnDevice().get());
        if (settings.IsTarget) MakeTarget(texture, *gl);
    }
    if (updates.empty()) return *gl;
    const PixelFormat format = FormatOf(settings.Format);
    // Needed even after Create: MakeTarget may have uploaded another texture on the same unit.
    glBindTexture(gl->Kind, gl->Name);
    // The rows have no gaps. With the usual alignment of 4, a row of 3 pixels of one byte each
    // would be read as 4 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (Texture::Update& update : updates) {
        if (gl->MipLimit) update = Shrink(update, gl->MipLimit);
        // The names follow the order of the members of Update.
        const auto& [x, y, width, height, layer, pixels] = update;
        if (gl->Kind == GL_TEXTURE_3D) {
            glTexSubImage3D(gl->Kind, 0, x, y, layer, width, height, 1, format.Format, format.Type,
                            pixels.data());
        } else {
            // The sides of a cube have consecutive numbers in OpenGL, so layer 2 is the side
            // towards positive y.
            const GLenum side = gl->Kind == GL_TEXTURE_CUBE_MAP
                                    ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<GLenum>(layer)
                                    : gl->Kind;
            glTexSubImage2D(side, 0, x, y, width, height, format.Format, format.Type,
                            pixels.data());
        }
    }
    updates.clear();
    // Once after all updates, because the smaller levels are made from the largest one.
    if (settings.MipMaps) glGenerateMipmap(gl->Kind);
    ++_counters.Uploads;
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
    // Returns without binding the vertex array, so a caller can't rely on it being bound.
    if (!mesh.TakeChanged()) return gl;
    // A mesh that has changed once will probably change again.
    const GLenum usage = isNew ? GL_STATIC_DRAW : GL_STREAM_DRAW;
    // Must precede the index buffer, because the vertex array remembers which one is bound.
    // Otherwise another mesh would get these indices.
    glBindVertexArray(gl.Array);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gl.Buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Indices.size() * 4),
                 mesh.Indices.data(), usage);

    // All attributes are in a single buffer, one after the other.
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
    // Reserves the whole buffer first, and the attributes are filled in below. A mesh with 4
    // positions and 4 Uv needs 48 + 32 = 80 bytes, and its Uv start at 48.
    glBufferData(GL_ARRAY_BUFFER, size, nullptr, usage);
    GLintptr offset = 0;
    for (GLuint i = 0; i < std::size(attributes); ++i) {
        if (attributes[i].Count == 0) {
            // The attribute may have been enabled by an earlier state of the mesh and would still
            // point to old offsets. When disabled, it has the same value for all vertices.
            glDisableVertexAttribArray(i);
            continue;
        }
        glBufferSubData(GL_ARRAY_BUFFER, offset, sizeOf(attributes[i]), attributes[i].Data);
        glEnableVertexAttribArray(i);
        // Also remembers the buffer that is bound to GL_ARRAY_BUFFER. The last argument is an
        // offset into it, although its type is a pointer.
        glVertexAttribPointer(i, attributes[i].Floats, GL_FLOAT, GL_FALSE, 0,
                              reinterpret_cast<const void*>(offset));
        offset += sizeOf(attributes[i]);
    }
    ++_counters.Uploads;
    return gl;
}

// Makes each default texture on first use and keeps it. Slots 0 to 3 are flat colors chosen by
// name, 4 is a cube, 5 a volume and 6 a depth texture for comparisons; these three ignore the
// name. An unknown name gives white.
const Texture& GlesBackend::DefaultTexture(GLenum sampler, std::string_view name) {
    static constexpr struct {
        const char* Name;
        std::array<std::uint8_t, 4> Color;
    } Defaults[] = {{"white", {255, 255, 255, 255}},
                    {"black", {0, 0, 0, 0}},
                    {"grey", {128, 128, 128, 128}},
                    {"bump", {128, 128, 255, 255}}};
    size_t color = 0;
    for (size_t i = 0; i < 4; ++i) {
        if (name == Defaults[i].Name) color = i;
    }
    const size_t index = sampler == GL_SAMPLER_CUBE        ? 4
                         : sampler == GL_SAMPLER_3D        ? 5
                         : sampler == GL_SAMPLER_2D_SHADOW ? 6
                                                           : color;
    auto& texture = _defaultTextures[index];
    if (texture) return *texture;
    TextureSettings settings;
    std::vector<std::uint8_t> pixel(4);
    if (index < 4) {
        pixel.assign(Defaults[index].Color.begin(), Defaults[index].Color.end());
    } else if (index == 6) {  // so that nothing lies in front
        settings.Format = TextureFormat::Depth16;
        settings.Compares = true;
        // Two bytes of 255 are the greatest depth, 1, so a comparison with a reference up to 1
        // succeeds.
        pixel = {255, 255};
    } else {
        settings.Shape = index == 4 ? TextureShape::Cube : TextureShape::Volume;
    }
    texture = std::make_unique<Texture>(settings);
    // A cube needs a pixel on each side, since storage without data has undefined contents. The
    // pixels reach the device when BindTexture uploads the texture.
    for (int side = 0; side < (index == 4 ? 6 : 1); ++side) {
        texture->SetPixels(0, 0, 1, 1, pixel, side);
    }
    return *texture;
}

}  // namespace engine
