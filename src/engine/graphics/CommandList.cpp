/*
 * Joins command lists, moving the offsets of copied global lists to where their vectors now lie.
 */
#include "engine/graphics/CommandList.h"

namespace engine {

void CommandList::Append(const CommandList& other) {
    const size_t first = _vectors.size();
    _vectors.insert(_vectors.end(), other._vectors.begin(), other._vectors.end());
    for (const Command& command : other._commands) {
        _commands.push_back(command);
        // With 5 vectors already here, 2 becomes 7.
        if (auto* list = std::get_if<SetGlobalList>(&_commands.back())) list->First += first;
    }
}

}  // namespace engine
