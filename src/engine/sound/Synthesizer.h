#pragma once

#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundText.h"

namespace engine {

/// Makes a sound of its text; the same one each time. `take` counts from 0 to `Takes` - 1. It
/// keeps nothing, so any thread may call it.
SoundData RenderSound(const SoundText& text, int take = 0);

/// K-weighted decibels: of the loudest fifth of a second, or of the whole sound.
float Loudness(const SoundData& sound, bool whole);

}  // namespace engine
