#pragma once

#include <optional>
#include <span>
#include <variant>
#include <vector>

#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace engine {

/// Commands for the graphics device, in order. Everything that they point to must live until the
/// list has been submitted. A list that is reset and filled again doesn't allocate memory.
class CommandList {
public:
    /// Sets the texture into which the following commands draw; null selects the screen.
    struct SetTarget {
        const Texture* Target;
    };
    struct SetViewport {
        Rect Pixels;  // from the bottom left corner
    };
    struct SetScissor {
        std::optional<Rect> Pixels;
    };
    struct Clear {
        std::optional<Color> Background;
        bool Depth;  // also resets the stencil values to zero
    };
    struct SetGlobal {
        PropertyId Id;
        PropertyValue Value;
    };
    /// A global list of vectors, see `AddGlobal`.
    struct SetGlobalList {
        PropertyId Id;
        size_t First, Count;  // in `Vectors`
    };
    struct SetKeyword {
        PropertyId Keyword;
        bool On;
    };
    /// Swaps front and back faces, for mirrored views.
    struct InvertCulling {
        bool On;
    };
    /// Replaces the stencil state of all following draws. Without a value, the passes use their own
    /// again.
    struct SetStencil {
        std::optional<StencilState> State;
    };
    struct Draw {
        const engine::Mesh* Mesh;
        int SubMesh;
        const engine::Material* Material;
        const ShaderPass* Pass;
        Matrix4x4 ObjectToWorld;
        const PropertySet* Overrides;      // of the material slot; may be null
        const PropertySet* MoreOverrides;  // of the renderer; used if `Overrides` has no value
    };
    /// Runs a compute pass. Its images are textures into which it may write.
    struct Dispatch {
        const engine::Material* Material;
        const ShaderPass* Pass;
        std::array<int, 3> Groups;
    };
    struct MakeMipMaps {
        const Texture* Target;
    };
    /// Copies the target into an image, after all previous commands have been executed.
    struct ReadPixels {
        Image* Into;
    };
    /// Records when the device reaches this command, see `RenderBackend::TakeGpuTimes`.
    struct MarkTime {
        int Id;
    };

    using Command = std::variant<SetTarget, SetViewport, SetScissor, Clear, SetGlobal,
                                 SetGlobalList, SetKeyword, InvertCulling, SetStencil, Draw,
                                 Dispatch, MakeMipMaps, ReadPixels, MarkTime>;

    template <class T>
    void Add(T&& command) {
        _commands.emplace_back(std::forward<T>(command));
    }
    void AddGlobal(PropertyId id, std::span<const Vector4> list) {
        _commands.emplace_back(SetGlobalList{id, _vectors.size(), list.size()});
        _vectors.insert(_vectors.end(), list.begin(), list.end());
    }
    void AddGlobal(PropertyId id, Vector4 value) { _commands.emplace_back(SetGlobal{id, value}); }
    void AddGlobal(PropertyId id, float value) { _commands.emplace_back(SetGlobal{id, value}); }
    void AddGlobal(PropertyId id, const Matrix4x4& value) {
        _commands.emplace_back(SetGlobal{id, value});
    }
    void AddGlobal(PropertyId id, Texture* value) {
        _commands.emplace_back(SetGlobal{id, Ref<Texture>(value)});
    }
    /// Appends all commands of another list.
    void Append(const CommandList& other);
    void Reset() {
        _commands.clear();
        _vectors.clear();
    }
    /// Removes all commands except for the first `count`.
    void ReturnTo(size_t count) {
        _commands.erase(_commands.begin() + static_cast<std::ptrdiff_t>(count), _commands.end());
    }
    const std::vector<Command>& Commands() const { return _commands; }
    const std::vector<Vector4>& Vectors() const { return _vectors; }

private:
    std::vector<Command> _commands;
    std::vector<Vector4> _vectors;
};

}  // namespace engine
