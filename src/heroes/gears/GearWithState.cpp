/*
 * Supplies a gear's initial values, in which missing messages are empty rather than null, and its
 * change stream.
 */
#include "heroes/gears/GearWithState.h"

#include "trov/assets/characters/common/characters.pb.h"

namespace heroes {

namespace {

template <class Message>
std::shared_ptr<const Message> None() {
    // This pointer owns nothing: it refers to the static default instance, so all empty values of
    // a type compare equal.
    return {std::shared_ptr<void>(), &Message::default_instance()};
}

}  // namespace

GearWithState::Values::Values()
    : Wearer(None<GearWithState::Wearer>()),
      Template(None<GearWithState::Template>()),
      LevelProfile(None<GearWithState::LevelProfile>()),
      BuffTemplates(None<BuffTemplatesContainer>()) {}

base::Observable<GearPtr> GearWithState::Changed() const {
    // The weak pointer keeps subscriptions from prolonging the gear's life; once it is gone, the
    // null is filtered out.
    return _changed.Select([weak = weak_from_this()](base::Unit) { return weak.lock(); })
        .WhereNotNull();
}

}  // namespace heroes
