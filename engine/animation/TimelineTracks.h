#pragma once

/// The kinds of tracks that every timeline may have: animation, activation, audio, camera.
void EnterTimelineTracks();
