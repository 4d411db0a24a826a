/*
 * Appends an effect's own tags to those that a new instance already carries.
 */
#include "simulation/fight/effects/EffectData.h"

namespace simulation {

void EffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    const auto tags = f.Resolve(instance.Tags);
    for (const AssetRef<Tag> tag : Tags.Values) tags.Add(tag);
}

}  // namespace simulation
