#pragma once

#include <array>
#include <map>

#include "render/characters/MxCharacterProvided.h"

namespace render {

enum class MxVfxColorId { Base, Emission, StripeHighlight, AbilityFrensel, VertexTint, Count };
ENUM_NAMES(MxVfxColorId, Base, Emission, StripeHighlight, AbilityFrensel, VertexTint)
enum class MxVfxTextureId { Main, Emission, StripeHighlight, Count };
ENUM_NAMES(MxVfxTextureId, Main, Emission, StripeHighlight)

/// The shader properties that these ids stand for.
namespace MxCharacterVfxPropConfig {
struct Entry {
    PropertyId Property;
    bool IsHdr = false;  ///< may be brighter than white
};
/// Throw `ArgumentError` for an id that there isn't.
const Entry& Get(MxVfxColorId id);
const Entry& Get(MxVfxTextureId id);
}  // namespace MxCharacterVfxPropConfig

/// Colours and pictures under one name: what a character provides, or what somebody asks for.
struct MxCharacterVfxProperties : MxCharacterBinding {
    MxVfxColor BaseColor, EmissionColor, StripeHighlightColor, AbilityFrenselColor, VertexTintColor;
    MxVfxTexture MainTex, EmissionMap, StripeHighlightMask;
    FIELDS(MxCharacterVfxProperties, bindingName, BaseColor, EmissionColor, StripeHighlightColor,
           AbilityFrenselColor, VertexTintColor, MainTex, EmissionMap, StripeHighlightMask)

    /// Throw `ArgumentError` for an id that there isn't.
    const MxVfxColor& Get(MxVfxColorId id) const;
    const MxVfxTexture& Get(MxVfxTextureId id) const;
};

struct MxCharacterVfxPropertiesProviderConfig {
    std::vector<MxCharacterVfxProperties> materialBindings;
    std::vector<std::unique_ptr<MxCharacterProvided>> characterEffectBindings;
    FIELDS(MxCharacterVfxPropertiesProviderConfig, materialBindings, characterEffectBindings)
};

/// What a character gives to the effects that serve it. There is one for each rendering layer.
class MxCharacterVfxPropertiesProvider final : public engine::Component {
public:
    MxCharacterVfxPropertiesProviderConfig config;
    OBJECT_FIELDS(MxCharacterVfxPropertiesProvider, Component, config)

    static void SetProvider(MxRenderingLayerIndex layer,
                            MxCharacterVfxPropertiesProvider* provider);
    /// Null where there is none.
    static MxCharacterVfxPropertiesProvider* GetProvider(MxRenderingLayerIndex layer);
    /// Changes with every `SetProvider`.
    static int ProviderGeneration();

    /// The last one with that name, if it is of that kind. They are looked at once.
    template <class T>
    const T* TryGetProvided(std::uint64_t fingerprint) {
        return dynamic_cast<const T*>(Find(fingerprint));
    }

private:
    const MxCharacterProvided* Find(std::uint64_t fingerprint);

    std::optional<std::map<std::uint64_t, const MxCharacterProvided*>> _providedLookup;
};

/// Gives the renderer beside it the values of a character's provider. They are looked up when a
/// provider comes or goes and when its own layer changes.
class MxCharacterVfxPropertiesRequester final : public engine::Component,
                                                public IMxRenderingLayerComponent {
public:
    MxRenderingLayerRelative targetProvider = MxRenderingLayerRelative::Self;
    MxCharacterVfxProperties config;
    /// Shares that one's config, unless that one shares another's itself.
    Ref<MxCharacterVfxPropertiesRequester> root;
    OBJECT_FIELDS(MxCharacterVfxPropertiesRequester, Component, targetProvider, config, root)

    const MxCharacterVfxProperties& Config() const;
    void LateUpdate() override { ApplyProperties(); }
    void ApplyProperties();

private:
    /// What its renderer looked up, and for whom.
    struct Binding {
        int Generation = 0;
        MxRenderingLayerIndex Layer = MxRenderingLayerIndex::Count;
        bool operator==(const Binding&) const = default;
    };
    void UpdateCachedValues(const engine::Material& material);

    std::optional<Binding> _bound;
    std::vector<std::pair<PropertyId, engine::Vector4>> _colors;
    std::vector<std::pair<PropertyId, Ref<engine::Texture>>> _textures;
    engine::PropertySet _mpb;
};

}  // namespace render
