// glTF models: "Char/Rina.glb" is loaded as "Char/Rina.model".

#include "tools/packer/Converter.h"

#include "engine/asset/ModelFile.h"
#include "tools/import/Gltf.h"
#include "tools/packer/Image.h"

namespace
{

// Makes one model of each .glb file and reports the textures that its materials name. It keeps no
// state, so jobs can be converted side by side. What ReadGltf or Image::FromPng throws becomes a
// fault in Packer::Convert.
class ModelConverter : public Converter
{
public:
	std::string JobOf(std::string_view path) const override
	{
		return path.ends_with(".glb") ? std::string(WithoutEnding(path)) : std::string();
	}
	// Part of each result's key: raise it when the output changes, or old results stay in use.
	std::string Version() const override { return "model 3"; }

	Converted Convert(const Job& job, Faults&) const override
	{
		// "Char/Rina" gives "Rina". Without a slash, npos + 1 is 0 and the whole name remains.
		Model model = ReadGltf(job.files.front()->Read(), job.name.substr(job.name.rfind('/') + 1));
		// Decoded here once, not by the player's device at each loading.
		for (ModelPicture& picture : model.pictures)
			picture.file = AssetBytes(Image::FromPng(picture.file.View()).ToPicture());
		// Mentions for the packer. Values that start with '#' are left out.
		std::vector<std::string> textures;
		for (const ModelMaterial& material : model.materials)
			for (const auto& [_, value] : material.properties)
				if (const auto* address = std::get_if<std::string>(&value); address != nullptr && !address->starts_with('#'))
					textures.push_back(*address);
		return { { { job.name + ".model", WriteModel(model) } }, std::move(textures) };
	}
};

} // namespace

std::unique_ptr<Converter> MakeModelConverter() { return std::make_unique<ModelConverter>(); }
