/*
 * Copies the template's node tree beneath the stage's node on creation, or throws without a
 * template.
 */
#include "fight/arenas/Stage.h"

#include "base/Exception.h"
#include "engine/core/Template.h"

namespace fight {

void Stage::OnCreate() {
    if (!Template) throw base::InvalidOperationError("The stage " + Name() + " has no template");
    engine::Instantiate(Template->Tree(), &SceneNode());
}

}  // namespace fight
