#pragma once

#include "engine/animation/Figure.h"
#include "engine/scene/Object.h"

class AnimationController;

/// Shows a model of the game's content below its object, so that templates can place figures, rooms and things.
class FigureView : public Component
{
public:
	FIELDS(FigureView, model, clips, states, state, receivesShadows, figure)

	/// Reads a model on a worker thread. While somebody holds the result, views of that address build without a load. Null
	/// for a missing or damaged model, which the view reports when it is built.
	static TaskOf<std::shared_ptr<Figure>> Preload(World& world, std::string address);

	/// Builds the model now, also on an inactive object; otherwise that happens on first activation.
	void Build();
	/// Null for things that do not move.
	AnimationController* Controller() const;
	/// Its lowest and highest place in the world as it stands now, without the weapon.
	Bounds Body() const;

	std::string model;           // its address
	std::string clips;           // address of the model that carries the clips, for a LOD model without its own
	std::string states;          // address of a .controller file; without one each of the model's clips is a state
	std::string state;           // that it begins with; empty: its first
	bool receivesShadows = true; // faces look best without: hair throws ragged ones
	Ref<Object> figure;          // what was built

protected:
	void OnCreated() override;

private:
	std::shared_ptr<Figure> Load(const std::string& address);

	std::vector<std::shared_ptr<Figure>> _loaded; // so that the next view of the same model shares meshes and textures
};
