#include "fight/effects/InkEffect.h"

namespace fight {

void InkEffect::SetRandomSeed(std::uint32_t seed) {
    if (!Book) return;
    _film = Book->Film(Effect, Strength, seed);
    if (SharedMaterials.empty()) SharedMaterials.push_back(Book->Look);
}

void InkEffect::Simulate(float seconds, bool restart, float) {
    _age = (restart ? 0 : _age) + seconds;
}

}  // namespace fight
