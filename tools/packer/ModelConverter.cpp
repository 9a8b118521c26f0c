// glTF models: "Char/Rina.glb" is loaded as "Char/Rina.model".

#include "tools/packer/Converter.h"

#include "engine/asset/ModelFile.h"
#include "tools/import/Gltf.h"

namespace
{

class ModelConverter : public Converter
{
public:
	std::string JobOf(std::string_view path) const override
	{
		return path.ends_with(".glb") ? std::string(WithoutEnding(path)) : std::string();
	}
	std::string Version() const override { return "model 1"; }

	Converted Convert(const Job& job, Faults&) const override
	{
		const Model model = ReadGltf(job.files.front()->Read(), job.name.substr(job.name.rfind('/') + 1));
		std::vector<std::string> textures;
		for (const ModelMaterial& material : model.materials)
			for (const auto& [_, value] : material.properties)
				if (const auto* address = std::get_if<std::string>(&value))
					textures.push_back(*address);
		return { { { job.name + ".model", WriteModel(model) } }, std::move(textures) };
	}
};

} // namespace

std::unique_ptr<Converter> MakeModelConverter() { return std::make_unique<ModelConverter>(); }
