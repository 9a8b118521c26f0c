#pragma once

#include <memory>

/// A contestant: draws the next frame of the battle into the context that is current.
class BenchScene
{
public:
	virtual ~BenchScene() = default;
	virtual void Frame(float time) = 0;
};

std::unique_ptr<BenchScene> MakeOwnScene(int width, int height, bool withPostEffects);
std::unique_ptr<BenchScene> MakeBareScene(int width, int height);
