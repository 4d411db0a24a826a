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

/// A template as an asset, or a scene, whose roots are the children of the one node.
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

/// A picture for the user interface, which paints without the graphics device.
class ImageAsset final : public Object {
public:
    explicit ImageAsset(Image pixels) : Pixels(std::move(pixels)) {}
    /// The picture's pixels, until the interface has made its own picture of them.
    mutable Image Pixels;
    mutable std::shared_ptr<toolkit::Image> Picture;
};

/// A file of the content, decoded but not yet an asset.
using PreparedAsset =
    std::variant<std::string, nlohmann::ordered_json, Image, std::vector<SoundData>,
                 std::shared_ptr<const VideoData>>;

/// An asset is made in two steps, of which the first, slow one may run on any thread. The ending of
/// the file's name tells the kind:
///
///     .glsl                    Shader
///     .png .jpg                Texture; .tile.png and .tile.jpg repeat and have smaller copies
///     .ui.png .ui.jpg          ImageAsset
///     .ogg .sound.json         AudioClip; the latter is a `SoundText`, which is rendered
///     .webm                    VideoClip
///     .bank.json               AudioBank, see `AudioEvent`
///     .xml                     LayoutDocument
///     .sprite.json             Sprite: {"texture": address, "area": [x, y, width, height],
///     "pivot": [x, y],
///                              "pixelsPerUnit": 100}
///     .material.json           Material, see `ReadMaterial`
///     .mesh.json               Mesh, see `ReadMesh`
///     .template.json           NodeAsset, see `ReadTemplate`
///     .scene.json              the same
///     .data.json               DataAsset: {"class": "Name", fields ...}
///     any other                BytesAsset
///
/// The second step asks `assets` for all that the file refers to. Both throw `FormatError`.
PreparedAsset PrepareAsset(std::string_view fileName, std::string bytes);
std::unique_ptr<Object> FinishAsset(std::string_view fileName, PreparedAsset prepared,
                                    const AssetFinder& assets);

}  // namespace engine
