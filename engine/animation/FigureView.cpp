#include "engine/animation/FigureView.h"

#include "engine/animation/AnimationController.h"
#include "engine/animation/SpringBones.h"
#include "engine/asset/Assets.h"
#include "engine/asset/ModelFile.h"
#include "engine/core/Log.h"
#include "engine/render/SkinnedRenderer.h"

namespace
{
/// The models that were read on worker threads and are still held by somebody.
struct PreloadedFigures : Service
{
	explicit PreloadedFigures(World&) {}
	std::map<std::string, std::weak_ptr<Figure>> byAddress;
};

/// Textures outside the model need the asset store, which lives on the main thread.
struct NeedsMainThread : std::exception
{
};
} // namespace

static std::shared_ptr<Figure> ReadOnWorker(const std::string& address, const AssetBytes& bytes)
{
	try
	{
		return std::make_shared<Figure>(
			LoadModel(address, bytes), [](const std::string&) -> TexturePtr { throw NeedsMainThread(); });
	}
	catch (const std::exception&)
	{
		return nullptr; // the blocking load takes over, and reports what is damaged
	}
}

TaskOf<std::shared_ptr<Figure>> FigureView::Preload(World& world, std::string address)
{
	std::weak_ptr<Figure>& known = world.Get<PreloadedFigures>().byAddress[address];
	if (!known.expired())
		co_return known.lock();
	const std::shared_ptr<AssetBytes> bytes = co_await world.Get<Assets>().LoadAsync<AssetBytes>(address);
	if (bytes == nullptr)
		co_return nullptr;
	const auto read = [address, bytes] { return ReadOnWorker(address, *bytes); };
	const std::shared_ptr<Figure> figure = co_await InWorker(read);
	if (known.expired())
		known = figure;
	co_return known.lock();
}

void FigureView::OnCreated() { Build(); }

std::shared_ptr<Figure> FigureView::Load(const std::string& address)
{
	Assets& assets = GetWorld().Get<Assets>();
	std::weak_ptr<Figure>& known = GetWorld().Get<PreloadedFigures>().byAddress[address];
	const std::shared_ptr<Figure> loaded = known.expired() ? assets.Load<Figure>(address) : known.lock();
	known = loaded;
	if (loaded == nullptr && !assets.Has(address)) // a damaged one has been reported by the store
		Log::Error("There is no model '" + address + "' for '" + Owner().Path() + "'.");
	return _loaded.emplace_back(loaded);
}

void FigureView::Build()
{
	// A copy of a view already has its figure, and a failed load is not tried twice.
	if (model.empty() || figure || !_loaded.empty())
		return;
	const std::shared_ptr<Figure> loaded = Load(model);
	if (loaded == nullptr)
		return;
	figure = &loaded->Build(GetWorld(), &Owner());
	for (Drawable* part : figure->FindAllInTree<Drawable>(true))
		part->receivesShadows = receivesShadows;
	const std::shared_ptr<Figure> animated = clips.empty() ? loaded : Load(clips);
	if (animated == nullptr || animated->Clips().empty())
		return;
	AnimationController& controller = figure->GetOrAdd<AnimationController>();
	SpringBones::AddTo(*figure);
	if (!states.empty())
		controller.SetController(GetWorld().Get<Animation>().LoadController(states, animated->Clips()));
	else if (animated != loaded)
		controller.SetController(MakeController(animated->Clips()));
	if (!state.empty())
		controller.Play(state);
}

AnimationController* FigureView::Controller() const { return figure ? figure->Find<AnimationController>() : nullptr; }

Bounds FigureView::Body() const
{
	Bounds body;
	if (figure)
		for (const SkinnedRenderer* part : figure->FindAllInTree<SkinnedRenderer>())
			body.Add(part->WorldBounds());
	return body;
}
