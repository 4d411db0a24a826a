/*
 * Saves the stack, the pending queue and the overlays under a name, and later adds them back to
 * whatever the manager then holds. TakeSnapshot copies the entries that its filters accept into
 * `_snapshots`. ApplySnapshot checks the name and leaves the work to Restore, either at once or as
 * the callback of ClearToRoot. Restore shows the top screen and the overlays through the usual
 * calls, while lower stack entries and pending ones are just appended.
 */
#include "base/CompositeFormat.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

void ScreenManager::TakeSnapshot(const std::string& name, const SnapshotFilter& stack,
                                 const SnapshotFilter& queue, const SnapshotFilter& overlays) {
    ScreenSnapshot snapshot{.Id = name};
    const int height = static_cast<int>(_stack.size());
    for (int i = 0; i < height; ++i) {
        // The filter gets the depth from the top: with 3 entries, i = 0 passes 2 and i = 2 passes
        // 0. The kept entries stay in order from bottom to top.
        if (stack(height - 1 - i, _stack[i])) snapshot.ScreenStackList.push_back(_stack[i]);
    }
    int index = 0;
    for (const ScreenStackEntry& entry : _pending) {
        if (queue(index++, entry)) snapshot.PendingList.push_back(entry);
    }
    index = 0;
    for (const ScreenPtr& overlay : _overlays) {
        // Skipped before `index` grows, so a closing overlay takes no number, unlike one that is
        // rejected or has no data.
        if (_hiding.contains(overlay.get())) continue;  // already closed, but still fading out
        const ScreenStackEntry entry{overlay->Id(), overlay->GetData()};
        if (!entry.Data) {
            WriteError("Could not retrieve screen data from overlay!");
        } else if (entry.Data->IsInSnapshots && overlays(index, entry)) {
            snapshot.OverlayList.push_back(entry);
        }
        ++index;
    }
    if (!snapshot.ScreenStackList.empty()) {
        // The header to restore is that of the topmost kept screen. The one shown now is only
        // logged.
        snapshot.LastHeaderData = snapshot.ScreenStackList.back().Data->HeaderData;
    }
    const HeaderDataPtr header = _header ? _header->CurHeaderData() : nullptr;
    Write("SM:: Header state is " + (_header ? _header->CurState() : "") + " with Title " +
          (header ? header->Title : ""));
    // Replaces an earlier snapshot of the same name.
    _snapshots[name] = std::move(snapshot);
    Write("SM:: SM took a snapshot with id: " + name);
}

bool ScreenManager::ApplySnapshot(const std::string& name, bool keep, bool clearExistingScreens) {
    Write("SM:: User requested snapshot with id: " + name);
    if (!HasSnapshot(name)) {
        WriteError("SM:: Snapshot " + name + " not found");
        return false;
    }
    if (clearExistingScreens) {
        // The name is captured as a copy, so the callback stays valid even if it runs after this
        // method has returned.
        ClearToRoot([this, name, keep] { Restore(name, keep); });
    } else {
        Restore(name, keep);
    }
    return true;
}

void ScreenManager::Restore(const std::string& name, bool keep) {
    const auto found = _snapshots.find(name);
    // Looked up again, since the snapshot may be gone by the time a callback runs.
    if (found == _snapshots.end()) return;
    // A copy, so that the lists stay valid if a call below changes `_snapshots`.
    const ScreenSnapshot snapshot = found->second;
    if (!snapshot.ScreenStackList.empty()) {
        const ScreenStackEntry top = snapshot.ScreenStackList.back();
        // Stops before the last entry: of A, B and C, only A and B are pushed here, and ShowScreen
        // opens C.
        for (size_t i = 0; i + 1 < snapshot.ScreenStackList.size(); ++i) {
            const ScreenStackEntry& entry = snapshot.ScreenStackList[i];
            Write("SM:: Snapshot pushing to stack " + entry.Id);
            _stack.push_back(entry);
        }
        ShowScreen(top.Id, top.Data);
    }
    for (const ScreenStackEntry& overlay : snapshot.OverlayList) {
        Write("SM:: Snapshot adding overlay " + overlay.Id);
        ShowOverlay(overlay.Id, overlay.Data);
    }
    for (const ScreenStackEntry& entry : snapshot.PendingList) {
        Write("SM:: Snapshot pushing to pending " + entry.Id);
        _pending.push_back(entry);
    }
    if (const HeaderDataPtr& header = snapshot.LastHeaderData) {
        Write("SM:: Snapshot setting header to state " + header->State + " with title " +
              header->Title);
        SetHeaderState(header);
    }
    if (!keep) {
        Write("SM:: Deleting Snapshot " + name);
        _snapshots.erase(name);
    }
    RefreshDebugText();
}

void ScreenManager::DeleteSnapshot(const std::string& name) {
    if (name.empty()) return;
    Write("SM:: User requested deletion of snapshot with id: " + name);
    _snapshots.erase(name);
}

void ScreenManager::ClearSnapshots() {
    Write(base::CompositeFormat("SM:: User requested deletion of all snapshots ({0})",
                                _snapshots.size()));
    _snapshots.clear();
}

// Lists the stack entries only, not the pending ones or the overlays.
std::string ScreenSnapshot::Describe() const {
    std::string text =
        base::CompositeFormat("ScreenStackList ({0} entries):\n", ScreenStackList.size());
    for (const ScreenStackEntry& entry : ScreenStackList) text += "> " + entry.Describe() + "\n";
    return text + "\n";
}

}  // namespace ui
