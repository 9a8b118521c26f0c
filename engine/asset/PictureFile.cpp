/*
 * Reads and writes a picture without parts, as a head of fixed size with the pixels straight
 * behind it. Read tests mark, sides and length before it takes the pixels.
 */
#include "engine/asset/PictureFile.h"

#include <cstdint>
#include <cstring>

namespace
{

constexpr std::string_view kPictureMark = "DravixP1";
constexpr int32_t kLargestSide = 16384;

struct PictureHead
{
	char mark[8];
	int32_t width, height;
	char zero[48];
};
static_assert(sizeof(PictureHead) == 64);

} // namespace

PictureFile PictureFile::Read(const AssetBytes& bytes)
{
	PictureHead head;
	const std::string_view file = bytes.View();
	if (file.size() < sizeof(head) || !IsPicture(file))
		throw AssetError("This is no packed picture.");
	std::memcpy(&head, file.data(), sizeof(head));
	// The length must fit exactly: 2 by 3 pixels need 64 + 24 = 88 bytes. The sides are tested
	// first, which keeps the product small.
	if (head.width < 1 || head.height < 1 || head.width > kLargestSide || head.height > kLargestSide ||
		file.size() != sizeof(head) + size_t(4) * head.width * head.height)
		throw AssetError("The size of a packed picture is wrong.");
	return { head.width, head.height, bytes.Part(file.substr(sizeof(head))) };
}

std::string PictureFile::Write() const
{
	PictureHead head{ {}, width, height, {} };
	std::memcpy(head.mark, kPictureMark.data(), sizeof(head.mark));
	return std::string(reinterpret_cast<const char*>(&head), sizeof(head)).append(pixels.View());
}
