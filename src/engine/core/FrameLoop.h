#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// One step of a frame. It runs first, then the entries below it, in order.
struct FrameEntry {
    std::string Name;
    std::function<void()> Run;  ///< may be empty: a place to insert at
    std::vector<FrameEntry> Entries;
};

/// What happens in a frame, as a tree of named entries. Changes made while a frame runs take effect
/// with the next one. An error that escapes an entry is logged, and the frame goes on.
class FrameLoop {
public:
    /// The entries that every program has, in this order.
    static constexpr const char *Clock = "Clock", *Events = "Events", *MainThread = "MainThread",
                                *Update = "Update", *Routines = "Routines", *Tweens = "Tweens",
                                *Directors = "Directors", *Animators = "Animators",
                                *Particles = "Particles", *LateUpdate = "LateUpdate",
                                *VirtualCameras = "VirtualCameras", *Interface = "Interface",
                                *Render = "Render", *Present = "Present",
                                *Destruction = "Destruction", *FrameCap = "FrameCap";

    FrameLoop();

    const FrameEntry& Root() const { return _root; }
    bool Contains(std::string_view name) const;

    /// Gives an entry what it runs. Throws `ArgumentError` when there is none of that name.
    void Set(std::string_view name, std::function<void()> run);

    /// False when there is no entry `anchor`; nothing changes then.
    bool InsertBefore(std::string_view anchor, FrameEntry entry);
    bool InsertAfter(std::string_view anchor, FrameEntry entry);
    bool Remove(std::string_view name);

    void RunFrame();

private:
    bool Insert(std::string_view anchor, FrameEntry entry, int offset);
    void Flatten(const FrameEntry& entry);

    struct Step {
        std::string Name;
        std::function<void()> Run;
    };
    FrameEntry _root;
    std::vector<Step> _steps;  // the tree in running order
    bool _changed = true;
};

}  // namespace engine
