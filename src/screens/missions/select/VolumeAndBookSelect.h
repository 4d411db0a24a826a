#pragma once

#include "screens/missions/select/Volume.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

/// The story's volumes side by side, in "volume-scroll-view". A book that is chosen is lifted out
/// of it, into "selected-book-holder".
class VolumeAndBookSelect final : public VisualElementWithSubscriptions {
public:
    std::function<void(const std::string& volumeId)> OnVolumeToggled;
    std::function<void(Book&)> OnBookSelected;

    /// Others than before come in one after the other.
    void SetData(VolumeList volumes);
    /// Opens and closes volumes as their data say, and scrolls to the one that is open.
    void UpdateData();
    /// `done` comes once all else is gone.
    void SelectBook(Book& book, std::function<void()> done);

protected:
    void Bind() override;

private:
    void Enter();
    void ScrollToVolume(float offset);

    toolkit::ScrollView* _scrollView = nullptr;
    VolumeList _data;
    std::vector<Volume*> _volumes;
    Animation _animEnter{*this}, _animSelect{*this}, _animScroll{*this};
};

}  // namespace ui
