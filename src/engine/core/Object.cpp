/*
 * Gives each object a slot and the slot's current generation, which a `Ref` compares to learn
 * whether its target still exists.
 */
#include "engine/core/Object.h"

#include "engine/core/LiveObjects.h"

namespace engine {
namespace {

// The slots of destroyed objects, for reuse.
std::vector<std::uint32_t>& FreeSlots() {
    static auto& slots = *new std::vector<std::uint32_t>;
    return slots;
}

int live = 0;

}  // namespace

int CountLiveObjects() { return live; }

std::vector<std::uint32_t>& Object::Generations() {
    static auto& generations = *new std::vector<std::uint32_t>;
    return generations;
}

Object::Object() {
    static int lastId = 0;
    ++live;
    _instanceId = ++lastId;
    if (auto& free = FreeSlots(); free.empty()) {
        _slot = static_cast<std::uint32_t>(Generations().size());
        Generations().push_back(1);
    } else {
        _slot = free.back();
        free.pop_back();
    }
    _generation = Generations()[_slot];
}

Object::~Object() {
    --live;
    Invalidate();
    FreeSlots().push_back(_slot);
}

void Object::Invalidate() {
    // The check limits this to one step per object: after 1 has become 2, the call from the
    // destructor changes nothing, and a `Ref` holding 1 reads null.
    if (!Destroyed()) ++Generations()[_slot];
}

}  // namespace engine
