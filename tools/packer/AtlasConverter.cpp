// A folder "UI/Common.atlas" with pictures and drawings becomes one picture, "UI/Common.png", and its index,
// "UI/Common.atlas". A file "atlas.xml" in the folder may say more about its sprites:
//
//     <atlas scale="2">                                                   pixels for each unit of the design
//       <sprite name="frm_box" border="12 12 12 12" bleed="4 4 4 4"/>     left, bottom, right, top, in units
//       <sprite name="ico_home" size="40 40" color="#ffffff"/>            for drawings
//     </atlas>
//
// A drawing may say so itself: <svg data-border="12 12 12 12" data-bleed="4 4 4 4">.

#include "tools/packer/Converter.h"
#include "tools/packer/Image.h"

#include "engine/core/Suggest.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <sstream>

#include <pugixml.hpp>

namespace
{

// x and y are the place of the picture itself, without the edge around it; Arrange fills them in.
// Border and bleed stay text and go into the index as they were written.
struct Sprite
{
	std::string name;
	std::string border, bleed;
	Image image;
	int x = 0, y = 0;
};

/// Around each sprite its own edge goes on, so that smoothing and smaller copies do not mix in the neighbours.
constexpr int kEdge = 4;

/// Puts the sprites side by side, in rows of falling height.
Image Arrange(std::vector<Sprite>& sprites)
{
	// Only these pointers are sorted. The sprites keep their own order, which is also the order of
	// the index.
	std::vector<Sprite*> order;
	double area = 0;
	int width = 64;
	for (Sprite& sprite : sprites)
	{
		order.push_back(&sprite);
		area += double(sprite.image.width + 2 * kEdge) * (sprite.image.height + 2 * kEdge);
		while (width < sprite.image.width + 2 * kEdge)
			width *= 2;
	}
	// The width is a power of two that holds the widest sprite and is no less than the side of a
	// square of the whole area. A single sprite of 100 x 50 takes 108 x 58 with its edge, so the
	// width is 128.
	while (width < std::sqrt(area))
		width *= 2;
	// Sprites of equal height keep their order, so the same input is arranged in the same way
	// again.
	std::stable_sort(
		order.begin(), order.end(), [](const Sprite* a, const Sprite* b) { return a->image.height > b->image.height; });
	int x = 0, y = 0, row = 0;
	for (Sprite* sprite : order)
	{
		// The width holds any single sprite, so one that starts a new row fits into it.
		if (x + sprite->image.width + 2 * kEdge > width)
		{
			x = 0;
			y += row;
			row = 0;
		}
		sprite->x = x + kEdge;
		sprite->y = y + kEdge;
		x += sprite->image.width + 2 * kEdge;
		row = std::max(row, sprite->image.height + 2 * kEdge);
	}
	// Rounds the height up to a multiple of 4: 58 becomes 60.
	return Image(width, (y + row + 3) / 4 * 4);
}

// Goes kEdge pixels beyond the sprite on each side, the room that Arrange has left. Clamping
// repeats the border there: x = -4 still reads column 0. A pixel is 4 bytes.
void Copy(const Sprite& sprite, Image& atlas)
{
	const Image& from = sprite.image;
	for (int y = -kEdge; y < from.height + kEdge; ++y)
		for (int x = -kEdge; x < from.width + kEdge; ++x)
			std::memcpy(atlas.At(sprite.x + x, sprite.y + y),
				from.At(std::clamp(x, 0, from.width - 1), std::clamp(y, 0, from.height - 1)), 4);
}

class AtlasConverter : public Converter
{
public:
	// "UI/Common.atlas/frm_box.png" belongs to the job "UI/Common". A path outside such a folder
	// gives an empty string.
	std::string JobOf(std::string_view path) const override
	{
		const size_t folder = path.find(".atlas/");
		return folder == std::string_view::npos ? std::string() : std::string(path.substr(0, folder));
	}
	std::string Version() const override { return "atlas 3"; }

	Converted Convert(const Job& job, Faults& faults) const override
	{
		// The notes are read before any picture, wherever they stand among the files, because Draw
		// looks up each sprite in them. Without notes, `atlas` is an empty node, whose attributes
		// give their defaults.
		pugi::xml_document notes;
		for (const SourceFile* file : job.files)
			if (IsNotes(*file))
				ReadNotes(*file, job, notes, faults);
		const pugi::xml_node atlas = notes.child("atlas");
		std::vector<Sprite> sprites;
		for (const SourceFile* file : job.files)
		{
			// One file that fails is reported and left out, and the others go on, so that a single
			// run shows all faults.
			try
			{
				if (!IsNotes(*file))
					sprites.push_back(Draw(*file, atlas));
			}
			catch (const std::exception& error)
			{
				faults.Add({ file->path }, error.what());
			}
		}
		Image whole = Arrange(sprites);
		// Checked before copying; an atlas that is too large gives no output at all, not even an
		// index.
		if (whole.width > 8192 || whole.height > 8192)
		{
			faults.Add({ job.name + ".atlas" },
				"All sprites together need more than 8192 x 8192 pixels. Divide them among two atlases.");
			return {};
		}
		for (const Sprite& sprite : sprites)
			Copy(sprite, whole);
		return { { { job.name + ".png", whole.ToPicture() },
					 { job.name + ".atlas", Index(sprites, atlas.attribute("scale").as_string("1")) } },
			{} };
	}

private:
	static std::string NameOf(const SourceFile& file)
	{
		// Without a slash, rfind gives npos, and npos + 1 is 0, so the whole path is taken.
		return std::string(WithoutEnding(std::string_view(file.path).substr(file.path.rfind('/') + 1)));
	}
	static bool IsNotes(const SourceFile& file) { return file.path.ends_with("/atlas.xml"); }

	static Sprite Draw(const SourceFile& file, const pugi::xml_node& atlas)
	{
		if (!file.path.ends_with(".png") && !file.path.ends_with(".svg"))
			throw std::runtime_error("An atlas is made of .png and .svg files only. Move this one elsewhere.");
		const std::string bytes = file.Read();
		Sprite sprite{ NameOf(file) };
		const pugi::xml_node note = atlas.find_child_by_attribute("sprite", "name", sprite.name.c_str());
		pugi::xml_document drawing;
		if (file.path.ends_with(".svg"))
			drawing.load_buffer(bytes.data(), bytes.size());
		// The entry in atlas.xml wins over the drawing's own attribute. If neither is there, the
		// text is empty and Index leaves it out. For a .png, `drawing` stays empty, so only the
		// entry counts.
		sprite.border = note.attribute("border").as_string(drawing.child("svg").attribute("data-border").value());
		sprite.bleed = note.attribute("bleed").as_string(drawing.child("svg").attribute("data-bleed").value());

		double width = 0, height = 0;
		// The sprite's own size comes first, then one set on the whole atlas. Without either, both
		// numbers stay 0.
		std::istringstream(note.attribute("size").as_string(atlas.attribute("size").value())) >> width >> height;
		sprite.image = Image::FromFile(file.path, bytes,
			{ width, height, atlas.attribute("scale").as_double(1), note.attribute("color").as_string("#ffffff") });
		sprite.image.SpreadColors();
		return sprite;
	}

	static std::string Index(const std::vector<Sprite>& sprites, const char* scale)
	{
		pugi::xml_document index;
		pugi::xml_node root = index.append_child("atlas");
		root.append_attribute("scale") = scale;
		for (const Sprite& sprite : sprites)
		{
			// Left, top, width and height in pixels of the atlas, without the edge: the first
			// sprite placed, if 100 x 50, gets "4 4 100 50".
			const std::string area = std::to_string(sprite.x) + " " + std::to_string(sprite.y) + " " +
				std::to_string(sprite.image.width) + " " + std::to_string(sprite.image.height);
			pugi::xml_node entry = root.append_child("sprite");
			entry.append_attribute("name") = sprite.name.c_str();
			entry.append_attribute("area") = area.c_str();
			if (!sprite.border.empty())
				entry.append_attribute("border") = sprite.border.c_str();
			if (!sprite.bleed.empty())
				entry.append_attribute("bleed") = sprite.bleed.c_str();
		}
		std::ostringstream text;
		index.save(text, "", pugi::format_raw);
		return text.str();
	}

	static void ReadNotes(const SourceFile& file, const Job& job, pugi::xml_document& notes, Faults& faults)
	{
		const std::string text = file.Read();
		const pugi::xml_parse_result result = notes.load_buffer(text.data(), text.size());
		// Notes that cannot be parsed are reported at the line where parsing stopped, and their
		// names are not checked.
		if (!result)
			return faults.Add({ file.path, Faults::LineAt(text, result.offset) },
				std::string(result.description()) + ". Close what is open before this place.");
		std::vector<std::string> names;
		for (const SourceFile* other : job.files)
			names.push_back(NameOf(*other));
		// An entry has to match a file by its name without the ending. One that matches nothing is
		// reported at its own line, with a suggestion drawn from the names that exist.
		for (const pugi::xml_node sprite : notes.child("atlas").children("sprite"))
			if (const std::string name = sprite.attribute("name").value();
				std::find(names.begin(), names.end(), name) == names.end())
				faults.Add({ file.path, Faults::LineAt(text, sprite.offset_debug()) },
					"There is no picture '" + name + "' in this folder. " + Suggest(name, names));
	}
};

} // namespace

std::unique_ptr<Converter> MakeAtlasConverter() { return std::make_unique<AtlasConverter>(); }
