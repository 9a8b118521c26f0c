#include "engine/animation/FigureView.h"

#include "engine/animation/AnimationController.h"
#include "engine/animation/SpringBones.h"
#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/SkinnedRenderer.h"

void FigureView::OnCreated()
{
	if (!figure) // a copy of a view already has one
		Build();
}

void FigureView::SetModel(std::string address)
{
	if (address == model && figure)
		return;
	model = std::move(address);
	if (figure)
		figure->DestroyNow();
	Build();
}

void FigureView::Build()
{
	if (model.empty())
		return;
	const std::shared_ptr<Figure> loaded = GetWorld().Get<Assets>().Load<Figure>(model);
	if (loaded == nullptr)
	{
		Log::Error("There is no model '" + model + "' for '" + Owner().Path() + "'.");
		return;
	}
	figure = &loaded->Build(GetWorld(), &Owner());
	for (Drawable* part : figure->FindAllInTree<Drawable>(true))
		part->receivesShadows = receivesShadows;
	if (AnimationController* controller = Controller())
	{
		SpringBones::AddTo(*figure);
		if (!states.empty())
			controller->SetController(GetWorld().Get<Animation>().LoadController(states, loaded->Clips()));
		if (!state.empty())
			controller->Play(state);
	}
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
