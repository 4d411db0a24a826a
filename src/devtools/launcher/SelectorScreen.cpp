#include "devtools/launcher/SelectorScreen.h"

#include "engine/core/Node.h"
#include "engine/core/World.h"

namespace devtools {

SelectorScreen* SelectorScreen::Instance() {
    const auto* const node = engine::World::Current().FindWithTag(Tag);
    return node ? node->GetComponent<SelectorScreen>() : nullptr;
}

void SelectorScreen::OnStart() { _isReady = true; }

}  // namespace devtools
