#pragma once

#include "engine/graphics/GlesBackend.h"

// The device objects that `GlesBackend` creates for resources.
namespace engine {

struct GlesBackend::GlTexture : DeviceObject {
    GLuint Name = 0;
    GLenum Kind = GL_TEXTURE_2D;
    int MipLimit = 0;        // number of largest mip levels that were left out
    GLuint Framebuffer = 0;  // only for targets
    GLuint ColorBuffer = 0;  // multisampled; copied into the texture
    GLuint DepthBuffer = 0;
    GLuint ResolveFramebuffer = 0;  // only with multisampling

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

struct GlesBackend::GlUniform {
    PropertyId Id;
    GLint Location;
    GLenum Type;
    GLint Count;
    int Unit;                          // of a texture or image
    const Shader::Property* Property;  // may be null
};

struct GlesBackend::GlProgram {
    std::uint64_t Keywords;  // bits for the shader's list of keywords
    GLuint Name = 0;         // 0 if it doesn't compile
    std::vector<GlUniform> Uniforms;
};

struct GlesBackend::GlPass : DeviceObject {
    std::vector<GlProgram> Variants;
    ~GlPass() override {
        for (const GlProgram& variant : Variants) glDeleteProgram(variant.Name);
    }
};

}  // namespace engine
