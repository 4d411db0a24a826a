#pragma once

#include <functional>
#include <span>

#include "engine/graphics/CommandList.h"

namespace engine {

/// Carries out command lists on one kind of graphics device. Main thread only.
class RenderBackend {
public:
    virtual ~RenderBackend() = default;

    /// The list begins on the screen, whatever the one before has drawn into.
    virtual void Submit(const CommandList& list) = 0;
    /// The screen has another size from now on.
    virtual void Resize(int width, int height) {}

    /// What was drawn with, said for every draw while somebody listens: the variant is the pass
    /// with the keywords that are on.
    struct DrawState {
        const engine::Shader* Shader;
        const ShaderPass* Pass;
        std::span<const PropertyId> Keywords;
        std::array<float, 7> State;  // in the order of `PassState`
    };
    std::function<void(const DrawState&)> OnDraw;

    struct Counters {
        int Draws = 0, Triangles = 0, Uploads = 0;
    };
    /// Since the last call.
    Counters TakeCounters() { return std::exchange(_counters, {}); }

protected:
    Counters _counters;
};

/// Draws nothing: for tests and servers without a graphics device.
class NullBackend final : public RenderBackend {
public:
    void Submit(const CommandList& list) override;
};

}  // namespace engine
