#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// The content that a side menu shows for one of its items. Elements on the left and right slide in
/// from their side, one after the other.
class SideMenuContent : public TrovVisualElement {
public:
    std::vector<Element*> ContentLeft, ContentRight;  // filled by derived classes
    /// Called at each step of the opening animation.
    std::function<void()> OnShowUpdate;

    bool GetIsShowing() const { return _isShowing; }
    /// Moves all elements to where the opening animation starts.
    virtual void PreAnimationSetup();
    // These return their animation, so that callers can continue after it.
    virtual MarbolenTween::Sequence Show(bool skipAnimation = false);
    virtual MarbolenTween::Sequence Hide(bool skipAnimation = false);
    /// Called with the context of the menu item, if the menu has created the content.
    virtual void PopulateContent(const std::shared_ptr<VisualElementData>& context) {}

private:
    bool _isShowing = false;
    Animation _animShowHide{*this};
};

/// Content whose data is of type `T`.
template <class T>
class SideMenuContentOfType : public SideMenuContent {
public:
    T* SideMenuContentData() const { return dynamic_cast<T*>(OwnDataSource().get()); }

protected:
    bool OnVisualElementDataSourceChanged(const VisualElementDataPtr& data) final {
        SideMenuContent::OnVisualElementDataSourceChanged(data);
        return OnContentSourceChanged(dynamic_cast<T*>(data.get()));
    }
    /// `source` may be null. Returns whether to run the property callbacks.
    virtual bool OnContentSourceChanged(T* source) { return true; }
};

}  // namespace ui
