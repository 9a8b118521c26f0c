/*
 * Turns the data of a model into textures, materials and meshes once, and builds any number of
 * object trees that share them. The constructor makes the pictures first, because the materials
 * look them up by address. Build first makes an object for each node, then adds the renderers, and
 * last a controller if the model has clips.
 */
#include "engine/animation/Figure.h"

#include "engine/animation/AnimationController.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/World.h"

Figure::Figure(Model model, const Textures& textures) : _name(std::move(model.name)), _nodes(std::move(model.nodes))
{
	Pictures pictures;
	for (const ModelPicture& picture : model.pictures)
	{
		const TexturePtr texture = Texture::FromPng(picture.file, _name + "#" + picture.name);
		texture->SetRepeating(true);
		texture->SetMipmaps(true);
		// The "#" marks pictures inside the model: a material that asks for "#Skin" gets the
		// picture named "Skin".
		pictures.emplace_back("#" + picture.name, texture);
	}
	for (const ModelMaterial& material : model.materials)
		_materials.push_back(MakeMaterial(material, pictures, textures));
	for (ModelMesh& mesh : model.meshes)
		_meshes.push_back(std::make_shared<Mesh>(std::move(mesh)));
	for (Clip& clip : model.clips)
		_clips.push_back(std::make_shared<Clip>(std::move(clip)));
}

static TexturePtr FindTexture(
	const std::string& address, const std::vector<std::pair<std::string, TexturePtr>>& own, const Figure::Textures& others)
{
	for (const auto& [name, texture] : own)
		if (name == address)
			return texture;
	// An address with "#" can only mean a picture of the model itself, so the outer source is not
	// asked for it. That source may also be empty.
	return others && !address.starts_with('#') ? others(address) : nullptr;
}

MaterialPtr Figure::MakeMaterial(const ModelMaterial& data, const Pictures& own, const Textures& others) const
{
	const MaterialPtr material = std::make_shared<Material>(data.shader, data.name);
	for (const auto& [name, value] : data.properties)
	{
		// This one is no number for the shader but a switch: 0 turns the shadow pass off, 1 turns
		// it on.
		if (const float* number = std::get_if<float>(&value); number != nullptr && name == "_CastShadows")
			material->SetPass("ShadowCaster", *number > 0);
		else if (number != nullptr)
			material->SetFloat(name, *number);
		else if (const Vec4* vector = std::get_if<Vec4>(&value))
		{
			// The data holds four numbers for vectors and colours alike; only the material, made
			// with its shader above, can tell which is meant.
			if (material->KindOf(name) == ePropertyKind::Vector)
				material->SetVector(name, *vector);
			else
				material->SetColor(name, { vector->x, vector->y, vector->z, vector->w });
		}
		else
		{
			const std::string& address = std::get<std::string>(value);
			TexturePtr texture = FindTexture(address, own, others);
			if (texture == nullptr)
			{
				Log::Error("Model '" + _name + "' has no picture '" + address + "' for its material '" + data.name + "'.");
				// A missing picture is reported but does not keep the model from loading.
				texture = Texture::StandIn();
			}
			material->SetTexture(name, texture);
		}
	}
	for (const std::string& keyword : data.keywords)
		material->SetKeyword(keyword, true);
	return material;
}

void Figure::AddRenderer(Object& object, int index, const std::vector<Object*>& nodes) const
{
	const MeshPtr& mesh = _meshes[static_cast<std::size_t>(index)];
	std::vector<MaterialPtr> materials;
	// One material for each part, in the order of the parts. The indices hold because _materials
	// keeps the order of the model.
	for (const ModelPart& part : mesh->Data().parts)
		materials.push_back(_materials[static_cast<std::size_t>(part.material)]);
	// Blend shapes need the skinned renderer even when the mesh has no bones.
	if (!mesh->HasSkin() && mesh->Data().blendShapes.empty())
	{
		MeshRenderer& renderer = object.Add<MeshRenderer>();
		renderer.SetMesh(mesh);
		renderer.SetSharedMaterials(std::move(materials));
		return;
	}
	SkinnedRenderer& renderer = object.Add<SkinnedRenderer>();
	for (const ModelBone& bone : mesh->Data().bones)
		renderer.bones.push_back(nodes[static_cast<std::size_t>(bone.node)]);
	renderer.SetMesh(mesh);
	renderer.SetSharedMaterials(std::move(materials));
}

Object& Figure::Build(World& world, Object* parent) const
{
	const std::string name = _name + "(Clone)";
	Object& root = parent != nullptr ? parent->AddChild(name) : world.Create(name);
	// Hooks of the renderers run at the end, when every bone is there.
	root.SetActive(false);
	std::vector<Object*> nodes;
	for (const ModelNode& node : _nodes)
	{
		// A parent must stand before its children in the list, as only objects made so far can be
		// found here. A negative parent means the root.
		Object& above = node.parent >= 0 ? *nodes[static_cast<std::size_t>(node.parent)] : root;
		Object& object = above.AddChild(node.name);
		object.SetLocalPose(node.position, node.rotation, node.scale);
		nodes.push_back(&object);
	}
	// A second pass, because a mesh may name bones that come later in the list than its own node.
	for (std::size_t i = 0; i < nodes.size(); ++i)
	{
		if (_nodes[i].mesh >= 0)
			AddRenderer(*nodes[i], _nodes[i].mesh, nodes);
		nodes[i]->SetActive(!_nodes[i].isHidden);
	}
	if (!_clips.empty())
		root.Add<AnimationController>().SetController(MakeController(_clips));
	root.SetActive(true);
	return root;
}
