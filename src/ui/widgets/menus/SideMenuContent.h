#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// What a side menu shows for one of its items. The elements on its left and on its right come in
/// from their sides, one after the other.
class SideMenuContent : public TrovVisualElement {
public:
    std::vector<Element*> ContentLeft, ContentRight;  // filled by who derives from it
    /// Called at each step of the content's coming.
    std::function<void()> OnShowUpdate;

    bool GetIsShowing() const { return _isShowing; }
    /// Puts all where they come from.
    virtual void PreAnimationSetup();
    // Their sequences, so that others can go on after them.
    virtual MarbolenTween::Sequence Show(bool skipAnimation = false);
    virtual MarbolenTween::Sequence Hide(bool skipAnimation = false);
    /// With the context of the menu's item, where the menu has made the content.
    virtual void PopulateContent(const std::shared_ptr<VisualElementData>& context) {}

private:
    bool _isShowing = false;
    Animation _animShowHide{*this};
};

/// One whose data is a `T`.
template <class T>
class SideMenuContentOfType : public SideMenuContent {
public:
    T* SideMenuContentData() const { return dynamic_cast<T*>(OwnDataSource().get()); }

protected:
    bool OnVisualElementDataSourceChanged(const VisualElementDataPtr& data) final {
        SideMenuContent::OnVisualElementDataSourceChanged(data);
        return OnContentSourceChanged(dynamic_cast<T*>(data.get()));
    }
    /// `source` may be none. Returns whether the property callbacks are to run.
    virtual bool OnContentSourceChanged(T* source) { return true; }
};

}  // namespace ui
