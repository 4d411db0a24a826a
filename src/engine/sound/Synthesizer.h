#pragma once

#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundText.h"

namespace engine {

/// Renders a sound from its description, with the same result each time. `take` ranges from 0 to
/// `Takes` - 1. Can be used on any thread.
SoundData RenderSound(const SoundText& text, int take = 0);

/// Returns the loudness in K-weighted decibels, either of the whole sound or of its loudest fifth
/// of a second.
float Loudness(const SoundData& sound, bool whole);

}  // namespace engine
