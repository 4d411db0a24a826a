/*
 * Finds or builds the program for a draw and fills in its uniforms. ProgramFor turns the enabled
 * keywords into a number and looks for a variant with it in the pass. If there is none, Compile
 * builds one from the keywords that ProgramFor has just collected, and lists its active uniforms.
 * SetUniforms goes through that list and searches the draw, the material and the globals for
 * values, while BindTexture handles samplers and images and may upload a texture on the way. The
 * program must be in use before SetUniforms, since OpenGL sets uniforms of the current program.
 */
#include <algorithm>

#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/GlesFormats.h"
#include "engine/graphics/GlesObjects.h"
#include "engine/math/ColorSpace.h"

namespace engine {
namespace {

// The draw command carries this matrix, so it isn't searched for in the property sets.
const PropertyId ObjectToWorldId = ToPropertyId("_ObjectToWorld");
constexpr Matrix4x4 Identity;

// Returns the shader even if it doesn't compile. Linking then fails as well, and Compile handles
// the failure there.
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

// Another sampler type has to be added here as well as in Fits and DefaultTexture. Types that
// aren't listed get no unit, and SetUniforms passes over them.
bool IsSampler(GLenum type) {
    return type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE || type == GL_SAMPLER_3D ||
           type == GL_SAMPLER_2D_SHADOW;
}
bool IsImage(GLenum type) { return type == GL_IMAGE_2D || type == GL_IMAGE_3D; }

// Tells whether a sampler can read the texture. The comparison mode has to match too: OpenGL
// leaves the result undefined if a plain sampler reads a texture that compares, or the other way
// round.
bool Fits(const Texture& texture, GLenum sampler) {
    const TextureSettings& settings = texture.Settings();
    switch (settings.Shape) {
        case TextureShape::Cube:
            return sampler == GL_SAMPLER_CUBE;
        case TextureShape::Volume:
            return sampler == GL_SAMPLER_3D;
        default:
            return sampler == (settings.Compares ? GL_SAMPLER_2D_SHADOW : GL_SAMPLER_2D);
    }
}

}  // namespace

// Bit i stands for the shader's keyword i: if the first and third of three are enabled, the number
// is 1 + 4 = 5. Keywords that the shader doesn't list have no effect, so they create no variants.
// The number has room for 64 keywords. The material's shader must still exist.
GlesBackend::GlProgram& GlesBackend::ProgramFor(const Material& material, const ShaderPass& pass) {
    const Shader& shader = *material.Shader();
    std::uint64_t bits = 0;
    // Refilled on each call, because Compile takes its definitions from here.
    _keywords.clear();
    for (size_t i = 0; i < shader.Keywords().size(); ++i) {
        const PropertyId keyword = shader.Keywords()[i];
        if (material.IsKeywordEnabled(keyword) ||
            std::find(_globalKeywords.begin(), _globalKeywords.end(), keyword) !=
                _globalKeywords.end()) {
            bits |= std::uint64_t{1} << i;
            _keywords.push_back(keyword);
        }
    }
    if (!pass.OnDevice) pass.OnDevice = std::make_unique<GlPass>();
    auto& variants = static_cast<GlPass&>(*pass.OnDevice).Variants;
    for (GlProgram& variant : variants) {
        if (variant.Keywords == bits) return variant;
    }
    GlProgram& program = variants.emplace_back();
    // The variant is kept even if it fails to compile, so the error is logged once and not for
    // each draw.
    program.Keywords = bits;
    Compile(program, shader, pass);
    return program;
}

void GlesBackend::Compile(GlProgram& program, const Shader& shader, const ShaderPass& pass) {
    const auto [x, y, z] = pass.ComputeGroup;
    // The version must be the first line of the source, so the head precedes everything else.
    // Compute shaders need at least 3.10.
    std::string head = x ? "#version 310 es\n" : "#version 300 es\n";
    for (const PropertyId keyword : _keywords) head += "#define " + NameOf(keyword) + " 1\n";
    if (!Device::Current().HasCompute) head += "#define NO_COMPUTE 1\n";
    // Restarts the line numbers after the prelude, so that error messages count from the start of
    // the pass.
    const std::string body = std::string(ShaderPrelude) + "#line 1\n" + pass.Source;
    program.Name = glCreateProgram();
    const auto add = [&](GLenum stage, const std::string& opening) {
        const GLuint compiled = CompileStage(stage, head + opening + body, shader.Name());
        glAttachShader(program.Name, compiled);
        glDeleteShader(compiled);  // deleted with the program
    };
    // A group size of 0 in x means that the pass draws and needs a vertex and a fragment stage.
    if (x) {
        add(GL_COMPUTE_SHADER, "#define COMPUTE 1\nlayout(local_size_x = " + std::to_string(x) +
                                   ", local_size_y = " + std::to_string(y) +
                                   ", local_size_z = " + std::to_string(z) + ") in;\n");
    } else {
        add(GL_VERTEX_SHADER, "#define VERTEX 1\n");
        add(GL_FRAGMENT_SHADER, "#define FRAGMENT 1\n");
    }
    glLinkProgram(program.Name);
    GLint linked = 0;
    glGetProgramiv(program.Name, GL_LINK_STATUS, &linked);
    if (!linked) {
        char log[2000] = "";
        glGetProgramInfoLog(program.Name, sizeof(log), nullptr, log);
        Log::Error("Shader " + shader.Name() + " doesn't link: " + log);
        // A name of 0 marks the failure. The list of uniforms stays empty, so SetUniforms does
        // nothing for this program.
        glDeleteProgram(std::exchange(program.Name, 0));
        return;
    }

    GLint count = 0;
    glGetProgramiv(program.Name, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[256];
        GLsizei length = 0;
        GlUniform uniform{};
        glGetActiveUniform(program.Name, static_cast<GLuint>(i), sizeof(name), &length,
                           &uniform.Count, &uniform.Type, name);
        uniform.Location = glGetUniformLocation(program.Name, name);
        std::string_view bare(name, static_cast<size_t>(length));
        // OpenGL reports an array as "_Values[0]", while properties are set under "_Values".
        if (bare.ends_with("[0]")) bare.remove_suffix(3);
        uniform.Id = ToPropertyId(bare);
        // Null if the shader declares no such property. The uniform then has no default of its own
        // and is never converted as a color.
        uniform.Property = shader.FindProperty(uniform.Id);
        if (IsSampler(uniform.Type)) {
            // Samplers take the texture units from 0 upwards, far from the last one, which is
            // reserved for uploads. Image units are numbered separately, so the two can't collide.
            uniform.Unit = unit++;
        } else if (IsImage(uniform.Type)) {  // the shader specifies the unit
            glGetUniformiv(program.Name, uniform.Location, &uniform.Unit);
        }
        program.Uniforms.push_back(uniform);
    }
}

// A missing value and one that isn't a texture are treated alike: a sampler gets a default
// texture, an image keeps what its unit holds.
void GlesBackend::BindTexture(const GlUniform& uniform, const PropertyValue* value) {
    const auto* ref = value ? std::get_if<Ref<Texture>>(value) : nullptr;
    const Texture* texture = ref ? ref->Get() : nullptr;
    if (IsImage(uniform.Type)) {
        if (!texture) return;
        const GlTexture& gl = Upload(*texture);
        // Binds the largest level with all its layers, so that a shader can write to any depth of
        // a volume.
        glBindImageTexture(static_cast<GLuint>(uniform.Unit), gl.Name, 0, GL_TRUE, 0, GL_READ_WRITE,
                           InternalFormat(texture->Settings().Format));
        return;
    }
    if (!texture || !Fits(*texture, uniform.Type)) {
        texture = &DefaultTexture(uniform.Type,
                                  uniform.Property ? uniform.Property->DefaultTexture : "black");
    }
    // The copy is renewed each time the texture is bound, so a draw reads the depths as they are
    // at that moment.
    if (texture->Settings().DepthOf && IsDepth(texture->Settings().Format)) CopyDepths(*texture);
    // Must come before the unit is selected, because an upload makes its own unit the active one.
    const GlTexture& gl = Upload(*texture);
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(uniform.Unit));
    glBindTexture(gl.Kind, gl.Name);
    glUniform1i(uniform.Location, uniform.Unit);
}

void GlesBackend::SetUniforms(const CommandList::Draw& draw, const GlProgram& program) {
    for (const GlUniform& uniform : program.Uniforms) {
        if (uniform.Id == ObjectToWorldId) {
            glUniformMatrix4fv(uniform.Location, 1, GL_FALSE, draw.ObjectToWorld.m.data());
            continue;
        }
        const PropertyValue* value = nullptr;
        // The first set that has the property wins. Globals come after these, and the property's
        // default is last.
        for (const PropertySet* set :
             {draw.Overrides, draw.MoreOverrides, &draw.Material->Properties}) {
            if (set && (value = set->Find(uniform.Id))) break;
        }
        // Materials contain sRGB colors, while global colors are linear already.
        const Shader::Property* property = uniform.Property;
        // Stays true if no value is found at all, because defaults are sRGB colors as well. For
        // example, 0.5 from a material becomes 0.214, while a global 0.5 stays as it is.
        bool isLook = property && property->Type == PropertyType::Color;
        if (!value && (value = std::as_const(_globals).Find(uniform.Id))) isLook = false;

        if (IsSampler(uniform.Type) || IsImage(uniform.Type)) {
            BindTexture(uniform, value);
            continue;
        }

        // A value may have a different type than the uniform: a float given for a vector sets its
        // x. Missing values are set to zero, missing matrices to the identity, so that nothing
        // remains from the previous draw.
        Vector4 vector;
        // Points to the single vector unless a matrix or a list is found. An empty list leaves it
        // at the zeros.
        const float* floats = &vector.x;
        const std::vector<Vector4>* list = nullptr;
        if (!value) {
            if (property) vector = property->Default;
        } else if (const auto* number = std::get_if<float>(value)) {
            vector.x = *number;
        } else if (const auto* four = std::get_if<Vector4>(value)) {
            vector = *four;
        } else if (const auto* matrix = std::get_if<Matrix4x4>(value)) {
            floats = matrix->m.data();
        } else if ((list = std::get_if<std::vector<Vector4>>(value)) && !list->empty()) {
            floats = &list->front().x;
        }
        // Only single values are converted. The vector changes in place, so the pointer sees the
        // new color.
        if (isLook && floats == &vector.x) {
            vector = {ToLinear(vector.x), ToLinear(vector.y), ToLinear(vector.z), vector.w};
        }
        switch (uniform.Type) {
            case GL_FLOAT:
                glUniform1f(uniform.Location, *floats);
                break;
            case GL_INT:
            case GL_BOOL:
                // The fraction is cut off: 2.9 becomes 2, and 0.5 counts as false.
                glUniform1i(uniform.Location, static_cast<GLint>(*floats));
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(uniform.Location, 1, floats);
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(uniform.Location, 1, floats);
                break;
            case GL_FLOAT_VEC4:
                // OpenGL reads as many vectors as the uniform has, so a shorter source must be
                // extended. For an array of 4, a list of 2 is followed by two zero vectors, and a
                // single value fills only the first element. Of a longer list, the rest is
                // ignored.
                if (const auto count = static_cast<size_t>(uniform.Count);
                    count > 1 && (!list || list->size() < count)) {
                    _paddedList.assign(count, {});
                    if (list) {
                        std::copy(list->begin(), list->end(), _paddedList.begin());
                    } else {
                        _paddedList[0] = vector;
                    }
                    floats = &_paddedList[0].x;
                }
                glUniform4fv(uniform.Location, uniform.Count, floats);
                break;
            case GL_FLOAT_MAT4:
                // Other values may have only 4 floats behind the pointer, while a matrix reads 16.
                if (!value || !std::holds_alternative<Matrix4x4>(*value))
                    floats = Identity.m.data();
                glUniformMatrix4fv(uniform.Location, 1, GL_FALSE, floats);
                break;
            default:
                break;
        }
    }
}

}  // namespace engine
