/*
 * Blends face shapes towards the weights in a script's string: Start sets targets and duration,
 * Step moves and writes the weights, and the Step after the time has run out calls back.
 */
#include "game/characters/model/StoryFace.h"

#include "engine/core/Text.h"

void StoryFace::Bind(const Object& model)
{
	_shapes.clear();
	for (SkinnedRenderer* mesh : model.FindAllInTree<SkinnedRenderer>(true))
		if (ContainsIgnoreCase(mesh->Owner().Name(), "face"))
			for (std::size_t i = 0; i < mesh->BlendShapeCount(); ++i)
				_shapes.push_back({ mesh, static_cast<int>(i), mesh->BlendShapeName(i) });
}

void StoryFace::Start(std::string_view blendString, float seconds, std::function<void()> ended)
{
	for (Shape& shape : _shapes)
		shape.target = 0;
	ForEachPiece(blendString, ',', [&](std::string_view pair) {
		const std::vector<std::string_view> words = Split(Trim(pair), ' ');
		for (Shape& shape : _shapes)
			if (words.size() == 2 && shape.name == words[0])
				shape.target = std::clamp(ParseFloat(words[1]), 0.0f, 100.0f);
	});
	// Taken out before Finish drops it, and called last, so that it finds the new blend already
	// set up.
	const std::function<void()> replaced = std::exchange(_ended, nullptr);
	Finish();
	if (!_shapes.empty() && !blendString.empty())
	{
		_duration = seconds;
		_ended = std::move(ended);
	}
	else if (ended)
		ended();
	if (replaced)
		replaced();
}

void StoryFace::Finish()
{
	_duration = _elapsed = 0;
	_ended = nullptr;
}

void StoryFace::Step(float seconds)
{
	const bool isOver = _elapsed >= _duration;
	if (!isOver)
		_elapsed += seconds;
	for (Shape& shape : _shapes)
	{
		// The share grows while the weight itself moves on: quarter steps from 0 to 100 give 25,
		// 62.5, 90.6 and 100. A duration of 0 counts as over at once and never divides.
		shape.weight = isOver ? shape.target : Blend(shape.weight, shape.target, _elapsed / _duration);
		if (shape.mesh)
			shape.mesh->SetBlendShapeWeight(shape.index, shape.weight);
	}
	if (isOver && _ended)
		std::exchange(_ended, nullptr)();
}
