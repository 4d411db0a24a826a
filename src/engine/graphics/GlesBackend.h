#pragma once

#include <GLES3/gl32.h>

#include <array>
#include <memory>
#include <vector>

#include "engine/graphics/RenderBackend.h"

namespace engine {

/// OpenGL ES 3. Needs a current context for as long as it and any resource drawn with it live.
class GlesBackend final : public RenderBackend {
public:
    /// Without a window the screen is a picture of its own in the device's memory.
    GlesBackend(int width, int height, bool hasWindow);
    ~GlesBackend() override;

    void Submit(const CommandList& list) override;
    void Resize(int width, int height) override;

private:
    struct GlTexture;
    struct GlMesh;
    struct GlProgram;
    struct GlPass;

    void Run(const CommandList::SetTarget& command);
    void Run(const CommandList::SetViewport& command);
    void Run(const CommandList::SetScissor& command);
    void Run(const CommandList::Clear& command);
    void Run(const CommandList::SetGlobal& command);
    void Run(const CommandList::SetKeyword& command);
    void Run(const CommandList::InvertCulling& command);
    void Run(const CommandList::Draw& command);
    void Run(const CommandList::MakeMipMaps& command);
    void Run(const CommandList::ReadPixels& command);

    GlTexture& Upload(const Texture& texture);
    GlMesh& Upload(const Mesh& mesh);
    GlProgram& ProgramFor(const CommandList::Draw& draw);
    void ApplyState(const CommandList::Draw& draw);
    void SetUniforms(const CommandList::Draw& draw, GlProgram& program);
    const Texture& DefaultTexture(std::string_view name);
    void Resolve();
    void ReportErrors();

    PropertySet _globals;
    std::vector<PropertyId> _globalKeywords;
    std::vector<PropertyId> _keywords;  // of the present draw

    int _width, _height;
    bool _hasWindow;
    const Texture* _target = nullptr;  // while a list is carried out
    std::unique_ptr<Texture> _screen;  // where there is no window
    std::array<std::unique_ptr<Texture>, 4> _defaultTextures;

    std::array<float, 7> _state{};
    std::vector<Vector4> _paddedList;  // of a uniform that got a shorter one
    std::vector<GLenum> _reportedErrors;
};

}  // namespace engine
