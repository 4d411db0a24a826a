/*
 * Keeps the steps of a frame as a tree and runs them from a flattened copy. Edits go to the tree
 * and set `_changed`; the next `RunFrame` then rebuilds the list before it runs anything. Steps
 * can therefore edit the tree while the list is being run.
 */
#include "engine/core/FrameLoop.h"

#include "base/Exception.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

// Returns the list that contains the entry `name` and the entry's index, or null if there is none.
std::pair<std::vector<FrameEntry>*, size_t> Find(FrameEntry& parent, std::string_view name) {
    // Searches depth first, so if a name occurs twice, the first entry in running order is found.
    // The parent itself isn't compared, which keeps the root out of reach.
    auto& entries = parent.Entries;
    for (size_t i = 0; i < entries.size(); ++i) {
        if (entries[i].Name == name) return {&entries, i};
        if (const auto found = Find(entries[i], name); found.first) return found;
    }
    return {};
}

}  // namespace

FrameLoop::FrameLoop() {
    _root.Name = "Frame";
    for (const char* name :
         {Clock, Events, MainThread, Update, Routines, Tweens, Directors, Animators, Particles,
          LateUpdate, VirtualCameras, Interface, Render, Present, Destruction, FrameCap}) {
        // The entry does nothing until `Set` gives it a function, but can already serve as an
        // anchor.
        _root.Entries.push_back({name, nullptr, {}});
    }
}

bool FrameLoop::Contains(std::string_view name) const {
    return Find(const_cast<FrameEntry&>(_root), name).first != nullptr;
}

void FrameLoop::Set(std::string_view name, std::function<void()> run) {
    const auto [entries, index] = Find(_root, name);
    if (!entries) throw base::ArgumentError("No frame entry " + std::string(name));
    (*entries)[index].Run = std::move(run);
    _changed = true;
}

bool FrameLoop::InsertBefore(std::string_view anchor, FrameEntry entry) {
    return Insert(anchor, std::move(entry), 0);
}

bool FrameLoop::InsertAfter(std::string_view anchor, FrameEntry entry) {
    return Insert(anchor, std::move(entry), 1);
}

bool FrameLoop::Insert(std::string_view anchor, FrameEntry entry, int offset) {
    const auto [entries, index] = Find(_root, anchor);
    if (!entries) return false;
    // The new entry becomes a sibling of the anchor. Inserting A and then B after `Update` gives
    // `Update`, B, A, because each lands directly behind the anchor.
    entries->insert(entries->begin() + static_cast<std::ptrdiff_t>(index) + offset,
                    std::move(entry));
    return _changed = true;
}

bool FrameLoop::Remove(std::string_view name) {
    const auto [entries, index] = Find(_root, name);
    if (!entries) return false;
    // The entry's subentries go with it.
    entries->erase(entries->begin() + static_cast<std::ptrdiff_t>(index));
    return _changed = true;
}

void FrameLoop::Flatten(const FrameEntry& entry) {
    if (entry.Run) _steps.push_back({entry.Name, entry.Run});
    for (const FrameEntry& child : entry.Entries) Flatten(child);
}

void FrameLoop::RunFrame() {
    if (_changed) {
        // Reset before the steps run, so that an edit made by a step sets it again for the next
        // frame.
        _changed = false;
        _steps.clear();
        Flatten(_root);
    }
    for (const Step& step : _steps) {
        try {
            step.Run();
        } catch (...) {
            Log::Exception(std::current_exception(), step.Name);
        }
    }
}

}  // namespace engine
