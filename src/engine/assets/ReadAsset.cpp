/*
 * Turns the name and bytes of a file into an engine object in two steps. `PrepareAsset` chooses a
 * decoder by the ending of the name. `FinishAsset` then creates the object according to the type
 * of the decoded value and, for JSON, looks up the ending again in the same table. Both steps must
 * therefore get the same file name. Other assets are needed only in the second step, which asks
 * the finder for them.
 */
#include "engine/assets/ReadAsset.h"

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "engine/assets/AddressableManager.h"
#include "engine/core/FieldTypes.h"
#include "engine/device/Log.h"
#include "engine/graphics/ReadAssets.h"
#include "engine/graphics/Renderer.h"
#include "engine/sound/AudioEvent.h"
#include "engine/sound/Synthesizer.h"

namespace engine {
namespace {

using base::Json;

std::unique_ptr<Object> ReadSprite(const Json& json, const AssetFinder& assets) {
    const auto& address = json.at("texture").get_ref<const std::string&>();
    // The cast gives null both for a missing asset and for one of another type, so one check
    // covers both.
    auto* texture = dynamic_cast<Texture*>(assets(address));
    if (!texture) throw base::FormatError("Sprite: no texture " + address);
    Rect area;
    Vector2 pivot{0.5f, 0.5f};
    if (json.contains("area")) base::ReadJson(json["area"], area);
    if (json.contains("pivot")) base::ReadJson(json["pivot"], pivot);
    return std::make_unique<Sprite>(*texture, area, pivot, json.value("pixelsPerUnit", 100.f));
}

std::unique_ptr<Object> ReadData(const Json& json, const AssetFinder& assets) {
    const auto& className = json.at("class").get_ref<const std::string&>();
    auto data = DataAssetClasses::Create(className);
    if (!data) throw base::FormatError("No data class " + className);
    // `dynamic_cast<void*>` gives the start of the complete object, whatever its class, rather
    // than that of its base part.
    ReadFields(json, data->Class(), dynamic_cast<void*>(data.get()), nullptr, assets);
    // Runs last, when all fields have their values.
    data->AfterLoad();
    return data;
}

std::unique_ptr<Object> ReadBank(const Json& json, const AssetFinder& assets) {
    auto bank = std::make_unique<AudioBank>();
    ReadFields(json, *base::TypeOf<AudioBank>, bank.get(), nullptr, assets);
    for (AudioEvent& event : bank->Events) {
        for (const std::string& address : event.Clips) {
            const auto* const clip = dynamic_cast<const AudioClip*>(assets(address));
            if (!clip) {
                // A missing sound is only logged, so the other sounds of the bank remain usable. A
                // sprite without its texture fails instead.
                Log::Error(event.Path + " refers to the missing sound " + address);
                continue;
            }
            // Collects the takes of all clips in one list: clips with 1 and 3 takes give the event
            // 4 sounds.
            event.Sounds.insert(event.Sounds.end(), clip->Takes().begin(), clip->Takes().end());
        }
    }
    return bank;
}

std::unique_ptr<Object> ReadNodes(const Json& json, const AssetFinder& assets) {
    return std::make_unique<NodeAsset>(ReadTemplate(json, assets));
}

// Used by both steps: the first parses files with these endings, the second calls `Read`. No
// ending is the end of another, so their order doesn't matter. A file like "list.json" matches
// none and stays plain bytes.
constexpr struct {
    std::string_view Ending;
    std::unique_ptr<Object> (*Read)(const Json&, const AssetFinder&);
} JsonKinds[] = {
    {".sprite.json", ReadSprite},
    {".data.json", ReadData},
    {".bank.json", ReadBank},
    {".template.json", ReadNodes},
    {".scene.json", ReadNodes},
    {".mesh.json",
     [](const Json& json, const AssetFinder&) -> std::unique_ptr<Object> {
         return ReadMesh(json);
     }},
    {".material.json",
     [](const Json& json, const AssetFinder& assets) -> std::unique_ptr<Object> {
         return ReadMaterial(json, assets);
     }},
};

bool IsPicture(std::string_view name) { return name.ends_with(".png") || name.ends_with(".jpg"); }

}  // namespace

PreparedAsset PrepareAsset(std::string_view fileName, std::string bytes) {
    if (IsPicture(fileName)) return DecodeImage(bytes);
    // A recording becomes a list with one take, so that the second step can treat it like rendered
    // sounds.
    if (fileName.ends_with(".ogg")) return std::vector{DecodeSound(bytes)};
    if (fileName.ends_with(".sound.json")) {
        const SoundText text = ReadSoundText(bytes);
        std::vector<SoundData> takes;
        for (int take = 0; take < text.Takes; ++take) takes.push_back(RenderSound(text, take));
        return takes;
    }
    if (fileName.ends_with(".webm")) return ReadVideo(std::move(bytes));
    for (const auto& kind : JsonKinds) {
        if (fileName.ends_with(kind.Ending)) return base::ParseJson(bytes);
    }
    // Shaders, layouts and unknown files stay as they are; the second step tells them apart.
    return bytes;
}

std::unique_ptr<Object> FinishAsset(std::string_view fileName, PreparedAsset prepared,
                                    const AssetFinder& assets) {
    // Cuts all extensions but keeps the folder: "a/b.data.json" gives "a/b", which is used in
    // error messages. The asset itself is called "b" at the end.
    const std::string name(fileName.substr(0, fileName.find('.', fileName.rfind('/') + 1)));
    std::unique_ptr<Object> asset;
    try {
        if (auto* image = std::get_if<Image>(&prepared)) {
            TextureSettings settings;
            if (fileName.find(".tile.") != fileName.npos) {
                settings = {
                    .Filter = FilterMode::Trilinear, .Wrap = WrapMode::Repeat, .MipMaps = true};
            }
            // Pictures for the user interface keep their pixels and ignore the texture settings.
            if (fileName.find(".ui.") != fileName.npos) {
                asset = std::make_unique<ImageAsset>(std::move(*image));
            } else {
                asset = std::make_unique<Texture>(*image, settings);
            }
        } else if (auto* sound = std::get_if<std::vector<SoundData>>(&prepared)) {
            asset = std::make_unique<AudioClip>(std::move(*sound));
        } else if (auto* film = std::get_if<std::shared_ptr<const VideoData>>(&prepared)) {
            asset = std::make_unique<VideoClip>(std::move(*film));
        } else if (auto* bytes = std::get_if<std::string>(&prepared)) {
            // Returns at once, so a shader keeps the name with its folder, which it gets here, and
            // skips `SetName` below.
            if (fileName.ends_with(".glsl")) return std::make_unique<Shader>(name, *bytes);
            if (fileName.ends_with(".xml")) {
                asset = std::make_unique<LayoutDocument>(std::move(*bytes));
            } else {
                asset = std::make_unique<BytesAsset>(std::move(*bytes));
            }
        } else {
            // The first step returns JSON only for endings in this table, so one entry matches and
            // `asset` is set before it is used below.
            for (const auto& kind : JsonKinds) {
                if (fileName.ends_with(kind.Ending))
                    asset = kind.Read(std::get<Json>(prepared), assets);
            }
        }
    } catch (const Json::exception& error) {
        // Missing or mistyped fields are reported by the JSON library with its own exceptions.
        // Callers expect `FormatError`, so they are converted here and get the asset's name.
        throw base::FormatError(name + ": " + error.what());
    }
    asset->SetName(name.substr(name.rfind('/') + 1));
    return asset;
}

}  // namespace engine
