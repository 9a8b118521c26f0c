#include "engine/animation/Readers.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Figure.h"
#include "engine/asset/Assets.h"
#include "engine/asset/ModelFile.h"
#include "engine/audio/Audio.h"

/// What a designer wrote by hand: read when somebody plays it, not when it is loaded.
struct AnimationText
{
	std::string text;
};

void AddAnimationReaders(World& world)
{
	Assets& assets = world.Get<Assets>();
	Audio& audio = world.Get<Audio>();

	assets.AddReader<Figure>({ ".model" }, [&assets](const AssetFile& file) {
		return std::make_shared<Figure>(LoadModel(file.address, file.bytes.View()),
			[&assets](const std::string& address) { return assets.Load<Texture>(address); });
	});
	assets.AddReader<AudioClip>({ ".ogg" }, [&audio](const AssetFile& file) {
		return audio.MakeClip(file.address, std::string(file.bytes.View()));
	});
	assets.AddReader<AnimationText>({ ".anim", ".controller", ".timeline" }, [](const AssetFile& file) {
		return std::make_shared<AnimationText>(AnimationText{ std::string(file.bytes.View()) });
	});

	audio.SetLoader([&assets](const std::string& address) { return assets.Load<AudioClip>(address); });
	world.Get<Animation>().SetSource([&assets](const std::string& address) -> std::optional<std::string> {
		const std::shared_ptr<AnimationText> file = assets.Load<AnimationText>(address);
		return file != nullptr ? std::optional(file->text) : std::nullopt;
	});
}
