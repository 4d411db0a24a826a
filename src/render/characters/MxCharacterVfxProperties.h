#pragma once

#include <array>
#include <map>

#include "render/characters/MxCharacterProvided.h"

namespace render {

enum class MxVfxColorId { Base, Emission, StripeHighlight, AbilityFrensel, VertexTint, Count };
ENUM_NAMES(MxVfxColorId, Base, Emission, StripeHighlight, AbilityFrensel, VertexTint)
enum class MxVfxTextureId { Main, Emission, StripeHighlight, Count };
ENUM_NAMES(MxVfxTextureId, Main, Emission, StripeHighlight)

/// Maps the ids to shader properties.
namespace MxCharacterVfxPropConfig {
struct Entry {
    PropertyId Property;
    bool IsHdr = false;  ///< may exceed 1
};
/// These throw `ArgumentError` for an invalid id.
const Entry& Get(MxVfxColorId id);
const Entry& Get(MxVfxTextureId id);
}  // namespace MxCharacterVfxPropConfig

/// Colors and textures under one binding name, either supplied by a character or requested by an
/// effect.
struct MxCharacterVfxProperties : MxCharacterBinding {
    MxVfxColor BaseColor, EmissionColor, StripeHighlightColor, AbilityFrenselColor, VertexTintColor;
    MxVfxTexture MainTex, EmissionMap, StripeHighlightMask;
    FIELDS(MxCharacterVfxProperties, bindingName, BaseColor, EmissionColor, StripeHighlightColor,
           AbilityFrenselColor, VertexTintColor, MainTex, EmissionMap, StripeHighlightMask)

    /// These throw `ArgumentError` for an invalid id.
    const MxVfxColor& Get(MxVfxColorId id) const;
    const MxVfxTexture& Get(MxVfxTextureId id) const;
};

struct MxCharacterVfxPropertiesProviderConfig {
    std::vector<MxCharacterVfxProperties> materialBindings;
    std::vector<std::unique_ptr<MxCharacterProvided>> characterEffectBindings;
    FIELDS(MxCharacterVfxPropertiesProviderConfig, materialBindings, characterEffectBindings)
};

/// The values that a character supplies to its effects. Each rendering layer has at most one
/// provider.
class MxCharacterVfxPropertiesProvider final : public engine::Component {
public:
    MxCharacterVfxPropertiesProviderConfig config;
    OBJECT_FIELDS(MxCharacterVfxPropertiesProvider, Component, config)

    static void SetProvider(MxRenderingLayerIndex layer,
                            MxCharacterVfxPropertiesProvider* provider);
    /// Returns null if the layer has none.
    static MxCharacterVfxPropertiesProvider* GetProvider(MxRenderingLayerIndex layer);
    /// Changes with every call of `SetProvider`.
    static int ProviderGeneration();

    /// Returns the last entry with that name, or null if it is of another kind. The entries are
    /// read only once, at the first call.
    template <class T>
    const T* TryGetProvided(std::uint64_t fingerprint) {
        return dynamic_cast<const T*>(Find(fingerprint));
    }

private:
    const MxCharacterProvided* Find(std::uint64_t fingerprint);

    std::optional<std::map<std::uint64_t, const MxCharacterProvided*>> _providedLookup;
};

/// Applies values of a character's provider to the renderer on the same node. They are looked up
/// again when any provider or the component's own layer changes.
class MxCharacterVfxPropertiesRequester final : public engine::Component,
                                                public IMxRenderingLayerComponent {
public:
    MxRenderingLayerRelative targetProvider = MxRenderingLayerRelative::Self;
    MxCharacterVfxProperties config;
    /// If set, the config of that component is used, unless it has a root itself.
    Ref<MxCharacterVfxPropertiesRequester> root;
    OBJECT_FIELDS(MxCharacterVfxPropertiesRequester, Component, targetProvider, config, root)

    const MxCharacterVfxProperties& Config() const;
    void LateUpdate() override { ApplyProperties(); }
    void ApplyProperties();

private:
    /// The provider generation and layer for which values were looked up.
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
