/*
 * Makes the film's object active before it plays, and stops playback before hiding it.
 */
#include "game/ui/common/UIVideoPlayerUnit.h"

void UIVideoPlayerUnit::Show()
{
	SetActive(true);
	kVideoPlayer->Play();
}

void UIVideoPlayerUnit::Hide()
{
	kVideoPlayer->Stop();
	SetActive(false);
}
