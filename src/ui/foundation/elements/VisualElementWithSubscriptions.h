#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "toolkit/core/Element.h"
#include "ui/foundation/elements/DataSourceChangedBinding.h"

namespace ui {

enum class VisualElementEnvironment { Unknown, Editor, Runtime };

/// Who shows an element that is concealed until it is revealed: itself at its first layout, or its
/// owner by `Reveal`.
enum class ElementRevealMode { Self, Orchestrated };
ENUM_NAMES(ElementRevealMode, Self, Orchestrated)

/// The base of the game's elements. From one attach to the next detach it goes through
///
///     PreBind, Bind, OnAttach                 in the call that adds it, parents first
///     PreAwake, Awake, [callbacks], PostAwake, AnimateIn    at its first layout
///     OnDestroy, Dispose, OnDetach            in the call that removes it
///
/// `Bind` finds the parts and subscribes, into `Subs`, which ends at each detach. Where the data
/// source is a view-model, a change of a property calls what was registered for its name; all such
/// callbacks run at the first layout and when the source becomes another one. An element that is
/// hidden has no layout: there they run once after the attach, since its data may want it shown.
///
/// An element whose `Bind` fails, as when a part is missing in its document, is logged and shows a
/// placeholder.
class VisualElementWithSubscriptions : public toolkit::Element, public base::IWithSubscriptions {
public:
    VisualElementWithSubscriptions();

    void ClearSubscriptions() final { Subs.Clear(); }
    void AddSubscription(base::Subscription subscription) { Subs.Add(std::move(subscription)); }

    /// Replaces an earlier callback for the property. Those registered after `OnAttach` hear of
    /// changes from the next attach on.
    void RegisterPropertyChangeCallback(const std::string& property,
                                        std::function<void()> callback);
    void ClearPropertyChangeCallback(const std::string& property);
    /// In the order of their registration.
    void TriggerAllPropertyChangeCallbacks();
    /// Takes the element off its data.
    void ReleaseDataSource();

    /// At once, or at the first layout.
    void Reveal();
    void Conceal();
    /// Wakes an element that isn't in the tree yet, so that its owner can configure it.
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
    /// For the layout editor, as `CurrentConfigureForEditorOption`: only kept here.
    bool RevealInEditor = true;
    int CurrentConfigureForEditorOption = 0;

    /// Names it in logs.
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
    /// Overridden to release more; calls the base's.
    virtual void Dispose() { ClearSubscriptions(); }
    virtual void OnDetach() {}

    virtual void SetupPropertyChanges();
    virtual void TearDownPropertyChanges();
    virtual void PreVisualElementDataSourceChanged(const VisualElementDataPtr& previous,
                                                   const VisualElementDataPtr& next) {}
    /// Whether the property callbacks are to run.
    virtual bool OnVisualElementDataSourceChanged(const VisualElementDataPtr& data) { return true; }

    /// The callback takes the element's own data as a `T`, or nothing. One that takes it runs only
    /// while there is some.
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

    /// What typed elements do for the data of items.
    void RegisterItemCallbacks();
    void ChangeItem(VisualElementData* previous, VisualElementData* next);

    /// For those that initialise early.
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
    std::vector<std::pair<std::string, std::function<void()>>> _propertyCallbacks;
    VisualElementDataPtr _subscribedSource;
    std::shared_ptr<DataSourceChangedBinding> _dataSourceBinding;
    toolkit::ItemPtr _unseen;
    toolkit::ElementPtr _placeholder;  // shown where it couldn't be bound
    base::Subscription _propertyChanges;
    base::Subscription _firstLayout;

protected:
    base::DisposableCollection Subs;
};

}  // namespace ui
