/// The face of a story character: the script sets blend shape weights, and the body's clips have no say.
#pragma once

#include "engine/render/SkinnedRenderer.h"

#include <functional>

class StoryFace
{
public:
	/// Takes the shapes of the face and mouth meshes below the object.
	void Bind(const Object& model);
	/// Blends to "FaceSmile 100, MouthSmile 60"; shapes that are not named go to 0. A blend that it replaces calls back now.
	void Start(std::string_view blendString, float seconds, std::function<void()> ended);
	/// Jumps to the end without the callback.
	void Finish();
	/// Writes all weights; once a frame, after the animation.
	void Step(float seconds);

private:
	struct Shape
	{
		Ref<SkinnedRenderer> mesh;
		int index;
		std::string name;
		float weight = 0;
		float target = 0;
	};

	std::vector<Shape> _shapes;
	float _duration = 0;
	float _elapsed = 0;
	std::function<void()> _ended;
};
