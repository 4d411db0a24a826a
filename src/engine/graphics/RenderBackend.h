#pragma once

#include <functional>
#include <span>

#include "engine/graphics/CommandList.h"

namespace engine {

/// Executes command lists on a graphics device. Main thread only.
class RenderBackend {
public:
    virtual ~RenderBackend() = default;

    /// Called at the start of each frame.
    virtual void BeginFrame() {}
    /// Executes a list. Its commands draw on the screen until they set a target.
    virtual void Submit(const CommandList& list) = 0;
    /// Called when the size of the screen has changed.
    virtual void Resize(int width, int height) {}

    /// Describes a draw, and is passed to `OnDraw` for each one if that is set. The pass and the
    /// enabled keywords identify the shader variant.
    struct DrawState {
        const engine::Shader* Shader;
        const ShaderPass* Pass;
        std::span<const PropertyId> Keywords;
        PassNumbers State;
    };
    std::function<void(const DrawState&)> OnDraw;

    /// Returns the keywords that are enabled for all draws, whatever the material, after the last
    /// list.
    const std::vector<PropertyId>& GlobalKeywords() const { return _globalKeywords; }

    struct Counters {
        std::int64_t Draws = 0, Triangles = 0, Uploads = 0;
    };
    /// Returns the counts since the last call.
    Counters TakeCounters() { return std::exchange(_counters, {}); }

    /// The time at which the device reached a `MarkTime`, by its own clock.
    struct GpuTime {
        int Id;
        std::int64_t Nanoseconds;
    };
    /// Appends the times that the device has reported since the last call, in order. They may be
    /// some frames late, or never arrive.
    virtual void TakeGpuTimes(std::vector<GpuTime>& times) {}

    /// Returns a function that tells whether the device has completed everything submitted so far.
    /// Empty if the backend doesn't support this.
    virtual std::function<bool()> SubmitFence() { return {}; }

    /// Passes the current contents of a texture to `take` in one of the next frames, without
    /// waiting for the device. Backends that draw nothing never call `take`.
    virtual void ReadLater(const Texture& target, std::function<void(const Image&)> take) {}

protected:
    void SwitchKeyword(const CommandList::SetKeyword& command) {
        std::erase(_globalKeywords, command.Keyword);
        if (command.On) _globalKeywords.push_back(command.Keyword);
    }

    std::vector<PropertyId> _globalKeywords;
    Counters _counters;
};

/// Draws nothing. For tests and servers without a graphics device.
class NullBackend final : public RenderBackend {
public:
    void BeginFrame() override { _frame.Reset(); }
    void Submit(const CommandList& list) override;

    /// Returns everything that was submitted since the frame began.
    const CommandList& Frame() const { return _frame; }

private:
    CommandList _frame;
};

}  // namespace engine
