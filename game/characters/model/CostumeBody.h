/// The costume of a model that can be dyed: it starts undyed, whatever mask its materials came with.
#pragma once

#include "engine/render/Drawable.h"

class CostumeBody : public Component
{
public:
	FIELDS(CostumeBody, meshes, TexPartsColor)

	/// One colour for each channel of the mask. Materials without "_UsePartsColor" are left alone.
	void SetCostumeDyeing(const Color& red, const Color& green, const Color& blue) const;
	void RemoveDyeing() const;

	std::vector<Ref<Drawable>> meshes; // empty: all below its object
	std::string TexPartsColor;         // address of the mask

protected:
	void OnSceneStart() override;

private:
	std::vector<MaterialPtr> DyeableMaterials() const;

	mutable bool _isDyed = false;
};
