#pragma once

#include "engine/animation/Figure.h"
#include "engine/scene/Object.h"

class AnimationController;

/// Shows a model of the game's content below its object, so that templates can place figures, rooms and things.
class FigureView : public Component
{
public:
	FIELDS(FigureView, model, states, state, receivesShadows, figure)

	/// By address; the old one goes. Empty for nothing.
	void SetModel(std::string address);
	/// None for things that do not move.
	AnimationController* Controller() const;
	/// Its lowest and highest place in the world as it stands now, without the weapon.
	Bounds Body() const;

	std::string model;           // its address
	std::string states;          // address of a .controller file; without one each of the model's clips is a state
	std::string state;           // that it begins with; empty: its first
	bool receivesShadows = true; // faces look best without: hair throws ragged ones
	Ref<Object> figure;          // what was built

protected:
	void OnCreated() override;

private:
	void Build();
};
