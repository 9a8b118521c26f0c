/*
 * Dyes a costume by giving its materials a mask and three colours, or strips the mask again. Both
 * go through DyeableMaterials and so choose materials by the same test. A flag records that a dye
 * was applied, which lets OnSceneStart clear leftover masks without wiping a dye set earlier.
 */
#include "game/characters/model/CostumeBody.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/services/ResourceMgr.h"

std::vector<MaterialPtr> CostumeBody::DyeableMaterials() const
{
	std::vector<MaterialPtr> dyeable;
	// A renderer listed in `meshes` counts only if it is also below this object.
	for (Drawable* mesh : Owner().FindAllInTree<Drawable>(true))
		if (meshes.empty() || std::count(meshes.begin(), meshes.end(), Ref<Drawable>(mesh)) > 0)
			for (const MaterialPtr& material : mesh->OwnMaterials())
				if (material != nullptr && material->GetFloat("_UsePartsColor") >= 1)
					dyeable.push_back(material);
	return dyeable;
}

void CostumeBody::SetCostumeDyeing(const Color& red, const Color& green, const Color& blue) const
{
	const TexturePtr mask = ResourceMgr::Instance().LoadAsset<Texture>(TexPartsColor, Application::Instance().ResType());
	if (mask == nullptr)
	{
		// Leaves before the flag is set, so the materials stay as they are and OnSceneStart still
		// strips their masks.
		Log::Error("There is no dye mask '" + TexPartsColor + "' for '" + Owner().Path() + "'.");
		return;
	}
	_isDyed = true;
	for (const MaterialPtr& material : DyeableMaterials())
	{
		material->SetTexture("_PartsColorMask", mask);
		material->SetColor("_PartsColorR", red);
		material->SetColor("_PartsColorG", green);
		material->SetColor("_PartsColorB", blue);
	}
}

void CostumeBody::RemoveDyeing() const
{
	for (const MaterialPtr& material : DyeableMaterials())
		material->SetTexture("_PartsColorMask", nullptr);
}

void CostumeBody::OnSceneStart()
{
	if (!_isDyed)
		RemoveDyeing();
}
