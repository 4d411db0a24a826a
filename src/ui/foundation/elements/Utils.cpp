/*
 * Serves several small needs of the interface: switching pointer picking in element trees,
 * projecting world positions, loading assets synchronously, cleaning text for display, and three
 * scene components. The asset loaders share `KeptAssets` of the current UserInterface, so a key
 * loaded once is answered from there. UIMultiClickDelay and ConstantPixelPanelScaler work on the
 * UIDocument of their own node and do nothing without one.
 */
#include "ui/foundation/elements/Utils.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/Camera.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/WhileAlive.h"

using toolkit::Element;
using toolkit::Picking;

namespace ui {

namespace {

// Sets picking for all descendants, and for the element itself only if `includeRoot` is set. The
// recursion passes true, because a child is never the root of the call.
template <class PickingOf>
void SetPicking(Element* element, bool includeRoot, PickingOf pickingOf) {
    if (!element) return;
    if (includeRoot) element->SetPicking(pickingOf(*element));
    for (const auto& child : element->Children()) SetPicking(child.get(), true, pickingOf);
}

constexpr float StageWidth = 1900;

bool IsStripped(char32_t c) {
    return (c >= 0x1F3FB && c <= 0x1F3FF) ||  // skin tones
           (c >= 0x200B && c <= 0x200F) || c == 0x2060 || c == 0xFEFF ||
           (c >= 0xFE00 && c <= 0xFE0F) ||  // variation selectors
           c == 0x20E3 || c == 0x2194 || c == 0x2640 || c == 0x2642;
}

}  // namespace

void Utils::IgnoreDownTheHierarchy(Element* element, bool includeRoot) {
    SetPicking(element, includeRoot, [](auto&) { return Picking::Ignore; });
}

void Utils::PositionDownTheHierarchy(Element* element, bool includeRoot) {
    SetPicking(element, includeRoot, [](auto&) { return Picking::Position; });
}

void Utils::IgnoreDownTheHierarchyExcept(Element* element, const std::string& exception,
                                         bool includeRoot) {
    if (!element) return;
    // The exception isn't inherited: elements inside it ignore pointers unless they bear the name
    // too.
    SetPicking(element, includeRoot || element->Name() == exception, [&](const Element& e) {
        return e.Name() == exception ? Picking::Position : Picking::Ignore;
    });
}

void Utils::TransferStylesFromTemplate(const Element& from, Element& to) {
    for (const toolkit::StyleSheetPtr& sheet : from.StyleSheets()) to.AddStyleSheet(sheet);
}

toolkit::Vector2 Utils::TransformToScreenPoint(const engine::Node& node,
                                               toolkit::Vector2 reference) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const engine::Vector3 seen = camera->WorldToViewport(node.Position());
    // Viewport coordinates run from 0 to 1 across the view, so 0.5, 0.25 with a reference of 1000
    // x 800 gives 500, 200.
    return {seen.x * reference.x, seen.y * reference.y};
}

bool Utils::AddressableResourceExists(const std::string& key) {
    return engine::AssetSystem::Current().Catalog().Keys().contains(key);
}

engine::Object* Utils::detail::LoadKept(const std::string& key) {
    auto& kept = UserInterface::Current().KeptAssets;
    if (const auto known = kept.find(key); known != kept.end()) {
        return known->second.Handle().Result();
    }
    if (!AddressableResourceExists(key)) {
        engine::Log::Warning("UIBase.Utils|| Addressable doesn't exist for key:: " + key +
                             " ... nothing loaded.");
        return nullptr;
    }
    auto loaded = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::Object>(key);
    loaded.Handle().Wait();
    // Read before `loaded` is moved into the map, whose entry then keeps the asset in memory. A
    // failure isn't kept, so the next call for that key tries again.
    engine::Object* const asset = loaded.Handle().Result();
    if (asset) {
        kept[key] = std::move(loaded);
    } else {
        engine::Log::Error("UIBase.Utils|| Failed to Load Addressable Asset with key: " + key);
    }
    return asset;
}

toolkit::TemplatePtr Utils::LoadAddressableVisualAssetTreeSync(const std::string& key) {
    // The load serves to check the key and to keep the document in memory; the template itself
    // comes from Documents().
    return LoadAddresableResourceSync<engine::LayoutDocument>(key)
               ? UserInterface::Current().Documents().Layout(key)
               : nullptr;
}

std::string EmojiGlyphFix::PrepareForDisplay(const std::string& text) {
    std::string kept;
    kept.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const auto lead = static_cast<unsigned char>(text[i]);
        // Derives the length of a UTF-8 sequence from its first byte. The limit to the remaining
        // bytes prevents reading past the end of a truncated text. Stray continuation bytes count
        // as length 1 and are kept.
        const size_t size = std::min<size_t>(lead < 0xC0   ? 1
                                             : lead < 0xE0 ? 2
                                             : lead < 0xF0 ? 3
                                                           : 4,
                                             text.size() - i);
        // The mask removes the length bits. For the bytes EF B8 8F, size is 3 and the mask 0x0F,
        // so c becomes 0xF, 0x3F8 and then 0xFE0F, which is stripped as a variation selector.
        char32_t c = size == 1 ? lead : lead & (0x7F >> size);
        for (size_t j = 1; j < size; ++j) c = c << 6 | (text[i + j] & 0x3F);
        if (!IsStripped(c)) kept.append(text, i, size);
        i += size;
    }
    return kept;
}

void UIMultiClickDelay::OnStart() {
    const auto* document = SceneNode().GetComponent<UIDocument>();
    if (!document || !document->Root()) return;
    _clicks = document->Root()->On<toolkit::ClickEvent>([this](toolkit::ClickEvent& click) {
        if (!click.Target()->HasClass("ignore-multi-click")) return;
        click.Target()->SetPicking(Picking::Ignore);
        // The cast precedes the division, since 500 / 1000 in integers would be 0 instead of 0.5
        // seconds.
        Invoke(WhileAlive(*click.Target(),
                          [element = click.Target()] { element->SetPicking(Picking::Position); }),
               static_cast<float>(multiClickDelayMs) / 1000);
    });
}

void ConstantPixelPanelScaler::OnEnable() {
    _initialScale = static_cast<float>(engine::Device::Current().ScreenWidth);
    Apply();
}

void ConstantPixelPanelScaler::OnFocus(bool focused) {
    if (focused) Apply();
}

// Uses the width stored by OnEnable, also on focus. A width of 3800 gives the scale 3800 / 1900 =
// 2. The settings are copied and written back so that the others keep their values.
void ConstantPixelPanelScaler::Apply() const {
    const auto* document = SceneNode().GetComponent<UIDocument>();
    if (!document) return;
    toolkit::PanelSettings settings = document->Panel().Settings();
    settings.FixedScale = _initialScale / StageWidth;
    document->Panel().SetSettings(settings);
}

void DontDestroyThisOnLoad::OnCreate() { engine::World::Current().KeepAcrossLoads(SceneNode()); }

}  // namespace ui
