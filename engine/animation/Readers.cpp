/*
 * Ties the asset store to figures, sound and animation: it registers readers by file ending and
 * gives audio and animation functions that fetch through the store.
 */
#include "engine/animation/Readers.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Figure.h"
#include "engine/asset/Assets.h"
#include "engine/asset/ModelFile.h"
#include "engine/audio/Audio.h"

void AddAnimationReaders(World& world)
{
	Assets& assets = world.Get<Assets>();
	Audio& audio = world.Get<Audio>();

	// Pictures outside the model are loaded through the same store while the figure is being made.
	assets.AddReader<Figure>({ ".model" }, [&assets](const AssetFile& file) {
		return std::make_shared<Figure>(
			LoadModel(file.address, file.bytes), [&assets](const std::string& address) { return assets.Load<Texture>(address); });
	});
	assets.AddReader<AudioClip>(
		{ ".ogg" }, [&audio](const AssetFile& file) { return audio.MakeClip(file.address, std::string(file.bytes.View())); });
	audio.SetLoader([&assets](const std::string& address) { return assets.Load<AudioClip>(address); });
	world.Get<Animation>().SetSource([&assets](const std::string& address) { return assets.ReadFile(address); });
}
