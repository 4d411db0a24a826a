#pragma once

#include <GLES3/gl32.h>

#include <array>
#include <deque>
#include <memory>
#include <vector>

#include "engine/graphics/RenderBackend.h"

namespace engine {

/// Renders with OpenGL ES 3. A context must be current as long as the backend, or any resource
/// drawn with it, exists.
class GlesBackend final : public RenderBackend {
public:
    /// Without a window, the screen is a texture in the device's memory.
    GlesBackend(int width, int height, bool hasWindow);
    ~GlesBackend() override;

    void BeginFrame() override;
    void Submit(const CommandList& list) override;
    void Resize(int width, int height) override;
    void TakeGpuTimes(std::vector<GpuTime>& times) override;
    std::function<bool()> SubmitFence() override;
    void ReadLater(const Texture& target, std::function<void(const Image&)> take) override;

private:
    /// Texture unit for uploads, so that these don't replace a texture that a draw reads.
    static constexpr GLenum UploadUnit = GL_TEXTURE31;

    struct GlTexture;
    struct GlMesh;
    struct GlUniform;
    struct GlProgram;
    struct GlPass;

    void Run(const CommandList::SetTarget& command);
    void Run(const CommandList::SetViewport& command);
    void Run(const CommandList::SetScissor& command);
    void Run(const CommandList::Clear& command);
    void Run(const CommandList::SetGlobal& command);
    void Run(const CommandList::SetGlobalList& command);
    void Run(const CommandList::SetKeyword& command);
    void Run(const CommandList::InvertCulling& command);
    void Run(const CommandList::SetStencil& command);
    void Run(const CommandList::Draw& command);
    void Run(const CommandList::Dispatch& command);
    void Run(const CommandList::MakeMipMaps& command);
    void Run(const CommandList::ReadPixels& command);
    void Run(const CommandList::MarkTime& command);

    GlTexture& Upload(const Texture& texture);
    std::unique_ptr<GlTexture> Create(const Texture& texture);
    void MakeTarget(const Texture& texture, GlTexture& gl);
    void CopyDepths(const Texture& texture);
    GlMesh& Upload(const Mesh& mesh);
    GlProgram& ProgramFor(const Material& material, const ShaderPass& pass);
    void Compile(GlProgram& program, const Shader& shader, const ShaderPass& pass);
    void ApplyState(const CommandList::Draw& draw);
    void SetUniforms(const CommandList::Draw& draw, const GlProgram& program);
    void BindTexture(const GlUniform& uniform, const PropertyValue* value);
    const Texture& DefaultTexture(GLenum sampler, std::string_view name);
    void Resolve();
    void BindForReading();
    void HandOver();
    void ReportErrors();

    PropertySet _globals;
    std::vector<PropertyId> _keywords;  // of the current draw

    int _width, _height;
    bool _hasWindow;
    const CommandList* _list = nullptr;  // the list that is being executed
    const Texture* _target = nullptr;    // its current target
    std::optional<StencilState> _stencil;
    bool _hasScissor = false;
    int _mostSamples = 1;
    std::unique_ptr<Texture> _screen;  // only without a window
    std::array<std::unique_ptr<Texture>, 7> _defaultTextures;

    PassNumbers _state{};
    std::vector<Vector4> _paddedList;  // for a uniform array that is longer than the given list
    std::vector<GLenum> _reportedErrors;

    std::deque<GLsync> _frames;  // frames that the device may still be drawing
    std::uint64_t _frame = 0;    // number of the current frame

    struct Reading {
        std::uint64_t Frame;
        GLuint Buffer;
        int Width, Height;
        std::function<void(const Image&)> Take;
    };
    std::deque<Reading> _readings;  // not delivered yet

    struct Query {
        GLuint Name;
        int Id;
    };
    std::deque<Query> _queries;  // without a result yet
    std::vector<GLuint> _freeQueries;
};

}  // namespace engine
