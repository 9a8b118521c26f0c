#include "game/demo/GalleryPages.h"

#include "engine/animation/AnimationController.h"
#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Template.h"
#include "engine/widget/Label.h"
#include "engine/widget/ScrollView.h"

#include <algorithm>
#include <cctype>

static constexpr float kPause = 0.7f; // between two showings of an effect

template <class T>
static T& FindIn(World& world)
{
	if (T* found = world.FindFirst<T>(true))
		return *found;
	throw std::runtime_error("The scene has no " + ClassInfo::Of<T>().Name() + ".");
}

// Choices ---------------------------------------------------------------------------------------------------------------

void GalleryChoice::Fill(const std::vector<std::string>& names)
{
	kRow->Owner().SetActive(false);
	const std::vector<Object*> rows = kGrid->Owner().Children();
	for (Object* row : rows)
		if (row != &kRow->Owner())
			row->DestroyNow();
	for (const std::string& name : names)
		Add(name);
	if (std::find(names.begin(), names.end(), _chosen) == names.end())
		_chosen = names.empty() ? "" : names.front();
	for (Object* row : kGrid->Owner().Children())
		row->Find<Toggle>()->Set(row->Name() == _chosen, true);
	kGrid->Reposition();
	ToStart();
	if (onChosen && !_chosen.empty())
		onChosen(_chosen);
}

void GalleryChoice::ToStart() const { kGrid->Owner().FindAbove<ScrollView>()->ResetPosition(); }

void GalleryChoice::Add(const std::string& name)
{
	Object& object = kRow->Owner().Clone(&kGrid->Owner());
	object.SetName(name);
	for (Label* label : object.FindAllInTree<Label>(true))
		label->SetText(name);
	object.SetActive(true);
	object.Find<Toggle>()->changed.Add([this, &object] {
		if (!object.Find<Toggle>()->Value())
			return;
		_chosen = object.Name();
		onChosen(_chosen);
	});
}

// Figures ---------------------------------------------------------------------------------------------------------------

GalleryStage& GalleryFigures::Stage() const { return FindIn<GalleryStage>(GetWorld()); }

static std::string NameOf(const std::string& model)
{
	std::string name = model.substr(model.find('_') + 1);
	name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
	return name;
}

void GalleryFigures::OnActivated()
{
	kStates->onChosen = [this](const std::string& state) { Stage().Play(state); };
	kFigures->onChosen = [this](const std::string& name) { ShowFigure(name); };
	std::vector<std::string> names;
	for (const std::string& model : models)
		names.push_back(NameOf(model));
	kFigures->Fill(names);
}

void GalleryFigures::ShowFigure(const std::string& name)
{
	const auto model = std::find_if(models.begin(), models.end(), [&](const std::string& one) { return NameOf(one) == name; });
	Stage().ShowFigure(*model);
	std::vector<std::string> states;
	if (const AnimationController* controller = Stage().Controller())
		for (const ClipPtr& clip : controller->GetController()->clips)
			states.push_back(clip->name);
	kStates->Fill(states);
	OnChange_Slow(kSlow->Value());
}

void GalleryFigures::OnFrame()
{
	if (!kZoom->IsDragged())
		kZoom->SetValue(Stage().Zoom(), true);
}

void GalleryFigures::OnChange_Zoom(float zoom) { Stage().SetZoom(zoom); }

void GalleryFigures::OnChange_Slow(bool slow) { Stage().SetSpeed(slow ? 0.2f : 1); }

// Effects ---------------------------------------------------------------------------------------------------------------

void GalleryEffects::OnActivated()
{
	kEffects->onChosen = [this](const std::string& name) {
		for (const GalleryEffect& effect : effects)
			if (effect.name == name)
				_repeat.Start(Repeat(effect));
	};
	FindIn<GalleryStage>(GetWorld()).SetZoom(0);
	std::vector<std::string> names;
	for (const GalleryEffect& effect : effects)
		names.push_back(effect.name);
	kEffects->Fill(names);
}

void GalleryEffects::OnDeactivated()
{
	_repeat.Cancel();
	if (_shown)
		_shown->Destroy();
}

Vec3 GalleryEffects::PlaceOnFigure() const
{
	const GalleryStage& stage = FindIn<GalleryStage>(GetWorld());
	const Vec3 ground = stage.Owner().Position();
	switch (_place)
	{
	case eGalleryPlace::Ground:
		return ground;
	case eGalleryPlace::Front:
		return ground + Vec3(0, 0, 0.7f);
	case eGalleryPlace::Body:
		return ground + Vec3(0, stage.Height() * 0.55f, 0.4f);
	case eGalleryPlace::Head:
		break;
	}
	const Object* head = stage.Figure().figure->FindBelow("Bip001 Head");
	return head != nullptr ? head->Position() + Vec3(0, 0.38f, 0) : ground + Vec3(0, stage.Height(), 0);
}

void GalleryEffects::OnLateFrame()
{
	if (_shown)
		_shown->SetPosition(PlaceOnFigure());
}

Task GalleryEffects::Repeat(GalleryEffect effect)
{
	if (_shown)
		_shown->DestroyNow();
	const std::string address = "Effect/Common/" + effect.name + ".prefab";
	const std::shared_ptr<Template> made = GetWorld().Get<Assets>().Load<Template>(address);
	if (made == nullptr)
	{
		Log::Error("There is no effect '" + address + "'.");
		co_return;
	}
	GalleryStage& stage = FindIn<GalleryStage>(GetWorld());
	_shown = &made->Build(GetWorld(), &stage.Owner());
	_place = effect.place;
	while (_shown)
	{
		if (!effect.state.empty())
			stage.Play(effect.state);
		const auto isOver = [this] {
			const auto systems = _shown->FindAllInTree<ParticleSystem>();
			return !systems.empty() &&
				std::none_of(systems.begin(), systems.end(), [](const auto* one) { return one->IsAlive(false); });
		};
		co_await Until(isOver);
		co_await Seconds(kPause);
		_shown->SetActive(false);
		_shown->SetActive(true);
	}
}

// Timeline --------------------------------------------------------------------------------------------------------------

TimelinePlayer& GalleryTimeline::Player() const { return FindIn<TimelinePlayer>(GetWorld()); }

void GalleryTimeline::OnActivated()
{
	FindIn<GalleryStage>(GetWorld()).Owner().SetActive(false);
	Player().Owner().SetActive(true);
	Bind();
	OnClick_Play();
}

void GalleryTimeline::OnDeactivated()
{
	if (GetWorld().IsChangingScene() || GetWorld().IsQuitting())
		return;
	Player().Owner().SetActive(false);
	FindIn<GalleryStage>(GetWorld()).Owner().SetActive(true);
}

/// What the timeline does not find on its stage is a figure there, or a caption on this page.
void GalleryTimeline::Bind() const
{
	TimelinePlayer& player = Player();
	for (const TimelinePlayer::Output& output : player.Outputs())
	{
		if (output.object != nullptr)
			continue;
		const Object* place = player.Owner().FindBelow(output.track);
		if (const FigureView* view = place != nullptr ? place->Find<FigureView>() : nullptr; view != nullptr && view->figure)
			player.Bind(output.track, *view->figure);
		else if (Object* caption = Owner().FindBelow(output.track))
			player.Bind(output.track, *caption);
	}
}

/// One that holds its end counts as playing, but nothing moves any more.
bool GalleryTimeline::IsRunning() const { return Player().IsPlaying() && Player().Time() < Player().Duration(); }

void GalleryTimeline::OnClick_Play()
{
	TimelinePlayer& player = Player();
	if (IsRunning())
		player.Pause();
	else
	{
		if (player.Time() >= player.Duration())
			player.Stop();
		player.Play();
	}
}

void GalleryTimeline::OnFrame()
{
	kPlaySpr->SetSprite(IsRunning() ? "icon_pause" : "icon_play");
	if (!kTime->IsDragged())
		kTime->SetValue(Player().Time() / Player().Duration(), true);
}

void GalleryTimeline::OnChange_Time(float share)
{
	Player().SetTime(share * Player().Duration());
	Player().Show();
}
