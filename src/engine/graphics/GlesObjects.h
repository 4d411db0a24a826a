#pragma once

#include "engine/graphics/GlesBackend.h"

// What `GlesBackend` makes out of resources.
namespace engine {

struct GlesBackend::GlTexture : DeviceObject {
    GLuint Name = 0;
    GLenum Kind = GL_TEXTURE_2D;
    int MipLimit = 0;        // how many of its largest pictures were left out
    GLuint Framebuffer = 0;  // of a target
    GLuint ColorBuffer = 0;  // with several samples a pixel; resolved into the texture
    GLuint DepthBuffer = 0;
    GLuint ResolveFramebuffer = 0;  // where there are several samples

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
    std::uint64_t Keywords;  // bits in the shader's list
    GLuint Name = 0;         // 0: doesn't compile
    std::vector<GlUniform> Uniforms;
};

struct GlesBackend::GlPass : DeviceObject {
    std::vector<GlProgram> Variants;
    ~GlPass() override {
        for (const GlProgram& variant : Variants) glDeleteProgram(variant.Name);
    }
};

}  // namespace engine
