/*
 * Turns a glTF file into a Model with its pictures, materials, nodes, meshes and clips. Only nodes
 * that the chosen scene reaches are taken, and _nodes leads from their numbers in the file to
 * their places in the model, which meshes and clips both need. So the tree is read first, then the
 * meshes with their skins, then the animations. The x axis is mirrored on the way, for nodes and
 * for the keys of clips alike. Errors from the JSON, from the model check and from bad indices all
 * leave as GltfError.
 */
#include "tools/import/Gltf.h"

#include "engine/asset/ModelFile.h"
#include "tools/import/GltfData.h"
#include "tools/import/GltfMesh.h"
#include "tools/import/KeyReduction.h"

#include <glm/gtx/matrix_decompose.hpp>

#include <algorithm>
#include <cctype>
#include <map>

namespace
{

// Extras and ReadMaterials hand out references to this where an entry is missing, so it has to
// outlive every import.
const Json kNothing = Json::object();

const Json& Extras(const Json& entry)
{
	const auto found = entry.find("extras");
	return found != entry.end() && found->is_object() ? *found : kNothing;
}

// Mirroring x keeps a turn about the x axis and reverses those about y and z: a y of 0.7 becomes
// -0.7.
Quat Mirror(const Quat& rotation) { return { rotation.w, rotation.x, -rotation.y, -rotation.z }; }

// A missing key leaves the value given by the caller. An array that is too short makes at() throw,
// which ReadGltf turns into a GltfError.
template <int Count>
glm::vec<Count, float> ReadVector(const Json& entry, const char* key, glm::vec<Count, float> value)
{
	const auto found = entry.find(key);
	for (int i = 0; found != entry.end() && i < Count; ++i)
		value[i] = found->at(static_cast<std::size_t>(i));
	return value;
}

class Import
{
public:
	Import(std::string_view file, std::string name) : _data(file) { _model.name = std::move(name); }

	Model Run()
	{
		const Json& scene = _data.Entry("scenes", _data.Root().value("scene", std::size_t(0)));
		_model.name = Extras(scene).value("name", _model.name);
		// Materials name pictures, so the pictures come first.
		ReadPictures();
		ReadMaterials();
		// Until ReadNode comes by, a node counts as not shown.
		_nodes.assign(_data.Root().value("nodes", Json::array()).size(), -1);
		for (const std::size_t node : scene.at("nodes"))
			ReadNode(node, -1);
		// Only now, since a skin may name bones from anywhere in the tree.
		for (std::size_t i = 0; i < _nodes.size(); ++i)
			if (_nodes[i] >= 0 && _data.Entry("nodes", i).contains("mesh"))
				ReadMeshOf(_data.Entry("nodes", i), _model.nodes[static_cast<std::size_t>(_nodes[i])]);
		for (const Json& animation : _data.Root().value("animations", Json::array()))
			ReadClip(animation);
		CheckModel(_model);
		// The model is moved out, so an Import can run only once.
		return std::move(_model);
	}

private:
	void ReadPictures()
	{
		for (const Json& image : _data.Root().value("images", Json::array()))
		{
			if (!image.contains("bufferView"))
				throw GltfError("pictures in other files are not read: save everything in one .glb");
			std::string name = image.value("name", "Picture " + std::to_string(_model.pictures.size()));
			_model.pictures.push_back({ std::move(name), AssetBytes(std::string(_data.View(image.at("bufferView")))) });
		}
	}

	std::string Picture(const Json& use) const
	{
		// A material points to a texture and the texture to an image; what is kept is "#" and the
		// name of that picture.
		const std::size_t image = _data.Entry("textures", use.at("index")).at("source");
		return "#" + _model.pictures.at(image).name;
	}

	void ReadMaterials()
	{
		for (const Json& source : _data.Root().value("materials", Json::array()))
		{
			ModelMaterial& material = _model.materials.emplace_back();
			material.name = source.value("name", "Material " + std::to_string(_model.materials.size() - 1));
			const Json& base = source.contains("pbrMetallicRoughness") ? source["pbrMetallicRoughness"] : kNothing;
			Set(material, "_BaseColor", ReadVector<4>(base, "baseColorFactor", Vec4(1)));
			if (base.contains("baseColorTexture"))
				Set(material, "_MainTex", Picture(base["baseColorTexture"]));
			if (source.contains("emissiveFactor"))
				Set(material, "_EmissionColor", Vec4(ReadVector<3>(source, "emissiveFactor", Vec3(0)), 1));
			const std::string alpha = source.value("alphaMode", "OPAQUE");
			if (alpha == "BLEND")
			{
				Set(material, "_Surface", 1.0f);
				material.keywords.push_back("_SURFACE_TYPE_TRANSPARENT");
			}
			else if (alpha == "MASK")
				Set(material, "_Cutoff", source.value("alphaCutoff", 0.5f));
			if (source.value("doubleSided", false))
				Set(material, "_Cull", 0.0f);
			// The extras come last, so a property named there replaces the one worked out from the
			// standard fields.
			ReadMaterialExtras(material, Extras(source));
		}
		// A file without materials still gives the model one.
		if (_model.materials.empty())
			_model.materials.emplace_back().name = "Plain";
	}

	static void ReadMaterialExtras(ModelMaterial& material, const Json& extras)
	{
		material.shader = extras.value("shader", material.shader);
		for (const std::string keyword : extras.value("keywords", Json::array()))
			material.keywords.push_back(keyword);
		for (const auto& [name, value] : extras.items())
		{
			// Only names with a leading underscore are properties; this also passes over shader
			// and keywords, which are read above.
			if (!name.starts_with("_"))
				continue;
			if (value.is_number())
				Set(material, name, value.get<float>());
			else if (value.is_boolean())
				Set(material, name, value.get<bool>() ? 1.0f : 0.0f);
			else if (value.is_string())
				Set(material, name, value.get<std::string>());
			else if (value.is_array() && value.size() == 3)
				Set(material, name, Vec4(value[0], value[1], value[2], 1));
			else if (value.is_array() && value.size() == 4)
				Set(material, name, Vec4(value[0], value[1], value[2], value[3]));
			else
				throw GltfError("material '" + material.name + "': property '" + name +
					"' is neither a number nor 3 or 4 of them nor a text");
		}
	}

	static void Set(ModelMaterial& material, const std::string& name, ModelValue value)
	{
		// Each name stands in the list once; a second value takes the place of the first.
		for (auto& [known, old] : material.properties)
			if (known == name)
			{
				old = std::move(value);
				return;
			}
		material.properties.emplace_back(name, std::move(value));
	}

	void ReadNode(std::size_t index, int parent)
	{
		const Json& source = _data.Entry("nodes", index);
		// A place given already means that the node was reached before. This also stops a tree
		// that runs in a circle.
		if (_nodes[index] >= 0)
			throw GltfError("a node has two parents");
		_nodes[index] = static_cast<int>(_model.nodes.size());
		ModelNode& node = _model.nodes.emplace_back();
		node.name = source.value("name", "Node " + std::to_string(index));
		node.parent = parent;
		// A node without the extension is visible.
		node.isHidden = !source.value(Json::json_pointer("/extensions/KHR_node_visibility/visible"), true);
		if (source.contains("matrix"))
			ReadMatrix(node, source["matrix"]);
		else
		{
			node.position = ReadVector<3>(source, "translation", Vec3(0));
			const Vec4 turn = ReadVector<4>(source, "rotation", Vec4(0, 0, 0, 1));
			node.rotation = Quat(turn.w, turn.x, turn.y, turn.z);
			node.scale = ReadVector<3>(source, "scale", Vec3(1));
		}
		// This comes after both ways of reading, so a matrix is mirrored like separate values.
		node.position.x = -node.position.x;
		node.rotation = glm::normalize(Mirror(node.rotation));

		const std::string path = parent >= 0 ? _paths[static_cast<std::size_t>(parent)] + "/" + node.name : node.name;
		// One path is added for each node of the model, in the same order, so one index fits both
		// lists. A path looks like "Root/Hips/Spine".
		_paths.push_back(path);
		// The children add to the same list of nodes, which may move it, so node is finished by
		// now and only its number is used.
		const int own = _nodes[index];
		for (const std::size_t child : source.value("children", Json::array()))
			ReadNode(child, own);
	}

	static void ReadMatrix(ModelNode& node, const Json& numbers)
	{
		Mat4 matrix;
		// The numbers come column by column, and glm takes the column first: number 13 goes to
		// matrix[3][1], the y of the position.
		for (int i = 0; i < 16; ++i)
			matrix[i / 4][i % 4] = numbers.at(static_cast<std::size_t>(i));
		Vec3 skew;
		Vec4 perspective;
		glm::decompose(matrix, node.scale, node.rotation, node.position, skew, perspective);
	}

	void ReadMeshOf(const Json& source, ModelNode& node)
	{
		const std::size_t mesh = source.at("mesh");
		const int skin = source.value("skin", -1);
		// The place offered is the one that a new mesh would get. If the pair is known, the old
		// place is kept and the node shares that mesh; -1 stands for no skin.
		const auto [known, isNew] = _meshes.try_emplace({ mesh, skin }, static_cast<int>(_model.meshes.size()));
		node.mesh = known->second;
		if (isNew)
			_model.meshes.push_back(ReadGltfMesh(_data, mesh, skin, _nodes));
	}

	void ReadClip(const Json& source)
	{
		Clip clip;
		clip.name = source.value("name", "Clip " + std::to_string(_model.clips.size()));
		for (const Json& channel : source.at("channels"))
		{
			const Json& target = channel.at("target");
			if (!target.contains("node"))
				continue;
			const std::size_t node = target["node"];
			// A clip may move nodes that the scene does not show; those channels are passed over.
			if (node >= _nodes.size() || _nodes[node] < 0)
				continue;
			ReadChannel(clip, source.at("samplers").at(channel.at("sampler").get<std::size_t>()), target.at("path"), node);
		}
		const Json& extras = Extras(source);
		// The length can be stretched beyond the last key but not cut: with a last key at 1.2, a
		// length of 2 gives 2 and a length of 1 gives 1.2.
		clip.length = std::max(clip.length, extras.value("length", 0.0f));
		clip.frameRate = extras.value("frameRate", clip.frameRate);
		clip.loops = extras.value("loop", false);
		for (const Json& event : extras.value("events", Json::array()))
		{
			std::string operation = event.at("kind");
			if (operation.empty())
				throw GltfError("clip '" + clip.name + "' has an event without a kind");
			// The kind "step" becomes the operation "OnStep".
			operation[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(operation[0])));
			clip.events.push_back({ event.at("time"), "On" + operation, event.value("name", "") });
		}
		// Events may stand in any order in the file; those at the same time keep theirs.
		std::stable_sort(clip.events.begin(), clip.events.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
		_model.clips.push_back(std::move(clip));
	}

	void ReadChannel(Clip& clip, const Json& sampler, const std::string& path, std::size_t node)
	{
		ClipTrack track;
		track.node = _paths[static_cast<std::size_t>(_nodes[node])];
		track.times = _data.Numbers(sampler.at("input"), 1);
		if (track.times.empty())
			return;
		clip.length = std::max(clip.length, track.times.back());
		const std::string blend = sampler.value("interpolation", "LINEAR");
		const std::size_t output = sampler.at("output");
		if (path == "weights")
		{
			// Weights hold the numbers of all blend shapes together, so they become one track for
			// each shape instead of a single one.
			ReadWeights(clip, track, _data.Numbers(output, 1), blend, _data.Entry("nodes", node).value("mesh", std::size_t(0)));
			return;
		}
		track.target = path == "translation" ? ClipTrack::Position : path == "rotation" ? ClipTrack::Rotation : ClipTrack::Scale;
		const std::size_t width = track.WidthOf(track.target);
		track.values = _data.Numbers(output, width);
		MakeLinear(track, blend);
		// Values lie one key after another, so i is always the x of a key, with a width of 3 or 4.
		for (std::size_t i = 0; i < track.values.size(); i += width)
		{
			if (track.target == ClipTrack::Position)
				track.values[i] = -track.values[i];
			// In the file x, y, z, w; mirrored like the nodes.
			if (track.target == ClipTrack::Rotation)
				track.values[i + 1] = -track.values[i + 1], track.values[i + 2] = -track.values[i + 2];
		}
		// Keys are dropped last, from the values that the model will really have.
		DropNeedlessKeys(track);
		clip.tracks.push_back(std::move(track));
	}

	void ReadWeights(
		Clip& clip, const ClipTrack& all, const std::vector<float>& weights, const std::string& blend, std::size_t mesh)
	{
		const std::vector<std::string> names = BlendShapeNames(_data.Entry("meshes", mesh));
		// A cubic spline has three values for each key, a tangent on either side of the value
		// itself. Five keys and two shapes need 10 weights, or 30 with a spline.
		const std::size_t keys = all.times.size() * (blend == "CUBICSPLINE" ? 3 : 1);
		if (names.empty() || weights.size() != keys * names.size())
			throw GltfError("clip '" + clip.name + "' has not one weight for each blend shape");
		for (std::size_t shape = 0; shape < names.size(); ++shape)
		{
			// The copy brings the node and the times, which all shapes share.
			ClipTrack track = all;
			track.target = ClipTrack::BlendShape;
			track.property = names[shape];
			// The weights of all shapes stand together key by key: of two shapes, the second has
			// its weight for key 3 at 3 * 2 + 1 = 7. The file counts to 1 and the model to 100, so
			// 0.5 becomes 50.
			for (std::size_t key = 0; key < keys; ++key)
				track.values.push_back(weights[key * names.size() + shape] * 100);
			MakeLinear(track, blend);
			DropNeedlessKeys(track);
			clip.tracks.push_back(std::move(track));
		}
	}

	GltfData _data;
	Model _model;
	std::vector<int> _nodes;         // of each node in the file: its place in the model, -1 where no scene shows it
	std::vector<std::string> _paths; // of each node of the model
	std::map<std::pair<std::size_t, int>, int> _meshes; // the same mesh on another skin is another mesh
};

} // namespace

Model ReadGltf(std::string_view file, std::string name)
{
	// Callers have one kind of error to catch. The JSON library's own out_of_range is a
	// Json::exception and keeps its text; the last handler is for the standard containers, whose
	// text would say little about the file.
	try
	{
		return Import(file, std::move(name)).Run();
	}
	catch (const Json::exception& error)
	{
		throw GltfError(error.what());
	}
	catch (const ModelError& error)
	{
		throw GltfError(error.what());
	}
	catch (const std::out_of_range&)
	{
		throw GltfError("an index leads nowhere");
	}
}
