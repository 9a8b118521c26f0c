/// Shows a film for as long as the screen that owns it wants.
#pragma once

#include "engine/widget/VideoPlayer.h"
#include "game/screens/FUnit.h"

class UIVideoPlayerUnit : public FUnit
{
	FIELDS(UIVideoPlayerUnit, kVideoPlayer)

public:
	void Show();
	void Pause() { kVideoPlayer->Pause(); }
	void Hide();

private:
	VideoPlayer* kVideoPlayer = nullptr;
};
