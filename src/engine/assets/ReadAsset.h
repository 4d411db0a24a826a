#pragma once

#include <memory>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Template.h"
#include "engine/graphics/Image.h"
#include "engine/sound/AudioClip.h"
#include "engine/video/VideoClip.h"

namespace toolkit {
class Image;
}

namespace engine {

/// A template or a scene as an asset. The roots of a scene are the children of the tree's root
/// node.
class NodeAsset final : public Object {
public:
    explicit NodeAsset(std::unique_ptr<Node> tree) : _tree(std::move(tree)) {}
    const Node& Tree() const { return *_tree; }

private:
    std::unique_ptr<Node> _tree;
};

/// A file that is used as it is.
class BytesAsset final : public Object {
public:
    explicit BytesAsset(std::string bytes) : Bytes(std::move(bytes)) {}
    const std::string Bytes;
};

/// A picture for the user interface, which draws without the graphics device.
class ImageAsset final : public Object {
public:
    explicit ImageAsset(Image pixels) : Pixels(std::move(pixels)) {}
    /// The picture's pixels, until the user interface has converted them to `Picture`.
    mutable Image Pixels;
    mutable std::shared_ptr<toolkit::Image> Picture;
};

/// A decoded content file that hasn't become an asset yet.
using PreparedAsset = std::variant<std::string, nlohmann::ordered_json, Image,
                                   std::vector<SoundData>, std::shared_ptr<const VideoData>>;

/// Assets are created in two steps. The first one is slow, but may run on any thread. The extension
/// of the file name determines the type:
///
///     .glsl                    Shader
///     .png .jpg                Texture; .tile.png and .tile.jpg repeat and have mipmaps
///     .ui.png .ui.jpg          ImageAsset
///     .ogg .sound.json         AudioClip; the latter is a `SoundText`, which is rendered
///     .webm                    VideoClip
///     .bank.json               AudioBank, see `AudioEvent`
///     .xml                     LayoutDocument
///     .sprite.json             Sprite: {"texture": address, "area": [x, y, width, height],
///                              "pivot": [x, y], "pixelsPerUnit": 100}
///     .material.json           Material, see `ReadMaterial`
///     .mesh.json               Mesh, see `ReadMesh`
///     .template.json           NodeAsset, see `ReadTemplate`
///     .scene.json              the same
///     .data.json               DataAsset: {"class": "Name", fields ...}
///     any other                BytesAsset
///
/// The second step gets all assets that the file refers to from `assets`. Both steps throw
/// `FormatError`.
PreparedAsset PrepareAsset(std::string_view fileName, std::string bytes);
std::unique_ptr<Object> FinishAsset(std::string_view fileName, PreparedAsset prepared,
                                    const AssetFinder& assets);

}  // namespace engine
