/*
 * Decides which colors and textures a character's renderer gets and writes them to its property
 * block. Providers register per layer in a table shared by the whole process; a requester looks up
 * the provider for its layer, merges that provider's values with its own and the material's, and
 * caches the result. A generation counter, raised at each registration, tells requesters when
 * their cache is out of date.
 */
#include "render/characters/MxCharacterVfxProperties.h"

#include "base/Exception.h"
#include "engine/core/Node.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {

using enum MxCharacterVfxPropMode;

namespace {

using Properties = MxCharacterVfxProperties;

// The row count comes from the array itself, so an id without a row throws instead of reading past
// the end. With five color rows, id 5 throws, and so does a negative id, which turns into a huge
// index.
template <class Row, size_t Count, class Id>
const Row& RowOf(const Row (&rows)[Count], Id id, const char* kind) {
    const auto index = static_cast<size_t>(id);
    if (index >= Count) {
        throw base::ArgumentError(std::string("Unhandled ") + kind + " prop id" + base::TextOf(id));
    }
    return rows[index];
}

std::array<Ref<MxCharacterVfxPropertiesProvider>, static_cast<size_t>(MxRenderingLayerIndex::Count)>
    providers;
int providerGeneration = 0;

/// Returns the renderer's first material that isn't null.
const engine::Material* FirstSharedMaterial(const engine::Renderer& renderer) {
    for (const auto& material : renderer.SharedMaterials) {
        if (material) return material.Get();
    }
    return nullptr;
}

}  // namespace

// The rows follow the order of MxVfxColorId, as do the member pointers in Properties::Get. A new
// id needs a row at the same position in both. The flag marks HDR colors.
const MxCharacterVfxPropConfig::Entry& MxCharacterVfxPropConfig::Get(MxVfxColorId id) {
    static const Entry rows[] = {{engine::ToPropertyId("_BaseColor"), false},
                                 {MxShaderIds::EmissionColor, true},
                                 {engine::ToPropertyId("_StripeHighlightColor"), true},
                                 {engine::ToPropertyId("_AbilityFrenselColor"), true},
                                 {engine::ToPropertyId("_VertexTintColor"), true}};
    return RowOf(rows, id, "color");
}

// Texture rows leave out the HDR flag, since UpdateCachedValues reads only their property.
const MxCharacterVfxPropConfig::Entry& MxCharacterVfxPropConfig::Get(MxVfxTextureId id) {
    static const Entry rows[] = {{MxShaderIds::MainTex},
                                 {MxShaderIds::EmissionMap},
                                 {engine::ToPropertyId("_StripeHighlightMask")}};
    return RowOf(rows, id, "texture");
}

const MxVfxColor& Properties::Get(MxVfxColorId id) const {
    static constexpr MxVfxColor Properties::*Rows[] = {
        &Properties::BaseColor, &Properties::EmissionColor, &Properties::StripeHighlightColor,
        &Properties::AbilityFrenselColor, &Properties::VertexTintColor};
    return this->*RowOf(Rows, id, "color");
}

const MxVfxTexture& Properties::Get(MxVfxTextureId id) const {
    static constexpr MxVfxTexture Properties::*Rows[] = {
        &Properties::MainTex, &Properties::EmissionMap, &Properties::StripeHighlightMask};
    return this->*RowOf(Rows, id, "texture");
}

// Ignores layers outside the table. The counter rises even if the same provider is set again, and
// it is shared, so requesters on all layers refresh at their next ApplyProperties.
void MxCharacterVfxPropertiesProvider::SetProvider(MxRenderingLayerIndex layer,
                                                   MxCharacterVfxPropertiesProvider* provider) {
    if (layer >= MxRenderingLayerIndex::Count) return;
    providers[static_cast<size_t>(layer)] = provider;
    ++providerGeneration;
}

MxCharacterVfxPropertiesProvider* MxCharacterVfxPropertiesProvider::GetProvider(
    MxRenderingLayerIndex layer) {
    return layer < MxRenderingLayerIndex::Count ? providers[static_cast<size_t>(layer)].Get()
                                                : nullptr;
}

int MxCharacterVfxPropertiesProvider::ProviderGeneration() { return providerGeneration; }

// The lookup is built at the first call and then reused, so later changes to the bindings stay
// unseen until it is reset. It points into the config's entries without owning them. If two
// entries share a fingerprint, the later one wins.
const MxCharacterProvided* MxCharacterVfxPropertiesProvider::Find(std::uint64_t fingerprint) {
    if (!_providedLookup) {
        _providedLookup.emplace();
        for (const auto& provided : config.characterEffectBindings) {
            if (provided) (*_providedLookup)[provided->Fingerprint()] = provided.get();
        }
        _providedLookup->erase(0);  // entries without a name
    }
    const auto found = _providedLookup->find(fingerprint);
    return found == _providedLookup->end() ? nullptr : found->second;
}

// Follows just one step: a root that has a root itself is ignored. If A's root is B and B's root
// is C, B uses C's config but A uses its own.
const MxCharacterVfxProperties& MxCharacterVfxPropertiesRequester::Config() const {
    return root && !root->root ? root->config : config;
}

void MxCharacterVfxPropertiesRequester::ApplyProperties() {
    auto* const renderer = SceneNode().GetComponent<engine::Renderer>();
    if (!renderer) return;
    const Binding now{providerGeneration, RenderingLayerIndex};
    // Resolving values is the costly part, so it happens only after a provider was registered or
    // the layer changed. The cached values are still written at each call.
    if (_bound != now) {
        const engine::Material* const material = FirstSharedMaterial(*renderer);
        if (!material) return;  // try again later, it may still be set
        UpdateCachedValues(*material);
        _bound = now;
    }
    if (_colors.empty() && _textures.empty()) return;
    // Starts from the renderer's current block, so that properties set there by others survive.
    _mpb = renderer->PropertyBlock();
    for (const auto& [id, color] : _colors) _mpb.SetVector(id, color);
    for (const auto& [id, texture] : _textures) _mpb.Set(id, texture);
    renderer->SetPropertyBlock(_mpb);
}

void MxCharacterVfxPropertiesRequester::UpdateCachedValues(const engine::Material& material) {
    const Properties& own = Config();
    const Properties* bound = nullptr;
    const auto* const provider = MxCharacterVfxPropertiesProvider::GetProvider(
        MxRenderingLayerMask::GetRelative(RenderingLayerIndex, targetProvider));
    // A fingerprint of 0 stands for no name; without this test, unnamed properties would match
    // unnamed entries of the provider.
    if (provider && own.Fingerprint() != 0) {
        for (const Properties& each : provider->config.materialBindings) {
            if (each.Fingerprint() != own.Fingerprint()) continue;
            bound = &each;
            // The first match wins here, unlike in Find.
            break;
        }
    }
    // Prefer the provider's value, then the requester's own. Without either, the material's value
    // applies.
    const auto valueOf = [&](auto id) {
        const auto* const provided = bound ? &bound->Get(id) : nullptr;
        if (provided && provided->mode == Override) return std::optional(provided->value);
        return own.Get(id).mode == Override ? std::optional(own.Get(id).value) : std::nullopt;
    };
    _colors.clear();
    _textures.clear();
    for (auto id = MxVfxColorId(); id < MxVfxColorId::Count; id = MxVfxColorId(int(id) + 1)) {
        // The requester's own mode decides whether a property takes part at all, so a provider
        // can't override one that is Disabled here.
        if (own.Get(id).mode == Disabled) continue;
        const auto& [property, isHdr] = MxCharacterVfxPropConfig::Get(id);
        const engine::Vector4 usual = material.GetVector(property);
        const Color color = valueOf(id).value_or(Color{usual.x, usual.y, usual.z, usual.w});
        // Of the five colors, only _BaseColor isn't HDR and takes the linear variant. Values read
        // from the material pass through the same step as overrides.
        const Color c = isHdr ? MxMath::ClampToHalf(color) : MxMath::ClampToHalfLinear(color);
        _colors.emplace_back(property, engine::Vector4{c.r, c.g, c.b, c.a});
    }
    for (auto id = MxVfxTextureId(); id < MxVfxTextureId::Count; id = MxVfxTextureId(int(id) + 1)) {
        if (own.Get(id).mode == Disabled) continue;
        const PropertyId property = MxCharacterVfxPropConfig::Get(id).Property;
        const auto texture = valueOf(id).value_or(material.Properties.GetTexture(property));
        // An override with a null texture doesn't fall back to the material's texture above; it is
        // left out, and the block keeps what it has for that property.
        if (texture) _textures.emplace_back(property, texture);
    }
}

}  // namespace render
