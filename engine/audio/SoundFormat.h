#pragma once

/// What the mixer hands to the sound card: 16 bits, stereo.
inline constexpr int kSoundRate = 44100, kBytesPerSample = 4, kSoundBuffer = 1024;
