/*
 * Warms up the materials below an object, one a frame so that the work is spread out, and takes
 * one material for each distinct main texture.
 */
#include "game/ui/summon/GachaDirectors.h"

#include "engine/render/Renderer.h"
#include "game/screens/director/DirectorUIManager.h"

#include <algorithm>

static Task WarmUpOneByOne(std::vector<MaterialPtr> materials)
{
	for (const MaterialPtr& material : materials)
	{
		co_await NextFrame();
		const std::vector<MaterialPtr> one(1, material);
		World::Current().Get<Renderer>().WarmUp(one);
	}
}

void WarmUp(const Object& root)
{
	std::vector<MaterialPtr> materials;
	std::vector<TexturePtr> textures;
	for (const Drawable* drawable : root.FindAllInTree<Drawable>(true))
		for (const MaterialPtr& material : drawable->SharedMaterials())
		{
			// Materials without a main texture share the null entry, so only the first of them is
			// kept.
			TexturePtr texture = material != nullptr ? material->GetTexture("_MainTex") : nullptr;
			if (material == nullptr || std::find(textures.begin(), textures.end(), texture) != textures.end())
				continue;
			textures.push_back(std::move(texture));
			materials.push_back(material);
		}
	// The task owns the list, as it runs on after this call has returned.
	DirectorUIManager::Instance().StartTask(WarmUpOneByOne(std::move(materials)));
}
