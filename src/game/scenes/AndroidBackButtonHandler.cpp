#include "game/scenes/AndroidBackButtonHandler.h"

#include "base/Files.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "ui/foundation/screens/BackButtonManager.h"

namespace game {

void AndroidBackButtonHandler::OnEnable() {
    const auto json = base::ReadFileIfThere(engine::Device::Current().ContentPath /
                                            "input/InputSystemActions.json");
    if (!json) return;
    _actions = std::make_unique<engine::InputActionAsset>(*json, engine::World::Current().Input);
    auto* const map = _actions->FindMap("UI");
    auto* const back = map ? map->Find("Back") : nullptr;
    if (!back) return;
    back->Enabled = true;
    _backSub = back->Performed().Subscribe([] { ui::BackButtonManager::Get().TryGoBack(); });
}

void AndroidBackButtonHandler::OnDisable() {
    _backSub.End();
    _actions = nullptr;
}

}  // namespace game
