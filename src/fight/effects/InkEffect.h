#pragma once

#include "engine/graphics/Renderer.h"
#include "fight/effects/EffectFilm.h"
#include "fight/effects/VFXSampler.h"

namespace fight {

/// Shows a drawn effect at its node, always facing the viewer. The node's z axis points in the
/// direction of the attack.
class InkEffect final : public engine::Renderer, public IVFXSampler {
public:
    engine::Ref<EffectBook> Book;
    std::string Effect;
    /// Replaces `Effect` for fighters on the right side, unless it is empty.
    std::string EffectOnRight;
    float Strength = 0.5f;  ///< strength of the hit, 0 to 1
    OBJECT_FIELDS(InkEffect, Renderer, Book, Effect, EffectOnRight, Strength)

    bool IsLooping() const override { return _film && _film->Loops(); }
    void SetRandomSeed(std::uint32_t seed) override;
    void Play() override { _age = 0; }
    bool Stop(bool) override {
        _age = -1;
        return false;
    }
    void Simulate(float seconds, bool restart, float share) override;

    const engine::Mesh* ShownMesh() const override { return _film ? _film->At(_age) : nullptr; }

private:
    const EffectFilm* _film = nullptr;
    float _age = -1;
};

}  // namespace fight
