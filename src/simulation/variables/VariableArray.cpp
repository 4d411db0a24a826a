/*
 * Creates and reads variable arrays, where the array pointer names an entity and the list lives in
 * a component of it. Creation runs through CreateUnparented, and ownership is a separate step that
 * can be repeated later.
 */
#include "simulation/variables/VariableArray.h"

#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/VariableComponents.h"

namespace simulation::VariableArray {

VariableArrayPtr Create(Frame& f, EntityRef owner) {
    const VariableArrayPtr array = CreateUnparented(f);
    SetOwner(f, array, owner);
    return array;
}

void SetOwner(Frame& f, VariableArrayPtr array, EntityRef owner) {
    f.Set(array.ContainerEntity, ChildComponent{.Owner = owner});
}

VariableArrayPtr CreateUnparented(Frame& f) {
    const EntityRef entity = EntityUtils::Create(f);
    f.Allocate(f.Add<VariableArrayComponent>(entity).Variables);
    return {entity};
}

// The null owner still sets a ChildComponent, unlike CreateUnparented, and HandlePointerVariables
// may later replace it with a real owner.
VariableArrayPtr CreateTemporary(Frame& f) { return Create(f, {}); }

VariableArrayPtr UnparentedFrom(Frame& f, QHashSetPtr<AssetRef<Tag>> tags) {
    const VariableArrayPtr array = CreateUnparented(f);
    const QList<TrovVariable> list = Resolve(f, array);
    for (const AssetRef<Tag> tag : f.Resolve(tags)) list.Add(tag);
    return array;
}

// Returns a handle to the list, so adding to the result changes the array itself.
QList<TrovVariable> Resolve(const Frame& f, VariableArrayPtr array) {
    const auto* component = f.TryGet<VariableArrayComponent>(array.ContainerEntity);
    return f.Resolve(component ? component->Variables : QListPtr<TrovVariable>());
}

}  // namespace simulation::VariableArray
