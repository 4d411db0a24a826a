#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A step of the frame. Its own function runs first, then its subentries in order.
struct FrameEntry {
    std::string Name;
    std::function<void()> Run;  ///< may be empty if the entry only serves as an anchor for others
    std::vector<FrameEntry> Entries;
};

/// The steps of a frame, as a tree of named entries. Changes made during a frame take effect in the
/// next one. An exception that escapes an entry is logged, and the frame continues.
class FrameLoop {
public:
    /// The entries that every frame loop has, in this order.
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

    /// Sets the function that an entry runs. Throws `ArgumentError` if there is no entry of that
    /// name.
    void Set(std::string_view name, std::function<void()> run);

    /// Returns false, and changes nothing, if there is no entry called `anchor`.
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
    std::vector<Step> _steps;  // the tree, flattened in running order
    bool _changed = true;
};

}  // namespace engine
