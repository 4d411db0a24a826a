#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace engine {

/// What the graphics device is to do, in order. All that it points to must live until it is
/// submitted. A list that is cleared and filled again doesn't allocate.
class CommandList {
public:
    /// Draws into the texture from now on; into the screen when there is none.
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
        bool Depth;
    };
    struct SetGlobal {
        PropertyId Id;
        PropertyValue Value;
    };
    struct SetKeyword {
        PropertyId Keyword;
        bool On;
    };
    /// Swaps front and back faces, for mirrored views.
    struct InvertCulling {
        bool On;
    };
    struct Draw {
        const engine::Mesh* Mesh;
        int SubMesh;
        const engine::Material* Material;
        const ShaderPass* Pass;
        Matrix4x4 ObjectToWorld;
        const PropertySet* Overrides;      // of the slot; may be null
        const PropertySet* MoreOverrides;  // of the renderer; weaker
    };
    struct MakeMipMaps {
        const Texture* Target;
    };
    /// Copies the target into an image once all before it is drawn.
    struct ReadPixels {
        Image* Into;
    };

    using Command = std::variant<SetTarget, SetViewport, SetScissor, Clear, SetGlobal, SetKeyword,
                                 InvertCulling, Draw, MakeMipMaps, ReadPixels>;

    template <class T>
    void Add(T&& command) {
        _commands.emplace_back(std::forward<T>(command));
    }
    void Reset() { _commands.clear(); }
    const std::vector<Command>& Commands() const { return _commands; }

private:
    std::vector<Command> _commands;
};

}  // namespace engine
