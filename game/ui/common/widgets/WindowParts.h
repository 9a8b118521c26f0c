/// Parts of windows that templates place and that fill themselves: the player's own pupil, and the bubble behind a speech.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/PupilPictures.h"

/// Shows the pupil of the player's profile on the Picture of its object: from head to toe, posing by the occasion, or the face
/// alone.
class ProfilePupil : public Component
{
	FIELDS(ProfilePupil, isFace, pose)

private:
	void OnActivated() override;

	bool isFace = false;
	ePupilPose pose = ePupilPose::Cheer;
};

/// Makes the widget on its object as large as a text and its margin. Widget/Speech is such a bubble.
class TextBubble : public Component
{
	FIELDS(TextBubble, words, margin, least, most)

private:
	void OnActivated() override { Fit(); }
	void OnLateFrame() override { Fit(); }
	void Fit();

	Label* words = nullptr;
	Vec2 margin{ 24, 20 };
	Vec2 least{ 96, 72 };
	Vec2 most{ 1280, 720 };
};
