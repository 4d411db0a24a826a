/*
 * Translates the engine's texture formats into the triple of internal format, pixel format and
 * component type that OpenGL ES expects for texture storage and pixel transfers. The switch serves
 * as one constexpr table, and InternalFormat reads a single column of it for calls that need only
 * the sized format.
 */
#pragma once

#include <GLES3/gl32.h>

#include "engine/graphics/Texture.h"

namespace engine {

struct PixelFormat {
    GLenum Internal, Format, Type;
};

constexpr PixelFormat FormatOf(TextureFormat format) {
    // There is no default label, so compilers can warn about an enumerator without a case. RGBA8
    // breaks out to the return below the switch, which also catches values outside the
    // enumeration.
    switch (format) {
        case TextureFormat::RGBA8:
            break;
        case TextureFormat::SRGBA8:
            return {GL_SRGB8_ALPHA8, GL_RGBA, GL_UNSIGNED_BYTE};
        case TextureFormat::RGBA4:
            return {GL_RGBA4, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4};
        case TextureFormat::R8:
            return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
        case TextureFormat::R16F:
            return {GL_R16F, GL_RED, GL_HALF_FLOAT};
        case TextureFormat::RG16F:
            return {GL_RG16F, GL_RG, GL_HALF_FLOAT};
        case TextureFormat::RGBA16F:
            return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
        // Three channels share one 32-bit word, so a pixel takes 4 bytes instead of the 8 of
        // RGBA16F, but has no alpha.
        case TextureFormat::R11G11B10F:
            return {GL_R11F_G11F_B10F, GL_RGB, GL_UNSIGNED_INT_10F_11F_11F_REV};
        case TextureFormat::R32F:
            return {GL_R32F, GL_RED, GL_FLOAT};
        case TextureFormat::RGBA32F:
            return {GL_RGBA32F, GL_RGBA, GL_FLOAT};
        case TextureFormat::Depth16:
            return {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT};
        case TextureFormat::Depth24:
            // The format that targets have, because depths can only be copied between equal
            // formats.
            return {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8};
        case TextureFormat::Depth32F:
            return {GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT};
    }
    return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}
constexpr GLenum InternalFormat(TextureFormat format) { return FormatOf(format).Internal; }

}  // namespace engine
