#include <algorithm>

#include "engine/device/Log.h"
#include "engine/graphics/GlesObjects.h"

namespace engine {
namespace {

const PropertyId ObjectToWorldId = ToPropertyId("_ObjectToWorld");
constexpr Matrix4x4 Identity;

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
        // What is missing reads as zero, a matrix as none, and nothing stays from what was drawn
        // before.
        Vector4 vector;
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
