#pragma once

#include <vector>

#include "fight/visuals/VisualEntityBase.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace fight {

/// Which of a side's two fighters lies over the other.
enum class FighterPriority { Primary, Secondary };

/// Decides who is drawn over whom, however far away they are. What was pushed last holds until it
/// is popped, in whatever order; below lies what was set.
class RenderingPriorityManager {
public:
    static constexpr int kInvalidHandle = -1;

    /// The next fight begins as the first one did.
    ~RenderingPriorityManager();

    void SetTeamPriority(PlayerSide side);
    void SetFighterPriority(PlayerSide side, FighterPriority priority);

    int StackTeamPriority(PlayerSide side);
    int StackFighterPriority(PlayerSide side, FighterPriority priority);
    /// False for an unknown handle.
    bool PopTeamPriority(int handle);
    bool PopFighterPriority(PlayerSide side, int handle);

private:
    template <class T>
    struct Stack {
        struct Entry {
            T Value;
            int Handle;
        };
        T Base{};
        std::vector<Entry> Entries;

        T Top() const { return Entries.empty() ? Base : Entries.back().Value; }
        bool Pop(int handle) {
            return std::erase_if(Entries, [=](const Entry& e) { return e.Handle == handle; }) > 0;
        }
    };
    Stack<FighterPriority>& FightersOf(PlayerSide side) {
        return _fighters[static_cast<size_t>(side)];
    }
    void Refresh() const;

    int _nextPriorityHandle = 0;
    Stack<PlayerSide> _teams;
    std::array<Stack<FighterPriority>, 2> _fighters;  // by side
};

}  // namespace fight
