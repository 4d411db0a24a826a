/*
 * Drives an element through binding, first layout and removal, and keeps its property callbacks in
 * step with its view-model. Attaching binds the parts and sets a binding that watches the data
 * source; the first layout awakes the element, runs the callbacks and may reveal it; detaching
 * undoes this, so that the next attach starts anew. There is one property subscription at a time,
 * and `SubscribeTo` moves it whenever the source changes. The flags for bound, initialized and
 * revealed decide which steps still apply.
 */
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

namespace {
constexpr std::string_view BindingId = "dataSource";
}

VisualElementWithSubscriptions::VisualElementWithSubscriptions() {
    // These two aren't in `Subs`, which is cleared at each detach, because they must still work at
    // the next attach.
    On<toolkit::AttachEvent>([this](auto&) { Attached(); }).Keep();
    On<toolkit::DetachEvent>([this](auto&) { Detached(); }).Keep();
}

void VisualElementWithSubscriptions::Attached() {
    _environment = VisualElementEnvironment::Runtime;
    try {
        if (!_isBound) {
            PreBind();
            Bind();
            _isBound = true;
        }
        // Must follow `Bind`, since it does nothing while no callback is registered.
        SetupPropertyChanges();
        OnAttach();
    } catch (...) {
        const std::string what = toolkit::TypeOf(*this).Text() + " '" + Name() +
                                 "': " + base::MessageOf(std::current_exception());
        engine::Log::Error(what);
        // Also undoes the flag if `OnAttach` threw after a successful `Bind`. `Detached` then
        // takes its short path, and the next attach binds again. Returning early means that
        // `Awake` isn't called at a first layout.
        _isBound = false;
        _isAttached = true;
        AddPart(_placeholder = toolkit::MakePlaceholder(what));
        return;
    }
    _isAttached = true;
    _firstLayout = On<toolkit::GeometryEvent>([this](auto&) { FirstLaidOut(); });
    if (_propertyCallbacks.empty()) return;
    if (!_unseen) _unseen = Schedule([this](auto) { FollowUnseen(); });
    _unseen->ExecuteLater(0);
}

void VisualElementWithSubscriptions::FollowUnseen() {
    // An element that is laid out gets its callbacks from `FirstLaidOut`. For a hidden one they
    // run here before `Awake`, and again at the first layout if they make it visible, so they must
    // cope with both.
    if (_isInitialized || ResolvedStyle().Display != toolkit::Display::None) return;
    if (OnVisualElementDataSourceChanged(OwnData())) TriggerAllPropertyChangeCallbacks();
}

void VisualElementWithSubscriptions::FirstLaidOut() {
    PreAwake();
    Awake();
    // Set only after `Awake`, so a `Reveal` called there is just noted and carried out once at the
    // end of this function.
    _isInitialized = true;
    // Geometry events recur with later layout changes, but the steps here belong to the first one
    // only.
    _firstLayout.End();
    if (OnVisualElementDataSourceChanged(OwnData())) TriggerAllPropertyChangeCallbacks();
    PostAwake();
    if (_revealMode == ElementRevealMode::Self || _revealRequested) RevealNow();
}

void VisualElementWithSubscriptions::Detached() {
    // An element removed before its first layout must not awake afterwards. Property changes are
    // cut off next, so nothing that `OnDestroy` does to the data reaches the callbacks.
    _firstLayout.End();
    TearDownPropertyChanges();
    if (_isBound) {
        OnDestroy();
        _isInitialized = false;
        Dispose();
        OnDetach();
    } else {  // skip the functions that may rely on missing parts
        ClearSubscriptions();
        if (_placeholder) _placeholder->RemoveFromHierarchy();
    }
    _isAttached = _isBound = false;
    // Also forgets an earlier `Reveal`, so an orchestrated element needs a new call after each
    // attach.
    Conceal();
}

VisualElementDataPtr VisualElementWithSubscriptions::OwnData() const {
    return std::dynamic_pointer_cast<VisualElementData>(OwnDataSource());
}

void VisualElementWithSubscriptions::SetupPropertyChanges() {
    if (_propertyCallbacks.empty()) return;
    _dataSourceBinding = std::make_shared<DataSourceChangedBinding>(
        OwnData(), [this](const auto& source) { SubscribeTo(source); },
        [this](const auto& previous, const auto& next) {
            // Subscribing before the hooks run means that changes they make to the new data are
            // already followed.
            SubscribeTo(next);
            PreVisualElementDataSourceChanged(previous, next);
            if (OnVisualElementDataSourceChanged(next)) TriggerAllPropertyChangeCallbacks();
        });
    SetBinding(BindingId, _dataSourceBinding);
}

void VisualElementWithSubscriptions::TearDownPropertyChanges() {
    SubscribeTo(nullptr);
    if (!_dataSourceBinding) return;
    _dataSourceBinding->ClearCachedSource();
    _dataSourceBinding = nullptr;
    SetBinding(BindingId, nullptr);
}

void VisualElementWithSubscriptions::SubscribeTo(const VisualElementDataPtr& source) {
    // Several paths may report the same source; this keeps them from renewing the subscription.
    // Passing null just ends it.
    if (source == _subscribedSource) return;
    _propertyChanges.End();
    _subscribedSource = source;
    if (!source) return;
    _propertyChanges = source->OnPropertyChanged([this](auto&, std::string_view name) {
        const auto known =
            std::find_if(_propertyCallbacks.begin(), _propertyCallbacks.end(),
                         [&](const auto& callback) { return callback.first == name; });
        if (known == _propertyCallbacks.end()) return;
        const auto callback = known->second;  // copied, since it may register others
        callback();
    });
}

void VisualElementWithSubscriptions::ReleaseDataSource() {
    // This copy keeps the old source alive for the hook below, after `SubscribeTo` has dropped the
    // member's reference.
    const VisualElementDataPtr previous = _subscribedSource;
    SubscribeTo(nullptr);
    if (_dataSourceBinding) _dataSourceBinding->ClearCachedSource();
    SetDataSource(nullptr);
    PreVisualElementDataSourceChanged(previous, nullptr);
}

void VisualElementWithSubscriptions::RegisterPropertyChangeCallback(
    const std::string& property, std::function<void()> callback) {
    // A replaced callback keeps its place in the order in which all callbacks are called.
    for (auto& [name, known] : _propertyCallbacks) {
        if (name == property) {
            known = std::move(callback);
            return;
        }
    }
    _propertyCallbacks.emplace_back(property, std::move(callback));
}

void VisualElementWithSubscriptions::ClearPropertyChangeCallback(const std::string& property) {
    std::erase_if(_propertyCallbacks, [&](const auto& known) { return known.first == property; });
}

void VisualElementWithSubscriptions::TriggerAllPropertyChangeCallbacks() {
    // Works on a copy because a callback may register or clear others. Such changes take effect in
    // the next round: a callback cleared during this one is still called.
    const auto callbacks = _propertyCallbacks;
    for (const auto& [name, callback] : callbacks) callback();
}

void VisualElementWithSubscriptions::Reveal() {
    _revealRequested = true;
    if (_isInitialized) RevealNow();
}

void VisualElementWithSubscriptions::RevealNow() {
    _isRevealed = true;
    RemoveClass(ConcealedClass);
    AnimateIn();
}

void VisualElementWithSubscriptions::Conceal() {
    _isRevealed = _revealRequested = false;
    if (_concealUntilRevealed) AddClass(ConcealedClass);
}

void VisualElementWithSubscriptions::SetConcealUntilRevealed(bool conceal) {
    _concealUntilRevealed = conceal;
    // Turning this on for an element already revealed leaves it visible until the next `Conceal`.
    EnableClass(ConcealedClass, conceal && !_isRevealed);
}

std::string VisualElementWithSubscriptions::Identifier() const {
    // The shift drops the last hexadecimal digit of the address and the cast keeps 32 bits:
    // 0x7F12345670 becomes "F1234567". Another instance may get the same id once this one is
    // destroyed.
    return base::CompositeFormat("{0:X8}",
                                 static_cast<uint32_t>(reinterpret_cast<uintptr_t>(this) >> 4));
}

void VisualElementWithSubscriptions::DeclareAttributes(toolkit::Attributes& attributes) const {
    Element::DeclareAttributes(attributes);
    attributes.Add("conceal-until-revealed",
                   &VisualElementWithSubscriptions::SetConcealUntilRevealed);
    attributes.Add("reveal-mode", &VisualElementWithSubscriptions::SetRevealMode);
    attributes.Add<bool>("reveal-in-editor", [](Element& element, bool reveal) {
        static_cast<VisualElementWithSubscriptions&>(element).RevealInEditor = reveal;
    });
}

void VisualElementWithSubscriptions::RegisterItemCallbacks() {
    const auto on = [this](const char* property, auto apply) {
        RegisterPropertyChangeCallback(property, [this, apply] {
            // The item is looked up at each call, so the callback follows a replaced data source.
            // Without an item the classes stay as they are.
            if (const auto* item = dynamic_cast<ItemVisualElementData*>(OwnDataSource().get())) {
                apply(*item);
            }
        });
    };
    on("IsItemSelected",
       [this](const auto& item) { EnableClass("item--selected", item.IsItemSelected()); });
    on("IsItemDisabled",
       [this](const auto& item) { EnableClass("item--disabled", item.IsItemDisabled()); });
    on("ItemClassName",
       [this](const auto& item) { ReplaceClass(this, _itemClass, item.ItemClassName()); });
}

void VisualElementWithSubscriptions::ChangeItem(VisualElementData* next) {
    // The old item's class goes right away; the new one comes with the "ItemClassName" callback.
    // The cast of a null `next` fails, so losing the data only removes the class.
    ReplaceClass(this, _itemClass, "");
    if (auto* computing = dynamic_cast<VisualElementDataWithComputedProperties*>(next)) {
        // Runs before the property callbacks of a replaced source, so that they read computed
        // values that are up to date.
        computing->UpdateComputedProperties();
    }
}

}  // namespace ui
