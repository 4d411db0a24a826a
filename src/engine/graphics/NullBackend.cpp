/*
 * Collects submitted commands instead of drawing them, and keeps keywords and counters current.
 */
#include "engine/graphics/RenderBackend.h"

namespace engine {

void NullBackend::Submit(const CommandList& list) {
    _frame.Append(list);
    for (const CommandList::Command& command : list.Commands()) {
        if (const auto* keyword = std::get_if<CommandList::SetKeyword>(&command)) {
            SwitchKeyword(*keyword);
        }
        if (const auto* draw = std::get_if<CommandList::Draw>(&command)) {
            ++_counters.Draws;
            // Three indices make a triangle, so a range of 36 adds 12.
            _counters.Triangles +=
                draw->Mesh->SubMeshes[static_cast<size_t>(draw->SubMesh)].Count / 3;
        }
    }
}

}  // namespace engine
