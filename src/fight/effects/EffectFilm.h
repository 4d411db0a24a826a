#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Json.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace fight {

/// An effect that is drawn in advance as a sequence of meshes, like the frames of an animated film.
class EffectFilm {
public:
    static constexpr int DrawingsPerSecond = 20;

    /// `strength` is that of the hit, from 0 for the lightest to 1 for the strongest.
    EffectFilm(const base::Json& text, float strength, std::uint32_t seed);

    bool Loops() const { return _loops; }
    float Seconds() const;
    /// Returns null before the effect begins and after it ends.
    const engine::Mesh* At(float seconds) const;

private:
    std::vector<std::unique_ptr<engine::Mesh>> _drawings;
    bool _loops;
};

/// Creates the films of all effects that a JSON description defines. Identical films are shared.
class EffectBook final : public engine::DataAsset {
public:
    engine::Ref<engine::BytesAsset> Text;
    engine::Ref<engine::Material> Look;
    OBJECT_FIELDS(EffectBook, DataAsset, Text, Look)

    /// Returns the film of an effect, or null if the description doesn't define it. A film is drawn
    /// when it is first requested, which takes a few milliseconds.
    const EffectFilm* Film(std::string_view effect, float strength, std::uint32_t seed);

    void AfterLoad() override;

private:
    struct Drawn {
        std::string Effect;
        float Strength;
        std::uint32_t Seed;
        std::unique_ptr<EffectFilm> Film;
    };
    base::Json _effects;
    std::vector<Drawn> _films;
};

}  // namespace fight
