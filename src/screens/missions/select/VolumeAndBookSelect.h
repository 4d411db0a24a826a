#pragma once

#include "screens/missions/select/Volume.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

/// Shows the volumes of the story side by side in "volume-scroll-view". A selected book is moved to
/// "selected-book-holder".
class VolumeAndBookSelect final : public VisualElementWithSubscriptions {
public:
    std::function<void(const std::string& volumeId)> OnVolumeToggled;
    std::function<void(Book&)> OnBookSelected;

    /// If the volumes have changed, the new ones appear one after the other.
    void SetData(VolumeList volumes);
    /// Opens and closes the volumes according to their data, and scrolls to the open one.
    void UpdateData();
    /// Calls `done` once everything else has disappeared.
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
