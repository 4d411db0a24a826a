/*
 * Builds a gear from a few plain values, in the form in which the widgets read it: a template with
 * socket tag and rarity, and the current values with name, icon and level.
 */
#include "ui/widgets/gears/GearTesting.h"

#include "platform/assets/Any.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

heroes::GearPtr MakeRune(const char* name, const char* socket, Rarity rarity, int level,
                         const char* icon) {
    heroes::GearWithState::Template gear;
    gear.set_socket_tag(socket);
    // Without a rarity, the template gets no presentable at all.
    if (rarity != Rarity::Unspecified) {
        zek::assets::presentables::common::presentables::RarityPresentable presentable;
        presentable.set_rarity(static_cast<int>(rarity));
        *gear.mutable_presentables()->add_sources()->mutable_data() =
            zek::assets::proto2any::common::Pack(presentable);
    }
    heroes::GearWithState::Values values;
    values.Template = std::make_shared<const decltype(gear)>(gear);
    values.Presentable = {.Name = name, .Icon = icon};
    values.LevelXP.Level = level;
    return std::make_shared<const heroes::GearWithState>(
        name, std::make_shared<const heroes::GearWithState::Values>(values));
}

}  // namespace ui
