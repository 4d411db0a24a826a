#pragma once

#include <functional>
#include <span>

#include "engine/graphics/CommandList.h"

namespace engine {

/// Carries out command lists on one kind of graphics device. Main thread only.
class RenderBackend {
public:
    virtual ~RenderBackend() = default;

    /// A frame begins.
    virtual void BeginFrame() {}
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
        PassNumbers State;
    };
    std::function<void(const DrawState&)> OnDraw;

    /// Those that are on for all that is drawn, whatever the material, as the last list left them.
    const std::vector<PropertyId>& GlobalKeywords() const { return _globalKeywords; }

    struct Counters {
        std::int64_t Draws = 0, Triangles = 0, Uploads = 0;
    };
    /// Since the last call.
    Counters TakeCounters() { return std::exchange(_counters, {}); }

    /// When the device has passed a `MarkTime`, by its own clock.
    struct GpuTime {
        int Id;
        std::int64_t Nanoseconds;
    };
    /// Appends those that the device has reported since the last call, in their order: some frames
    /// late, or never.
    virtual void TakeGpuTimes(std::vector<GpuTime>& times) {}

    /// Tells, whenever it is asked, whether the device has done all that was submitted so far.
    /// Empty where it can't.
    virtual std::function<bool()> SubmitFence() { return {}; }

    /// Hands over what the texture shows now, in one of the next frames: nobody waits for the
    /// device. Never, where it draws nothing.
    virtual void ReadLater(const Texture& target, std::function<void(const Image&)> take) {}

protected:
    void SwitchKeyword(const CommandList::SetKeyword& command) {
        std::erase(_globalKeywords, command.Keyword);
        if (command.On) _globalKeywords.push_back(command.Keyword);
    }

    std::vector<PropertyId> _globalKeywords;
    Counters _counters;
};

/// Draws nothing: for tests and servers without a graphics device.
class NullBackend final : public RenderBackend {
public:
    void BeginFrame() override { _frame.Reset(); }
    void Submit(const CommandList& list) override;

    /// All that was submitted since the last frame began.
    const CommandList& Frame() const { return _frame; }

private:
    CommandList _frame;
};

}  // namespace engine
