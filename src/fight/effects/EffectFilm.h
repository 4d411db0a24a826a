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

/// An effect, drawn ahead in all its stages like the frames of an animated film.
class EffectFilm {
public:
    static constexpr int DrawingsPerSecond = 20;

    /// `strength` is 0 for the lightest hit, 1 for the strongest.
    EffectFilm(const base::Json& text, float strength, std::uint32_t seed);

    bool Loops() const { return _loops; }
    float Seconds() const;
    /// Null before its begin and after its end.
    const engine::Mesh* At(float seconds) const;

private:
    std::vector<std::unique_ptr<engine::Mesh>> _drawings;
    bool _loops;
};

/// The films of all effects that one text describes. Whoever shows the same one shares it.
class EffectBook final : public engine::DataAsset {
public:
    engine::Ref<engine::BytesAsset> Text;
    engine::Ref<engine::Material> Look;
    OBJECT_FIELDS(EffectBook, DataAsset, Text, Look)

    /// Drawn when it is first asked for, which takes some milliseconds. Null for a name that the
    /// text doesn't have.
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
