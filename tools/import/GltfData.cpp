/*
 * Splits a .glb file into its JSON description and its block of numbers, then reads ranges of that
 * block as floats or whole numbers. An accessor names a buffer view and the view names a range of
 * the block, so a read goes from ReadAccessor through Entry and View to the bytes. Nothing of the
 * block is copied on the way, so the bytes given to the constructor must outlive the object and
 * its views.
 */
#include "tools/import/GltfData.h"

#include "tools/import/Gltf.h"

#include <algorithm>
#include <cstring>

// Copies the bytes instead of casting the pointer, since the position need not be aligned for a
// 32-bit number.
static std::uint32_t ReadWord(std::string_view file, std::size_t at)
{
	if (at + 4 > file.size())
		throw GltfError("the file ends too early");
	std::uint32_t word;
	std::memcpy(&word, file.data() + at, 4);
	return word;
}

GltfData::GltfData(std::string_view file)
{
	constexpr std::uint32_t kFile = 0x46546c67, kText = 0x4e4f534a, kNumbers = 0x004e4942;
	if (ReadWord(file, 0) != kFile || ReadWord(file, 4) != 2)
		throw GltfError("this is no binary glTF 2.0 file");
	// The chunks start after a header of 12 bytes. Each has its size, its kind and then its data;
	// the first of each known kind counts, and others are skipped.
	for (std::size_t at = 12; at < file.size();)
	{
		const std::size_t size = ReadWord(file, at);
		const std::uint32_t kind = ReadWord(file, at + 4);
		// The two reads above have shown that at + 8 lies within the file, so this subtraction
		// cannot wrap round.
		if (size > file.size() - at - 8)
			throw GltfError("the file ends too early");
		const std::string_view chunk = file.substr(at + 8, size);
		if (kind == kText && _root.is_null())
			_root = Json::parse(chunk);
		else if (kind == kNumbers && _numbers.empty())
			_numbers = chunk;
		at += 8 + size;
	}
	if (!_root.is_object())
		throw GltfError("the file has no description");
}

const Json& GltfData::Entry(const char* list, std::size_t index) const
{
	const auto found = _root.find(list);
	if (found == _root.end() || index >= found->size())
		throw GltfError(std::string("there is no entry ") + std::to_string(index) + " in '" + list + "'");
	return (*found)[index];
}

std::string_view GltfData::View(std::size_t index) const
{
	const Json& view = Entry("bufferViews", index);
	if (view.value("buffer", 0) != 0 || Entry("buffers", 0).contains("uri"))
		throw GltfError("numbers in other files are not read: save everything in one .glb");
	const std::size_t start = view.value("byteOffset", std::size_t(0)), size = view.at("byteLength");
	// Compared by subtraction, because start + size could overflow. With 100 bytes of numbers, a
	// start of 90 leaves 10, so a size of 20 is refused.
	if (start > _numbers.size() || size > _numbers.size() - start)
		throw GltfError("a buffer view leaves the file");
	return _numbers.substr(start, size);
}

template <class Source, class Number>
static Number Convert(const char* at, [[maybe_unused]] bool fraction)
{
	Source source;
	std::memcpy(&source, at, sizeof source);
	// An unsigned byte of 255 becomes 1. Signed types reach one step further down than up, so -128
	// / 127 is raised to -1. Whole-number results ignore the flag.
	if constexpr (std::is_integral_v<Source> && std::is_floating_point_v<Number>)
		if (fraction)
			return std::max(static_cast<Number>(source) / static_cast<Number>(std::numeric_limits<Source>::max()), Number(-1));
	return static_cast<Number>(source);
}

// Chooses the converter once for a whole accessor and sets `size` to the bytes of one number.
// Where whole numbers are wanted, floats are refused: their case then runs on to the throw.
template <class Number>
static Number (*ConverterOf(int kind, std::size_t& size))(const char*, bool)
{
	switch (kind)
	{
	case 5120:
		size = 1;
		return &Convert<std::int8_t, Number>;
	case 5121:
		size = 1;
		return &Convert<std::uint8_t, Number>;
	case 5122:
		size = 2;
		return &Convert<std::int16_t, Number>;
	case 5123:
		size = 2;
		return &Convert<std::uint16_t, Number>;
	case 5125:
		size = 4;
		return &Convert<std::uint32_t, Number>;
	case 5126:
		if constexpr (std::is_floating_point_v<Number>)
		{
			size = 4;
			return &Convert<float, Number>;
		}
	}
	throw GltfError("an accessor has numbers of an unknown kind");
}

static std::size_t WidthOf(const std::string& type)
{
	for (const auto& [name, width] : { std::pair("SCALAR", 1), { "VEC2", 2 }, { "VEC3", 3 }, { "VEC4", 4 }, { "MAT4", 16 } })
		if (type == name)
			return static_cast<std::size_t>(width);
	throw GltfError("an accessor has the unknown type '" + type + "'");
}

template <class Number>
std::vector<Number> GltfData::ReadAccessor(std::size_t index, std::size_t width) const
{
	const Json& accessor = Entry("accessors", index);
	if (accessor.contains("sparse"))
		throw GltfError("sparse accessors are not read");
	const std::size_t count = accessor.at("count");
	const std::size_t own = WidthOf(accessor.at("type"));
	// More numbers than asked for are fine: of a VEC4 read with width 3, the fourth is passed
	// over.
	if (own < width)
		throw GltfError("an accessor has too few numbers for each entry");
	std::size_t size = 0;
	const auto convert = ConverterOf<Number>(accessor.at("componentType"), size);
	const bool fraction = accessor.value("normalized", false);

	// Every entry takes at least a byte, so that no file can ask for more memory than it is long.
	const std::string_view view = View(accessor.at("bufferView"));
	const std::size_t start = accessor.value("byteOffset", std::size_t(0));
	std::size_t stride = Entry("bufferViews", accessor.at("bufferView")).value("byteStride", std::size_t(0));
	if (stride == 0)
		stride = size * own;
	// The last entry needs only its own bytes, not a full stride. 48 bytes of tightly packed VEC3
	// floats give (48 - 12) / 12 = 3, so up to 4 entries pass. Dividing avoids the overflow that
	// multiplying by a huge count could bring.
	if (count > 0 &&
		(start > view.size() || size * own > view.size() - start || count - 1 > (view.size() - start - size * own) / stride))
		throw GltfError("an accessor leaves its buffer view");

	std::vector<Number> numbers;
	numbers.reserve(count * width);
	for (std::size_t i = 0; i < count; ++i)
		for (std::size_t k = 0; k < width; ++k)
			numbers.push_back(convert(view.data() + start + i * stride + k * size, fraction));
	return numbers;
}

std::vector<float> GltfData::Numbers(std::size_t accessor, std::size_t width) const
{
	return ReadAccessor<float>(accessor, width);
}

std::vector<std::uint32_t> GltfData::WholeNumbers(std::size_t accessor, std::size_t width) const
{
	return ReadAccessor<std::uint32_t>(accessor, width);
}
