/*
 * Gathers all primitives of a glTF mesh into one ModelMesh, mirroring x as it goes. Each primitive
 * appends its vertices, indices, one part and its blend shape deltas to the shared lists, with
 * _first and _count marking the vertices it owns. Reading the skin weights collects the joints in
 * use, and Finish turns them into bones in that same order, so it must run after the last
 * primitive. The bounds are measured once all vertices are there.
 */
#include "tools/import/GltfMesh.h"

#include "tools/import/Gltf.h"

#include <algorithm>
#include <array>
#include <cmath>

static Vec3 Mirrored(const float* numbers) { return { -numbers[0], numbers[1], numbers[2] }; }

// Puts the first channel into the lowest byte. Three channels get full alpha: (1, 0, 0) gives
// 0xff0000ff. Without the clamp, a value above 1 would spill into the next channel.
static std::uint32_t PackColor(const float* channels, std::size_t width)
{
	std::uint32_t color = width == 4 ? 0 : 0xff000000;
	for (std::size_t i = 0; i < width; ++i)
		color |= static_cast<std::uint32_t>(RoundToInt(Clamp01(channels[i]) * 255)) << (8 * i);
	return color;
}

/// Four whole shares that sum up to 255, the largest taking what rounding leaves.
static std::array<std::uint8_t, 4> PackWeights(const float* weights)
{
	const float sum = weights[0] + weights[1] + weights[2] + weights[3];
	// Written as a negation so that a sum of NaN also ends here, with everything on the first
	// bone.
	if (!(sum > 0))
		return { 255, 0, 0, 0 };
	std::array<std::uint8_t, 4> packed;
	int left = 255;
	for (std::size_t i = 0; i < 4; ++i)
	{
		packed[i] = static_cast<std::uint8_t>(RoundToInt(Clamp01(weights[i] / sum) * 255));
		left -= packed[i];
	}
	// Four weights of 0.25 round to 64 each, 256 in all, so `left` is -1 and the first becomes 63.
	// The largest share can take this without falling below zero.
	std::uint8_t& largest = *std::max_element(packed.begin(), packed.end());
	largest = static_cast<std::uint8_t>(largest + left);
	return packed;
}

// Gives as many names as the primitive with the most targets needs, so that ReadPrimitive finds a
// blend shape for each target. One given name and three targets make the given name, "Shape 1" and
// "Shape 2"; surplus names are cut off.
std::vector<std::string> BlendShapeNames(const Json& mesh)
{
	std::vector<std::string> names;
	if (mesh.contains("extras") && mesh["extras"].contains("targetNames"))
		names = mesh["extras"]["targetNames"].get<std::vector<std::string>>();
	std::size_t count = 0;
	for (const Json& primitive : mesh.at("primitives"))
		count = std::max(count, primitive.value("targets", Json::array()).size());
	while (names.size() < count)
		names.push_back("Shape " + std::to_string(names.size()));
	names.resize(count);
	return names;
}

namespace
{

class MeshImport
{
public:
	MeshImport(const GltfData& data, const Json& source, int skin) : _data(data), _skinned(skin >= 0)
	{
		_mesh.name = source.value("name", "Mesh");
		for (const std::string& shape : BlendShapeNames(source))
			_mesh.blendShapes.push_back({ shape, {} });
		for (const Json& primitive : source.at("primitives"))
			ReadPrimitive(primitive);
		MeasureBounds();
	}

	// Moves the mesh out, so it can be called only once. `skin` must be the one given to the
	// constructor.
	ModelMesh Finish(int skin, const std::vector<int>& nodes)
	{
		if (_skinned)
			ReadBones(_data.Entry("skins", static_cast<std::size_t>(skin)), nodes);
		return std::move(_mesh);
	}

private:
	void ReadPrimitive(const Json& primitive)
	{
		if (primitive.value("mode", 4) != 4)
			throw GltfError("mesh '" + _mesh.name + "' holds something else than triangles");
		const Json& attributes = primitive.at("attributes");
		// Positions come first, because their number sets _count, which every other attribute is
		// checked against.
		const std::vector<float> positions = _data.Numbers(attributes.at("POSITION"), 3);
		_first = _mesh.vertices.size();
		_count = positions.size() / 3;
		_mesh.vertices.resize(_first + _count);
		Each(positions, 3, [](ModelVertex& vertex, const float* at) { vertex.position = Mirrored(at); });

		const std::size_t firstIndex = _mesh.indices.size();
		// The triangles must be in place before MakeNormals, which walks the indices from
		// firstIndex on.
		ReadTriangles(primitive);
		if (attributes.contains("NORMAL"))
			Each(_data.Numbers(attributes["NORMAL"], 3), 3,
				[](ModelVertex& vertex, const float* at) { vertex.normal = Mirrored(at); });
		else
			MakeNormals(firstIndex);
		if (attributes.contains("TEXCOORD_0"))
			Each(_data.Numbers(attributes["TEXCOORD_0"], 2), 2, [](ModelVertex& vertex, const float* at) {
				vertex.uv = { at[0], at[1] };
			});
		if (attributes.contains("COLOR_0"))
		{
			const std::size_t width = _data.Entry("accessors", attributes["COLOR_0"]).at("type") == "VEC4" ? 4 : 3;
			Each(_data.Numbers(attributes["COLOR_0"], width), width,
				[&](ModelVertex& vertex, const float* at) { vertex.color = PackColor(at, width); });
		}
		if (_skinned)
			ReadSkin(attributes);
		const Json& targets = primitive.contains("targets") ? primitive["targets"] : Json::array();
		for (std::size_t shape = 0; shape < targets.size(); ++shape)
			ReadBlendShape(_mesh.blendShapes[shape], targets[shape]);
	}

	template <class Setter>
	void Each(const std::vector<float>& numbers, std::size_t width, const Setter& set)
	{
		if (numbers.size() != _count * width)
			throw GltfError("mesh '" + _mesh.name + "' has not one value for each corner");
		for (std::size_t i = 0; i < _count; ++i)
			set(_mesh.vertices[_first + i], &numbers[i * width]);
	}

	void ReadTriangles(const Json& primitive)
	{
		std::vector<std::uint32_t> indices;
		if (primitive.contains("indices"))
			indices = _data.WholeNumbers(primitive["indices"], 1);
		else
			for (std::uint32_t i = 0; i < _count; ++i)
				indices.push_back(i);
		// Drops an unfinished triangle at the end: 8 indices become 6.
		indices.resize(indices.size() / 3 * 3);
		const std::uint32_t first = static_cast<std::uint32_t>(_first);
		_mesh.parts.push_back({ static_cast<std::uint32_t>(_mesh.indices.size()), static_cast<std::uint32_t>(indices.size()),
			primitive.value("material", 0) });
		for (std::size_t i = 0; i < indices.size(); i += 3)
		{
			// A mirrored triangle shows its back, so its corners go the other way round.
			for (const std::uint32_t corner : { indices[i], indices[i + 2], indices[i + 1] })
			{
				// Checked against this primitive's own count before `first` is added, as a larger
				// number could otherwise land on a vertex of another primitive.
				if (corner >= _count)
					throw GltfError("mesh '" + _mesh.name + "' has a triangle with a corner that does not exist");
				_mesh.indices.push_back(first + corner);
			}
		}
	}

	// The cross product is as long as twice the triangle's area, so larger triangles pull harder
	// on the normals of shared corners. Positions are mirrored and corners swapped by now; the two
	// sign changes cancel out, so the result faces the same side as a mirrored normal from the
	// file.
	void MakeNormals(std::size_t firstIndex)
	{
		std::vector<ModelVertex>& vertices = _mesh.vertices;
		for (std::size_t i = firstIndex; i < _mesh.indices.size(); i += 3)
		{
			ModelVertex &a = vertices[_mesh.indices[i]], &b = vertices[_mesh.indices[i + 1]], &c = vertices[_mesh.indices[i + 2]];
			const Vec3 normal = glm::cross(b.position - a.position, c.position - a.position);
			a.normal += normal, b.normal += normal, c.normal += normal;
		}
		// The factor keeps the direction but lifts very short sums: two edges of 0.001 at a right
		// angle give a length of 0.000001, which becomes 1.
		for (std::size_t i = _first; i < vertices.size(); ++i)
			vertices[i].normal = Normalized(vertices[i].normal * 1e6f);
	}

	void ReadSkin(const Json& attributes)
	{
		const std::vector<std::uint32_t> joints = _data.WholeNumbers(attributes.at("JOINTS_0"), 4);
		const std::vector<float> weights = _data.Numbers(attributes.at("WEIGHTS_0"), 4);
		if (joints.size() != _count * 4 || weights.size() != _count * 4)
			throw GltfError("mesh '" + _mesh.name + "' has not one set of bones for each corner");
		for (std::size_t i = 0; i < _count; ++i)
		{
			const std::array<std::uint8_t, 4> shares = PackWeights(&weights[i * 4]);
			ModelVertex& vertex = _mesh.vertices[_first + i];
			for (std::size_t k = 0; k < 4; ++k)
			{
				vertex.weights[k] = shares[k];
				// A share that rounds to 0 does not register its joint, so a weight of 0.001 costs
				// the mesh no bone.
				vertex.bones[k] = shares[k] > 0 ? UseJoint(joints[i * 4 + k]) : 0;
			}
		}
	}

	/// A skin may have more joints than a mesh may have bones; only those count that move a corner.
	std::uint8_t UseJoint(std::uint32_t joint)
	{
		// Bones are numbered in the order of first use: joints 7, 2, 7 give 0, 1, 0. A new joint's
		// place is the list's length before it is added.
		const auto known = std::find(_joints.begin(), _joints.end(), joint);
		const std::size_t place = static_cast<std::size_t>(known - _joints.begin());
		if (known == _joints.end())
			_joints.push_back(joint);
		if (place > 255)
			throw GltfError("mesh '" + _mesh.name + "' hangs on more than 256 bones: divide it");
		return static_cast<std::uint8_t>(place);
	}

	void ReadBones(const Json& skin, const std::vector<int>& nodes)
	{
		const Json& joints = skin.at("joints");
		std::vector<float> matrices;
		if (skin.contains("inverseBindMatrices"))
			matrices = _data.Numbers(skin["inverseBindMatrices"], 16);
		for (const std::uint32_t joint : _joints)
		{
			ModelBone& bone = _mesh.bones.emplace_back();
			// Two steps: the joint number picks a node from the skin's list, and `nodes` turns
			// that into a place in the model, negative where the node has none.
			bone.node = nodes.at(joints.at(joint).get<std::size_t>());
			if (bone.node < 0)
				throw GltfError("mesh '" + _mesh.name + "' hangs on a bone outside the scene");
			if (matrices.empty())
				continue;
			// i / 4 is the column and i % 4 the row. Number 12, the shift along x, lies in column
			// 3 and row 0 and is negated; number 0 lies in x both ways and stays.
			for (std::size_t i = 0; i < 16; ++i)
			{
				// Mirrored on both sides: what mixes x with another axis changes its sign.
				const bool mixed = (i / 4 == 0) != (i % 4 == 0);
				const float number = matrices.at(joint * std::size_t(16) + i);
				bone.inverseBind[static_cast<int>(i / 4)][static_cast<int>(i % 4)] = mixed ? -number : number;
			}
		}
	}

	void ReadBlendShape(ModelBlendShape& shape, const Json& target)
	{
		std::vector<float> positions(_count * 3), normals(_count * 3);
		if (target.contains("POSITION"))
			positions = _data.Numbers(target["POSITION"], 3);
		if (target.contains("NORMAL"))
			normals = _data.Numbers(target["NORMAL"], 3);
		if (positions.size() != _count * 3 || normals.size() != _count * 3)
			throw GltfError("blend shape '" + shape.name + "' has not one value for each corner");
		constexpr float kTiny = 1e-6f;
		for (std::size_t i = 0; i < _count; ++i)
		{
			const Vec3 position = Mirrored(&positions[i * 3]), normal = Mirrored(&normals[i * 3]);
			// Only corners that really change are stored, numbered within the whole mesh. The
			// limits apply to squared lengths: a shift counts above 0.000001, a change of the
			// normal above 0.001.
			if (glm::dot(position, position) > kTiny * kTiny || glm::dot(normal, normal) > kTiny)
				shape.deltas.push_back({ static_cast<std::uint32_t>(_first + i), position, normal });
		}
	}

	void MeasureBounds()
	{
		if (_mesh.vertices.empty())
			return;
		// Starts from a real vertex, not from zero, so the box need not reach the origin. Blend
		// shapes and bones are not considered.
		_mesh.lowest = _mesh.highest = _mesh.vertices[0].position;
		for (const ModelVertex& vertex : _mesh.vertices)
		{
			_mesh.lowest = glm::min(_mesh.lowest, vertex.position);
			_mesh.highest = glm::max(_mesh.highest, vertex.position);
		}
	}

	const GltfData& _data;
	ModelMesh _mesh;
	std::vector<std::uint32_t> _joints; // of the skin, in the order of the mesh's bones
	bool _skinned;
	std::size_t _first = 0; // of the primitive being read
	std::size_t _count = 0;
};

} // namespace

ModelMesh ReadGltfMesh(const GltfData& data, std::size_t mesh, int skin, const std::vector<int>& nodes)
{
	return MeshImport(data, data.Entry("meshes", mesh), skin).Finish(skin, nodes);
}
