#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The element above all screens that tells where the player is. The game's header derives from it
/// and shows the states.
class Header : public VisualElementWithSubscriptions {
public:
    /// Data with the state that it has already is ignored.
    virtual void SetState(const HeaderDataPtr& data);

    const std::string& CurState() const { return _curState; }
    const HeaderDataPtr& CurHeaderData() const { return _curHeaderData; }

protected:
    std::string _curState = HeaderState::HIDDEN;
    HeaderDataPtr _curHeaderData;
};

/// The element behind all screens. The game's background derives from it and shows the types.
class Background : public VisualElementWithSubscriptions {
public:
    virtual void SetState(const std::string& state) { _curState = state; }
    /// The direction is for the change from one type to the next.
    virtual void SetType(const std::string& type,
                         ScreenDirection direction = ScreenDirection::Forward) {
        _curType = type;
    }

    /// Whether it leaves nothing to see of the scene behind the interface.
    virtual bool CoversScene() const { return false; }

    const std::string& CurState() const { return _curState; }
    const std::string& CurType() const { return _curType; }

protected:
    std::string _curState = BackgroundState::HIDDEN;
    std::string _curType = BackgroundType::DEFAULT;
};

}  // namespace ui
