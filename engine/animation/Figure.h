#pragma once

#include "engine/asset/Model.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

#include <functional>
#include <string>
#include <vector>

class Object;
class World;

/// A model made ready for the scene: its meshes, pictures and materials exist once, however many copies stand around.
class Figure
{
public:
	/// Gives the texture with an address, for materials whose pictures lie outside the model.
	using Textures = std::function<TexturePtr(const std::string& address)>;

	explicit Figure(Model model, const Textures& textures = nullptr);

	/// One object for each node: bones are found by name, carry things and can be hidden like any other object. Clips
	/// play on the AnimationController of the root, one state for each clip. The root's name ends in "(Clone)".
	Object& Build(World& world, Object* parent = nullptr) const;

	const std::string& Name() const { return _name; }
	const std::vector<ClipPtr>& Clips() const { return _clips; }

private:
	using Pictures = std::vector<std::pair<std::string, TexturePtr>>;

	MaterialPtr MakeMaterial(const ModelMaterial& data, const Pictures& own, const Textures& others) const;
	void AddRenderer(Object& object, int mesh, const std::vector<Object*>& nodes) const;

	std::string _name;
	std::vector<ModelNode> _nodes;
	std::vector<MaterialPtr> _materials;
	std::vector<MeshPtr> _meshes;
	std::vector<ClipPtr> _clips;
};
