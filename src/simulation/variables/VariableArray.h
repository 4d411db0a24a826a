#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/AssetClasses.h"
#include "simulation/model/TrovVariable.h"

/// Operations on arrays of variables. Each array is an entity with a list; one that has a
/// `ChildComponent` is owned and goes with its owner.
namespace simulation::VariableArray {

VariableArrayPtr Create(Frame& f, EntityRef owner);
/// Belongs to nobody until somebody stores it; it must not be forgotten.
VariableArrayPtr CreateUnparented(Frame& f);
/// Goes at the end of the tick unless somebody stores it.
VariableArrayPtr CreateTemporary(Frame& f);
void SetOwner(Frame& f, VariableArrayPtr array, EntityRef owner);
/// An unowned array of the tags, in the set's order.
VariableArrayPtr UnparentedFrom(Frame& f, QHashSetPtr<AssetRef<Tag>> tags);

/// Empty for an array that isn't there.
QList<TrovVariable> Resolve(const Frame& f, VariableArrayPtr array);

}  // namespace simulation::VariableArray
