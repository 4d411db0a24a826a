#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "toolkit/core/Element.h"
#include "ui/foundation/elements/DataSourceChangedBinding.h"

namespace ui {

enum class VisualElementEnvironment { Unknown, Editor, Runtime };

/// Who reveals an element that is concealed until revealed: the element itself at its first layout,
/// or its owner by calling `Reveal`.
enum class ElementRevealMode { Self, Orchestrated };
ENUM_NAMES(ElementRevealMode, Self, Orchestrated)

/// The base of the game's elements. Each time it is attached to a panel, it goes through
///
///     PreBind, Bind, OnAttach                             in the call that adds it, parents first
///     PreAwake, Awake, [callbacks], PostAwake, AnimateIn  at its first layout
///     OnDestroy, Dispose, OnDetach                        in the call that removes it
///
/// `Bind` looks up the element's parts and subscribes to events. Subscriptions in `Subs` end at
/// each detach. If the data source is a view-model, a change of a property calls the callback
/// registered for its name. All callbacks are also called at the first layout, and when the data
/// source is replaced. A hidden element has no layout; its callbacks are called once after the
/// attach, since they may make it visible.
///
/// If `Bind` throws, for example because the document lacks a part, the error is logged and the
/// element shows a placeholder.
class VisualElementWithSubscriptions : public toolkit::Element, public base::IWithSubscriptions {
public:
    VisualElementWithSubscriptions();

    void ClearSubscriptions() final { Subs.Clear(); }
    void AddSubscription(base::Subscription subscription) { Subs.Add(std::move(subscription)); }

    /// Replaces an earlier callback for the same property. Register callbacks in `Bind`: an element
    /// that has none when it is attached doesn't follow its data until the next attach.
    void RegisterPropertyChangeCallback(const std::string& property,
                                        std::function<void()> callback);
    void ClearPropertyChangeCallback(const std::string& property);
    /// Calls all callbacks in the order of their registration.
    void TriggerAllPropertyChangeCallbacks();
    /// Removes the element's data source and ends the subscription to it.
    void ReleaseDataSource();

    /// Shows a concealed element: immediately, or at its first layout if that is still to come.
    void Reveal();
    void Conceal();
    /// Calls `Awake` on an element that isn't in the tree yet, so that its owner can configure it.
    void ForceAwake() { Awake(); }

    VisualElementEnvironment Environment() const { return _environment; }
    bool IsInitialized() const { return _isInitialized; }
    bool IsAttached() const { return _isAttached; }
    bool IsBound() const { return _isBound; }
    bool IsRevealed() const { return _isRevealed; }
    bool ConcealUntilRevealed() const { return _concealUntilRevealed; }
    void SetConcealUntilRevealed(bool conceal);
    ElementRevealMode RevealMode() const { return _revealMode; }
    void SetRevealMode(ElementRevealMode mode) { _revealMode = mode; }
    /// Only stored, for the layout editor, as is `CurrentConfigureForEditorOption`.
    bool RevealInEditor = true;
    int CurrentConfigureForEditorOption = 0;

    /// Returns an id of this instance for logs.
    std::string Identifier() const;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

    static constexpr const char* ConcealedClass = "uicore-concealed";

protected:
    virtual void PreBind() {}
    virtual void Bind() {}
    virtual void OnAttach() {}
    virtual void PreAwake() {}
    virtual void Awake() {}
    virtual void PostAwake() {}
    /// Starts the entrance animation.
    virtual void AnimateIn() {}
    virtual void OnDestroy() {}
    /// Releases resources at each detach. Overrides must call the base.
    virtual void Dispose() { ClearSubscriptions(); }
    virtual void OnDetach() {}

    virtual void SetupPropertyChanges();
    virtual void TearDownPropertyChanges();
    virtual void PreVisualElementDataSourceChanged(const VisualElementDataPtr& previous,
                                                   const VisualElementDataPtr& next) {}
    /// Returns whether to call the property callbacks.
    virtual bool OnVisualElementDataSourceChanged(const VisualElementDataPtr& data) { return true; }

    /// Registers a callback that takes the element's own data as a `T&`, or no arguments. One that
    /// takes the data is called only while there is some.
    template <class T, class F>
    void RegisterTypedCallback(const std::string& property, F callback) {
        if constexpr (std::is_invocable_v<F&, T&>) {
            RegisterPropertyChangeCallback(
                property, [this, callback = std::move(callback)]() mutable {
                    if (T* data = dynamic_cast<T*>(OwnDataSource().get())) callback(*data);
                });
        } else {
            RegisterPropertyChangeCallback(property, std::function<void()>(std::move(callback)));
        }
    }

    /// Used by typed elements whose data is an `ItemVisualElementData`. They set the element's
    /// style classes according to the item.
    void RegisterItemCallbacks();
    void ChangeItem(VisualElementData* next);

    /// For elements that initialize themselves before their first layout.
    void SetInitialized(bool initialized) { _isInitialized = initialized; }

private:
    void Attached();
    void FirstLaidOut();
    void FollowUnseen();
    void Detached();
    void RevealNow();
    VisualElementDataPtr OwnData() const;
    void SubscribeTo(const VisualElementDataPtr& source);

    VisualElementEnvironment _environment = VisualElementEnvironment::Unknown;
    ElementRevealMode _revealMode = ElementRevealMode::Self;
    bool _isInitialized = false, _isAttached = false, _isBound = false, _isRevealed = false;
    bool _revealRequested = false;
    bool _concealUntilRevealed = false;
    std::string _itemClass;  // the class that the current item has added
    std::vector<std::pair<std::string, std::function<void()>>> _propertyCallbacks;
    VisualElementDataPtr _subscribedSource;
    std::shared_ptr<DataSourceChangedBinding> _dataSourceBinding;
    toolkit::ItemPtr _unseen;
    toolkit::ElementPtr _placeholder;  // shown if `Bind` has failed
    base::Subscription _propertyChanges;
    base::Subscription _firstLayout;

protected:
    base::DisposableCollection Subs;
};

}  // namespace ui
