#pragma once

#include "engine/asset/ModelFile.h"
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

	explicit Figure(ModelPtr model, const Textures& textures = nullptr);

	/// One object for each node: bones are found by name, carry things and can be hidden like any other object. Clips
	/// play on the AnimationController of the root, one state for each clip. The root's name ends in "(Clone)".
	Object& Build(World& world, Object* parent = nullptr) const;

	const Model& Data() const { return *_model; }
	const std::vector<ClipPtr>& Clips() const { return _clips; }

private:
	TexturePtr FindTexture(const std::string& address, const Textures& textures);
	MaterialPtr MakeMaterial(const ModelMaterial& data, const Textures& textures);
	void AddRenderer(Object& object, int mesh, const std::vector<Object*>& nodes) const;

	ModelPtr _model;
	std::vector<std::pair<std::string, TexturePtr>> _pictures;
	std::vector<MaterialPtr> _materials;
	std::vector<MeshPtr> _meshes;
	std::vector<ClipPtr> _clips;
};

using FigurePtr = std::shared_ptr<const Figure>;
