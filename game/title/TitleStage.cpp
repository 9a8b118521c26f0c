#include "game/title/TitleStage.h"

#include "engine/animation/AnimationController.h"
#include "engine/asset/Assets.h"
#include "engine/render/Drawable.h"
#include "engine/widget/WidgetTweens.h"
#include "game/title/TitleUIManager.h"

#include <cmath>
#include <numbers>

// Light layers: the pupils have a light of their own, so that the sunset does not turn them orange.
static constexpr unsigned kPlacesLight = 1;
static constexpr unsigned kPupilsLight = 2;

void TitleFigure::Build()
{
	_figure = GetWorld().Get<Assets>().LoadBuiltIn<Figure>(model);
	if (!_figure)
		return;
	Object& made = _figure->Build(GetWorld(), &Owner());
	for (Drawable* drawable : made.FindAllInTree<Drawable>())
		drawable->lightLayers = isPlace ? kPlacesLight : kPupilsLight;
	if (AnimationController* controller = clip.empty() ? nullptr : made.Find<AnimationController>())
		controller->Play(clip, 0, startsAt);
}

Task TitleStage::Build()
{
	co_await Until([] { return !TitleUIManager::Instance() || TitleUIManager::Instance()->TitlePopup(); });
	co_await NextFrame();
	for (TitleFigure* figure : kFigures)
	{
		figure->Build();
		co_await NextFrame();
	}
	kCamera->SetActive(true);
	co_await NextFrame(); // the first picture takes longest, and would swallow half of the fade
	co_await NextFrame();
	TweenAlpha::Begin(*kCurtain, 0.8f, 0);
}

void Sway::OnLateFrame()
{
	if (!GetWorld().Get<Renderer>().IsSoftware())
		_time += GetWorld().FrameTime();
	const float angle = _time / seconds * 2 * std::numbers::pi_v<float>;
	// Up and down at another beat than to the sides, so that it never seems to repeat itself.
	const Vec3 offset = distance * Vec3(std::sin(angle), std::sin(angle * 0.7f), std::sin(angle * 0.4f));
	Owner().SetLocalPosition(_start + offset);
	Owner().LookAt(target);
}
