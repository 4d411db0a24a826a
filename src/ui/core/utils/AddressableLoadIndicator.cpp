/*
 * Swaps an empty placeholder node for an asset loaded by key. `OnStart` checks the setup, shows
 * and places the loader if there is a document, then starts one of two asynchronous loads. Each
 * callback works on the parent node and ends by destroying the indicator, directly or along with
 * the placeholder, so the loader disappears whether or not the load succeeded.
 */
#include "ui/core/utils/AddressableLoadIndicator.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Node.h"
#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/graphics/Renderer.h"
#include "ui/core/utils/Loaders.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/Utils.h"

namespace ui {

void AddressableLoadIndicator::OnStart() {
    if (!CheckSetupIsCorrect()) return;
    auto* const document = SceneNode().GetComponent<UIDocument>();
    if (document) {
        document->SetEnabled(true);
        AdjustAndPositionLoadingIndicator(*document);
    }
    // The callbacks hold this reference rather than `this`, because the node may be destroyed
    // before the load ends; they check it before touching the scene.
    const engine::Ref<AddressableLoadIndicator> self = this;
    auto& assets = engine::AddressableManager::Instance();
    // The assets are never released, since the nodes created from them use them.
    if (assetIsSprite) {
        assets.LoadAssetAsync<engine::Sprite>(AddressableKey, [self](engine::Sprite* loaded) {
            if (!self) return;
            engine::Node& placeholder = *self->SceneNode().Parent();
            if (loaded) placeholder.AddComponent<engine::SpriteRenderer>().Sprite = loaded;
            // Also runs after a failed load, so the loader goes away and the placeholder stays
            // without a sprite.
            engine::Destroy(self->SceneNode());
        });
        return;
    }
    assets.LoadAssetAsync<engine::NodeAsset>(AddressableKey, [self](engine::NodeAsset* loaded) {
        if (!self) return;
        engine::Node& placeholder = *self->SceneNode().Parent();
        if (!loaded) return engine::Destroy(self->SceneNode());
        // The new node becomes a sibling of the placeholder, not its child, since the placeholder
        // is about to be destroyed. Its transform has to be copied before that. Destroying the
        // placeholder also removes this indicator, which is its child.
        engine::Node& node = engine::Instantiate(loaded->Tree(), placeholder.Parent());
        node.SetPosition(placeholder.Position());
        node.SetRotation(placeholder.Rotation());
        node.SetLocalScale(placeholder.LocalScale());
        engine::Destroy(placeholder);
    });
}

bool AddressableLoadIndicator::CheckSetupIsCorrect() const {
    const engine::Node* const parent = SceneNode().Parent();
    if (!parent) {
        engine::Log::Error("This loading indicator has no parent.");
        return false;
    }
    // Doesn't return yet, so that an empty key and unwanted components are reported in the same
    // run.
    if (AddressableKey.empty()) {
        engine::Log::Error("Provided reference key for the loading indicator attatched to '" +
                           parent->Name() + "' is invalid!");
    }
    // The placeholder must carry no components, because a loaded template replaces the whole node
    // and they would be lost with it.
    for (const auto& component : parent->Components()) {
        engine::Log::Error("Please remove the " + std::string(component->Class().Name) +
                           " component from the '" + parent->Name() + "' Scene Node.");
    }
    return !AddressableKey.empty() && parent->Components().empty();
}

void AddressableLoadIndicator::AdjustAndPositionLoadingIndicator(const UIDocument& document) const {
    auto* const loader = document.Root() ? document.Root()->Q<HeroLoader>() : nullptr;
    if (!loader) return;
    const auto size = static_cast<float>(LoadIndicatorSizeInPixels);
    const toolkit::Vector2 place =
        Utils::TransformToScreenPoint(*SceneNode().Parent(), document.PanelSettings.Reference);
    toolkit::Style& style = loader->InlineStyle();
    const toolkit::Origin origin = style.TransformOrigin();
    style.SetPosition(toolkit::Position::Absolute);
    style.SetWidth(size);
    style.SetHeight(size);
    // Puts the loader's transform origin, not its corner, on the projected point. With a size of
    // 100, an origin of 50%, a point at x = 400 and an offset of 10, left is 400 - 50 + 10 = 360.
    // The vertical value is a distance from the bottom, so a positive y offset moves the loader
    // up.
    style.SetLeft(place.x - origin.x.Of(size) + OptionalOffsetInPixels.x);
    style.SetBottom(place.y - origin.y.Of(size) + OptionalOffsetInPixels.y);
}

}  // namespace ui
