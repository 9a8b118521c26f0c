#include "engine/animation/Figure.h"

#include "engine/animation/AnimationController.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/World.h"

Figure::Figure(ModelPtr model, const Textures& textures) : _model(std::move(model))
{
	for (const ModelMaterial& material : _model->materials)
		_materials.push_back(MakeMaterial(material, textures));
	for (const ModelMesh& mesh : _model->meshes)
		_meshes.push_back(std::make_shared<Mesh>(mesh));
	// The clips live as long as anybody plays one, and the model with them.
	for (const Clip& clip : _model->clips)
		_clips.emplace_back(_model, &clip);
}

TexturePtr Figure::FindTexture(const std::string& address, const Textures& textures)
{
	if (!address.starts_with('#'))
		return textures ? textures(address) : nullptr;
	const std::string name = address.substr(1);
	for (const auto& [known, texture] : _pictures)
		if (known == name)
			return texture;
	for (const ModelPicture& picture : _model->pictures)
	{
		if (picture.name != name)
			continue;
		const TexturePtr texture = Texture::FromPng(picture.file, _model->name + address);
		texture->SetRepeating(true);
		texture->SetMipmaps(true);
		return _pictures.emplace_back(name, texture).second;
	}
	return nullptr;
}

MaterialPtr Figure::MakeMaterial(const ModelMaterial& data, const Textures& textures)
{
	const MaterialPtr material = std::make_shared<Material>(data.shader, data.name);
	for (const auto& [name, value] : data.properties)
	{
		if (const float* number = std::get_if<float>(&value))
			material->SetFloat(name, *number);
		else if (const Vec4* vector = std::get_if<Vec4>(&value))
		{
			if (material->KindOf(name) == ePropertyKind::Vector)
				material->SetVector(name, *vector);
			else
				material->SetColor(name, { vector->x, vector->y, vector->z, vector->w });
		}
		else
		{
			const std::string& address = std::get<std::string>(value);
			TexturePtr texture = FindTexture(address, textures);
			if (texture == nullptr)
			{
				Log::Error("Model '" + _model->name + "' has no picture '" + address + "' for its material '" + data.name + "'.");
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
	for (const ModelPart& part : mesh->Data().parts)
		materials.push_back(_materials[static_cast<std::size_t>(part.material)]);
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
	const std::string name = _model->name + "(Clone)";
	Object& root = parent != nullptr ? parent->AddChild(name) : world.Create(name);
	// Hooks of the renderers run at the end, when every bone is there.
	root.SetActive(false);
	std::vector<Object*> nodes;
	for (const ModelNode& node : _model->nodes)
	{
		Object& above = node.parent >= 0 ? *nodes[static_cast<std::size_t>(node.parent)] : root;
		Object& object = above.AddChild(node.name);
		object.SetLocalPose(node.position, node.rotation, node.scale);
		nodes.push_back(&object);
	}
	for (std::size_t i = 0; i < nodes.size(); ++i)
		if (_model->nodes[i].mesh >= 0)
			AddRenderer(*nodes[i], _model->nodes[i].mesh, nodes);
	if (!_clips.empty())
		root.Add<AnimationController>().SetController(MakeController(_clips));
	root.SetActive(true);
	return root;
}
