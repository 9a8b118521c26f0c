// Pictures and drawings become pixels. "Icon/1.svg" is loaded as "Icon/1.png", like a picture.

#include "tools/packer/Converter.h"
#include "tools/packer/Image.h"

#include "engine/core/Text.h"

namespace
{

class PictureConverter : public Converter
{
public:
	std::string JobOf(std::string_view path) const override
	{
		// Without the ending, "Icon/1.png" and "Icon/1.svg" give the same job name, which is how
		// two files can meet in one job. Convert refuses such a pair.
		return path.ends_with(".png") || path.ends_with(".svg") ? std::string(WithoutEnding(path)) : std::string();
	}
	std::string SettingsOf(std::string_view path, const Packing& packing) const override
	{
		if (!path.ends_with(".svg"))
			return {};
		// Gives text such as "128 128 #ffffff". Convert splits it at the spaces again, so both
		// sides must agree on the three parts and their order.
		const PictureRule rule = packing.PictureFor(path);
		return std::to_string(rule.width) + " " + std::to_string(rule.height) + " " + rule.color;
	}
	std::string Version() const override { return "picture 1"; }

	Converted Convert(const Job& job, Faults& faults) const override
	{
		if (job.files.size() > 1)
		{
			faults.Add({ job.files[1]->path },
				"There is also " + job.files[0]->path + ". Delete one of the two: both have the same address.");
			return {};
		}
		const SourceFile& file = *job.files.front();
		DrawingSize size;
		// A .png comes with empty settings, which do not make three parts, so its size keeps the
		// defaults.
		if (const std::vector<std::string_view> settings = Split(job.settings, ' '); settings.size() == 3)
			size = { ParseDouble(settings[0]), ParseDouble(settings[1]), 1, std::string(settings[2]) };
		Image image = Image::FromFile(file.path, file.Read(), size);
		image.SpreadColors();
		return { { { job.name + ".png", image.ToPicture() } }, {} };
	}
};

} // namespace

std::unique_ptr<Converter> MakePictureConverter() { return std::make_unique<PictureConverter>(); }
