/*
 * Turns a Model into one string of bytes and back. Writer and Reader take the same calls, so a
 * single Fields function for each struct fixes the order of its members in both directions.
 * ReadModel tests mark and version before it reads the rest, then that no bytes are left over, and
 * at last the indices through CheckModel. LoadModel catches what that throws and gives a box
 * instead. WriteModel does not check the model that it is given.
 */
#include "engine/asset/ModelFile.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>
#include <type_traits>

// Raised whenever the layout of a struct below changes: older files are then packed again.
constexpr std::uint32_t kModelMark = 0x444d5844; // "DXMD"
constexpr std::uint32_t kVersion = 2;

namespace
{

/// What is nothing but its bytes. (Vectors have constructors of their own, so the usual trait does not know them.)
template <class T>
concept Plain = std::is_trivially_destructible_v<T> && std::is_standard_layout_v<T>;

class Writer
{
public:
	std::string file;

	template <Plain T>
	void operator()(T& value)
	{
		// The bytes go out as they lie in memory, so the byte order and any padding of the struct
		// belong to the format.
		file.append(reinterpret_cast<const char*>(&value), sizeof value);
	}
	void operator()(std::string& text) { Block(text.data(), text.size(), 1); }
	void operator()(AssetBytes& bytes) { Block(bytes.View().data(), bytes.View().size(), 1); }
	template <Plain T>
	void operator()(std::vector<T>& list)
	{
		Block(reinterpret_cast<const char*>(list.data()), list.size(), sizeof(T));
	}
	// Taken for items that are not Plain, because the constrained overload above wins for those
	// that are. Such items own memory of their own, so Fields has to write them one after the
	// other.
	template <class T>
	void operator()(std::vector<T>& list)
	{
		std::uint32_t count = static_cast<std::uint32_t>(list.size());
		(*this)(count);
		for (T& item : list)
			Fields(*this, item);
	}
	void operator()(ModelValue& value)
	{
		// The kind is the place in ModelValue: 0 float, 1 Vec4, 2 string. Another order there
		// would change what existing files mean.
		std::uint8_t kind = static_cast<std::uint8_t>(value.index());
		(*this)(kind);
		std::visit(*this, value);
	}

private:
	void Block(const char* data, std::size_t count, std::size_t size)
	{
		// Counts items, not bytes: a list of three floats gives the number 3 and then 12 bytes.
		std::uint32_t written = static_cast<std::uint32_t>(count);
		(*this)(written);
		file.append(data, count * size);
	}
};

// Takes values from the front of `_rest`, which shrinks with each of them. It only refers to the
// file, which therefore has to outlive it.
class Reader
{
public:
	explicit Reader(const AssetBytes& file) : _file(file), _rest(file.View()) {}

	template <Plain T>
	void operator()(T& value)
	{
		// Copied rather than cast: after a name of five letters, for example, the next number lies
		// at no aligned place.
		std::memcpy(static_cast<void*>(&value), Take(sizeof value), sizeof value);
	}
	void operator()(std::string& text)
	{
		const std::size_t count = Count(1);
		text.assign(Take(count), count);
	}
	void operator()(AssetBytes& bytes)
	{
		const std::size_t count = Count(1);
		bytes = _file.Part({ Take(count), count });
	}
	template <Plain T>
	void operator()(std::vector<T>& list)
	{
		const std::size_t count = Count(sizeof(T));
		// Count has already shown that so many items are in the file, so the list cannot grow
		// larger than what is left of it.
		list.resize(count);
		// An empty list may have a null data(), which memcpy must not be given.
		if (count > 0)
			std::memcpy(static_cast<void*>(list.data()), Take(count * sizeof(T)), count * sizeof(T));
	}
	template <class T>
	void operator()(std::vector<T>& list)
	{
		// Every item takes at least four bytes, so that a damaged count cannot ask for all the memory there is.
		const std::size_t count = Count(4);
		for (std::size_t i = 0; i < count; ++i)
			Fields(*this, list.emplace_back());
	}
	void operator()(ModelValue& value)
	{
		std::uint8_t kind = 0;
		(*this)(kind);
		// First puts an empty value of the right type into the variant; the visit below then reads
		// into whatever it holds.
		switch (kind)
		{
		case 0:
			value = float();
			break;
		case 1:
			value = Vec4();
			break;
		case 2:
			value = std::string();
			break;
		default:
			throw ModelError("a material has a value of an unknown kind");
		}
		std::visit(*this, value);
	}
	bool IsAtEnd() const { return _rest.empty(); }

private:
	// Reads a number of items and refuses it when the rest cannot hold so many of `size` bytes.
	// Dividing avoids a product that might overflow: with 100 bytes left and 12 for each item, 8
	// pass and 9 throw.
	std::size_t Count(std::size_t size)
	{
		std::uint32_t count = 0;
		(*this)(count);
		if (count > _rest.size() / size)
			throw ModelError("the file ends too early");
		return count;
	}
	// The pointer leads into the file itself, and the next call starts behind the bytes given out
	// here.
	const char* Take(std::size_t size)
	{
		if (size > _rest.size())
			throw ModelError("the file ends too early");
		const char* taken = _rest.data();
		_rest.remove_prefix(size);
		return taken;
	}

	const AssetBytes& _file;
	std::string_view _rest;
};

// One list of fields serializes and deserializes.

template <class File>
void Fields(File& file, ModelNode& node)
{
	// A bool travels as a byte, since a bool filled with any byte of a file might hold no valid
	// value. When writing, the last line only gives the node back what it had.
	std::uint8_t hidden = node.isHidden;
	// The comma operator keeps the order from left to right; arguments of one call would not
	// promise that.
	file(node.name), file(node.parent), file(node.position), file(node.rotation), file(node.scale), file(node.mesh), file(hidden);
	node.isHidden = hidden != 0;
}

template <class File>
void Fields(File& file, ModelBlendShape& shape)
{
	file(shape.name), file(shape.deltas);
}

template <class File>
void Fields(File& file, ModelMesh& mesh)
{
	// Vertices, indices, parts and bones go as whole blocks; blend shapes hold a name and a list
	// and go one by one.
	file(mesh.name), file(mesh.vertices), file(mesh.indices), file(mesh.parts), file(mesh.bones), file(mesh.blendShapes);
	file(mesh.lowest), file(mesh.highest);
}

template <class File>
void Fields(File& file, std::pair<std::string, ModelValue>& property)
{
	file(property.first), file(property.second);
}

// Lets a list of strings, such as the keywords, take the same way as a list of structs.
template <class File>
void Fields(File& file, std::string& text)
{
	file(text);
}

template <class File>
void Fields(File& file, ModelMaterial& material)
{
	file(material.name), file(material.shader), file(material.properties), file(material.keywords);
}

template <class File>
void Fields(File& file, ModelPicture& picture)
{
	file(picture.name), file(picture.file);
}

template <class File>
void Fields(File& file, ClipEvent& event)
{
	file(event.time), file(event.operation), file(event.argument);
}

template <class File>
void Fields(File& file, ClipTrack& track)
{
	std::uint8_t target = track.target, relative = track.isRelative;
	file(track.node), file(track.property), file(target), file(relative), file(track.times), file(track.values);
	// Tested before the cast, so that the track never holds a number outside of the enum. The test
	// needs Field to stay the last target.
	if (target > ClipTrack::Field)
		throw ModelError("a clip moves something unknown");
	track.target = static_cast<ClipTrack::eTarget>(target);
	track.isRelative = relative != 0;
}

template <class File>
void Fields(File& file, Clip& clip)
{
	std::uint8_t loops = clip.loops;
	file(clip.name), file(clip.length), file(clip.frameRate), file(loops), file(clip.tracks), file(clip.events);
	clip.loops = loops != 0;
}

template <class File>
void Fields(File& file, Model& model)
{
	file(model.name), file(model.nodes), file(model.meshes), file(model.materials), file(model.pictures), file(model.clips);
}

void Check(bool good, const char* complaint)
{
	if (!good)
		throw ModelError(complaint);
}

// The wide signed index holds both an int of -1, which fails, and the largest 32-bit index without
// changing either.
template <class List>
bool Has(const List& list, std::int64_t index)
{
	return index >= 0 && static_cast<std::uint64_t>(index) < list.size();
}

bool AreFinite(std::span<const float> numbers)
{
	return std::all_of(numbers.begin(), numbers.end(), [](float number) { return std::isfinite(number); });
}

void CheckMesh(const ModelMesh& mesh, const Model& model)
{
	for (const std::uint32_t index : mesh.indices)
		Check(Has(mesh.vertices, index), "a triangle has a corner that does not exist");
	for (const ModelPart& part : mesh.parts)
	{
		// The sum needs 64 bits: 4294967295 + 3 would wrap to 2 in 32 bits and pass. Indices come
		// in threes, one triangle each.
		Check(std::uint64_t(part.firstIndex) + part.indexCount <= mesh.indices.size() && part.indexCount % 3 == 0,
			"a part of a mesh leaves its triangles");
		Check(Has(model.materials, part.material), "a mesh uses a material that does not exist");
	}
	// A vertex names its bones by one byte each, which reaches from 0 to 255.
	Check(mesh.bones.size() <= 256, "a mesh has more than 256 bones");
	for (const ModelBone& bone : mesh.bones)
		Check(Has(model.nodes, bone.node), "a mesh hangs on a bone that does not exist");
	// All four numbers must be valid, even those with weight 0, so unused ones have to name an
	// existing bone such as 0. Without bones they are not looked at.
	if (!mesh.bones.empty())
		for (const ModelVertex& vertex : mesh.vertices)
			Check(std::all_of(vertex.bones, vertex.bones + 4, [&](int bone) { return Has(mesh.bones, bone); }),
				"a corner hangs on a bone that does not exist");
	for (const ModelBlendShape& shape : mesh.blendShapes)
		for (const ModelBlendShape::Delta& delta : shape.deltas)
			Check(Has(mesh.vertices, delta.vertex), "a blend shape moves a corner that does not exist");
}

void CheckClip(const Clip& clip)
{
	Check(std::isfinite(clip.length) && clip.length >= 0, "a clip has no sensible length");
	for (const ClipTrack& track : clip.tracks)
	{
		// Empty times are ruled out first, because the remainder here and Width() below divide by
		// their number.
		Check(!track.times.empty() && track.values.size() % track.times.size() == 0,
			"a track of a clip has not one value for each time");
		const std::size_t width = track.WidthOf(track.target);
		// A rotation with 3 times needs exactly 12 values; a field with 3 times may have 3, 6, 9
		// or 12.
		Check(width == 0 ? track.Width() >= 1 && track.Width() <= 4 : track.Width() == width,
			"a track of a clip has not the numbers that it needs");
		// Comes before the test of order: comparisons with NaN are false, so is_sorted alone could
		// let one through.
		Check(AreFinite(track.times) && AreFinite(track.values), "a track of a clip holds something that is no number");
		// Equal neighbours count as sorted, which keeps jumps allowed.
		Check(std::is_sorted(track.times.begin(), track.times.end()), "the times of a clip are not in order");
	}
}

} // namespace

void CheckModel(const Model& model)
{
	for (std::size_t i = 0; i < model.nodes.size(); ++i)
	{
		const ModelNode& node = model.nodes[i];
		// The first node can only have -1. As each parent has a smaller index, there are no
		// circles, and one pass from the front meets parents before children.
		Check(node.parent >= -1 && node.parent < static_cast<int>(i), "a node stands before its parent");
		Check(node.mesh == -1 || Has(model.meshes, node.mesh), "a node shows a mesh that does not exist");
	}
	for (const ModelMesh& mesh : model.meshes)
		CheckMesh(mesh, model);
	for (const Clip& clip : model.clips)
		CheckClip(clip);
}

std::string WriteModel(const Model& model)
{
	Writer writer;
	// The writer takes references to things that may change, so the constants need variables.
	std::uint32_t mark = kModelMark, version = kVersion;
	writer(mark), writer(version);
	// The list of fields serves reading as well and asks for a model that may change; the writer leaves it as it is.
	Fields(writer, const_cast<Model&>(model));
	// Without the move, returning a member would copy the whole file.
	return std::move(writer.file);
}

Model ReadModel(const AssetBytes& file)
{
	Reader reader(file);
	std::uint32_t mark = 0, version = 0;
	reader(mark), reader(version);
	// The mark comes before the version, so that a foreign file is not reported as an old model.
	Check(mark == kModelMark, "this is no packed model");
	Check(version == kVersion, "the model was packed by another version: pack it again");
	Model model;
	Fields(reader, model);
	// Bytes left over show that file and fields disagree about the layout, even when each single
	// count was possible.
	Check(reader.IsAtEnd(), "the file goes on after its end");
	CheckModel(model);
	return model;
}

Model LoadModel(std::string_view address, const AssetBytes& file)
{
	// Catches every standard exception, not just ModelError, so running out of memory while
	// reading ends in the box, too.
	try
	{
		return ReadModel(file);
	}
	catch (const std::exception& error)
	{
		Log::Error("Model '" + std::string(address) + "' cannot be read: " + error.what() + ". A box stands in for it.");
		return StandInModel();
	}
}

Model StandInModel()
{
	Model model;
	model.name = "StandIn";
	model.materials.push_back({ "StandIn", "DravixToon", { { "_BaseColor", Vec4(0.8f, 0.3f, 0.8f, 1) } }, {} });
	ModelMesh& mesh = model.meshes.emplace_back();
	mesh.name = "StandIn";
	// These bounds are written by hand and must fit the corners computed below: a cube with edges
	// of 0.5 that stands on y = 0.
	mesh.lowest = { -0.25f, 0, -0.25f };
	mesh.highest = { 0.25f, 0.5f, 0.25f };
	// Each side has four corners of its own, since a shared corner could have only one normal.
	// That makes 24 vertices and 36 indices.
	for (const Vec3& normal : { kRight, -kRight, kUp, -kUp, kForward, -kForward })
	{
		// Must not be parallel to the normal, or the cross product would be zero and the side
		// would shrink to a line.
		const Vec3 across = normal.y != 0 ? kRight : kUp;
		const Vec3 along = glm::cross(normal, across);
		const std::uint32_t first = static_cast<std::uint32_t>(mesh.vertices.size());
		for (const Vec2& corner : { Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1) })
		{
			ModelVertex& vertex = mesh.vertices.emplace_back();
			// For the top, `across` is (1, 0, 0) and `along` (0, 0, -1); the corner (-1, -1)
			// becomes (-1, 1, 1), and after scaling and lifting (-0.25, 0.5, 0.25).
			vertex.position = (normal + across * corner.x + along * corner.y) * 0.25f + Vec3(0, 0.25f, 0);
			vertex.normal = normal;
			// Brings -1 to 1 into 0 to 1.
			vertex.uv = corner * 0.5f + 0.5f;
		}
		// Two triangles that turn the same way, so that no half of a side faces inwards. On the
		// third side `first` is 8, and they begin with 8, 10, 9.
		for (const std::uint32_t corner : { 0u, 2u, 1u, 0u, 3u, 2u })
			mesh.indices.push_back(first + corner);
	}
	mesh.parts.push_back({ 0, static_cast<std::uint32_t>(mesh.indices.size()), 0 });
	model.nodes.emplace_back().name = "StandIn";
	model.nodes[0].mesh = 0;
	return model;
}
