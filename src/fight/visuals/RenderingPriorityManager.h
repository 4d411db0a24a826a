#pragma once

#include <vector>

#include "fight/visuals/VisualEntityBase.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace fight {

/// Selects which of a side's two fighters is drawn in front of the other.
enum class FighterPriority { Primary, Secondary };

/// Determines the order in which teams and fighters are drawn, regardless of their depth. The
/// priority that was stacked last applies until it is popped, which can happen in any order.
/// Without stacked priorities, the one that was set applies.
class RenderingPriorityManager {
public:
    static constexpr int kInvalidHandle = -1;

    /// Restores the default order for the next fight.
    ~RenderingPriorityManager();

    void SetTeamPriority(PlayerSide side);
    void SetFighterPriority(PlayerSide side, FighterPriority priority);

    int StackTeamPriority(PlayerSide side);
    int StackFighterPriority(PlayerSide side, FighterPriority priority);
    /// These return false if the handle is unknown.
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
