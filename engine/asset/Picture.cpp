/*
 * Reads and writes pictures that may carry named sprites. Read cuts the pieces from the front with
 * a Cutter, which throws as soon as bytes run out; Write appends the same pieces in the same
 * order, so the two have to change together.
 */
#include "engine/asset/Picture.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace
{

constexpr std::string_view kMark = "DravixP1";
constexpr size_t kPixelsAt = 64;
constexpr int32_t kLargestSide = 16384;

struct Head
{
	char mark[8];
	int32_t width, height;
	uint32_t parts;
	uint32_t zero[3];
};
// Head is copied as raw bytes, so its layout is the format: 8 + 4 + 4 + 4 + 12.
static_assert(sizeof(Head) == 32);

class Cutter
{
public:
	explicit Cutter(std::string_view bytes) : _left(bytes) {}

	std::string_view Take(size_t size)
	{
		if (size > _left.size())
			throw AssetError("The picture is cut off.");
		const std::string_view taken = _left.substr(0, size);
		_left.remove_prefix(size);
		return taken;
	}
	template <class T>
	T Take()
	{
		T value;
		std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
		return value;
	}
	size_t Left() const { return _left.size(); }

private:
	std::string_view _left;
};

template <class T>
void Append(std::string& out, const T& value)
{
	out.append(reinterpret_cast<const char*>(&value), sizeof(T));
}

} // namespace

const PicturePart* Picture::FindPart(std::string_view name) const
{
	const auto part = std::find_if(parts.begin(), parts.end(), [&](const PicturePart& each) { return each.name == name; });
	return part != parts.end() ? &*part : nullptr;
}

Picture Picture::Read(const AssetBytes& bytes)
{
	Cutter cutter(bytes.View());
	const auto head = cutter.Take<Head>();
	if (std::string_view(head.mark, sizeof(head.mark)) != kMark)
		throw AssetError("This is no packed picture.");
	if (head.width < 1 || head.height < 1 || head.width > kLargestSide || head.height > kLargestSide)
		throw AssetError("The picture has an impossible size.");
	// Skips the 32 bytes between the head and the pixels.
	cutter.Take(kPixelsAt - sizeof(head));
	Picture picture;
	picture.width = head.width;
	picture.height = head.height;
	// With both sides checked, this is at most 4 * 16384 * 16384 = 1073741824 bytes.
	picture.pixels = AssetBytes(cutter.Take(size_t(4) * head.width * head.height), std::make_shared<AssetBytes>(bytes));

	// Refuses a false number before the list grows: 100 bytes left hold at most 3 parts of 32.
	if (head.parts > cutter.Left() / (8 * sizeof(int32_t)))
		throw AssetError("The picture is cut off.");
	for (uint32_t i = 0; i < head.parts; ++i)
	{
		int32_t n[8];
		for (int32_t& number : n)
			number = cutter.Take<int32_t>();
		// Subtracting avoids a sum that might overflow. In a picture 100 wide, a part at x = 90
		// may be 10 wide at most.
		if (n[0] < 0 || n[1] < 0 || n[2] < 0 || n[3] < 0 || n[2] > head.width - n[0] || n[3] > head.height - n[1])
			throw AssetError("A part of the picture lies outside of it.");
		picture.parts.push_back({ {}, n[0], n[1], n[2], n[3], n[4], n[5], n[6], n[7] });
	}
	// The names follow the numbers of all parts, hence a second loop. The inner Take gives the
	// length, the outer one the text.
	for (PicturePart& part : picture.parts)
		part.name = cutter.Take(cutter.Take<uint32_t>());
	return picture;
}

std::string Picture::Write() const
{
	std::string out;
	Head head{ {}, width, height, static_cast<uint32_t>(parts.size()), {} };
	std::memcpy(head.mark, kMark.data(), sizeof(head.mark));
	Append(out, head);
	// Fills up with zeros from 32 to 64, where Read expects the pixels.
	out.resize(kPixelsAt);
	out += pixels.View();
	for (const PicturePart& part : parts)
		for (const int32_t number : { part.x, part.y, part.width, part.height, part.left, part.right, part.top, part.bottom })
			Append(out, number);
	for (const PicturePart& part : parts)
	{
		Append(out, static_cast<uint32_t>(part.name.size()));
		out += part.name;
	}
	return out;
}
