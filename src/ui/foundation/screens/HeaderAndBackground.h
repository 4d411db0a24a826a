#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The header above all screens, which shows the player where they are. The game derives its own
/// header from this class and implements the states.
class Header : public VisualElementWithSubscriptions {
public:
    /// Does nothing if the header is in that state already.
    virtual void SetState(const HeaderDataPtr& data);

    const std::string& CurState() const { return _curState; }
    const HeaderDataPtr& CurHeaderData() const { return _curHeaderData; }

protected:
    std::string _curState = HeaderState::HIDDEN;
    HeaderDataPtr _curHeaderData;
};

/// The background behind all screens. The game derives its own background from this class and
/// implements the types.
class Background : public VisualElementWithSubscriptions {
public:
    virtual void SetState(const std::string& state) { _curState = state; }
    /// `direction` is the direction of the transition from one type to the next.
    virtual void SetType(const std::string& type,
                         ScreenDirection direction = ScreenDirection::Forward) {
        _curType = type;
    }

    /// Returns true if the background completely hides the scene behind the interface.
    virtual bool CoversScene() const { return false; }

    const std::string& CurState() const { return _curState; }
    const std::string& CurType() const { return _curType; }

protected:
    std::string _curState = BackgroundState::HIDDEN;
    std::string _curType = BackgroundType::DEFAULT;
};

}  // namespace ui
