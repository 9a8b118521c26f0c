#include "game/characters/model/Gaze.h"

#include "engine/animation/HeadLookAt.h"
#include "engine/device/Input.h"
#include "game/characters/events/AniEvent.h"
#include "game/characters/model/FaceController.h"

static constexpr float kNoticed = 4;          // pixels that the pointer moves in a frame
static constexpr float kWidestAngle = 32;     // of the head, on top of what the clips do
static constexpr float kGazeQuickness = 4.5f; // shares of the remaining way each second
static constexpr float kBeforeTheFace = 0.7f; // heights of a figure from its head to the spot that it looks at
static constexpr float kFarAway = 2.2f;       // heights of a figure to the side
static constexpr float kAside = 0.55f;        // the spot lies no further to the side, or the face would be turned away

void Gaze::OnActivated()
{
	_head = Owner().FindBelow("Bip001 Head");
	_neck = Owner().GetOrAdd<HeadLookAt>();
	_neck->widestAngle = kWidestAngle;
	_neck->quickness = kGazeQuickness;
	_lastPointer = GetWorld().Get<Input>().PointerPosition();
	_pointerLeft = _glanceLeft = 0;
}

void Gaze::Glance(Object& at, float seconds)
{
	_glance = at;
	_glanceLeft = seconds;
}

bool Gaze::FollowPointer()
{
	const Camera* camera = Camera::FindForLayer(GetWorld(), Owner().Layer());
	if (camera == nullptr)
		return false;
	const Vec3 head = _head->Position(), ahead = camera->Owner().Forward();
	const float height = glm::distance(head, Owner().Position());
	const ViewRay ray = camera->RayThroughScreen(_lastPointer);
	const Vec3 spot = ray.origin + ray.direction * (glm::dot(head - ray.origin, ahead) / glm::dot(ray.direction, ahead));
	const float aside = glm::distance(spot, head);
	if (aside > height * kFarAway)
		return false;
	if (!_spot)
		_spot = Owner().AddChild("GazeSpot");
	const float share = std::min(1.0f, height * kAside / std::max(aside, 0.001f));
	_spot->SetPosition(head + (spot - head) * share - ahead * (height * kBeforeTheFace));
	return true;
}

/// A sleeper's head stays where it is, and so does that of somebody who acts.
bool Gaze::StandsAbout() const
{
	const AniEvent* model = Owner().Find<AniEvent>();
	const eAnimation type = model != nullptr ? model->curAniType() : eAnimation::LobbyIdle01;
	return type == eAnimation::LobbyIdle01 || type == eAnimation::Idle01 || type == eAnimation::BattleIdle ||
		type == eAnimation::WinIdle;
}

void Gaze::OnFrame()
{
	const float seconds = GetWorld().FrameTime();
	_glanceLeft -= seconds;
	_pointerLeft -= seconds;
	const Vec2 pointer = GetWorld().Get<Input>().PointerPosition();
	if (glm::distance(pointer, std::exchange(_lastPointer, pointer)) > kNoticed)
		_pointerLeft = curiosity;
	if (!_head || !_neck)
		return;
	if (!StandsAbout())
		_neck->target = nullptr;
	else if (_glanceLeft > 0 && _glance)
		_neck->target = _glance;
	else if (_pointerLeft > 0 && FollowPointer())
		_neck->target = _spot;
	else
		_neck->target = nullptr;
}

void Company::Watch(const Object& figure, float seconds) const
{
	Object* head = figure.FindBelow("Bip001 Head");
	for (Gaze* gaze : Members())
		if (head != nullptr && gaze->Head() != head)
			gaze->Glance(*head, seconds);
}

void Company::Invite(Object& model)
{
	Gaze& gaze = model.GetOrAdd<Gaze>();
	gaze.curiosity = 0;
	_guests.emplace_back(gaze);
}

std::vector<Gaze*> Company::Members() const
{
	std::vector<Gaze*> members = Owner().FindAllInTree<Gaze>();
	for (const Ref<Gaze>& guest : _guests)
		if (guest && guest->IsActive())
			members.push_back(guest.Get());
	return members;
}

void Company::OnFrame()
{
	_untilGlance -= GetWorld().FrameTime();
	if (_untilGlance > 0)
		return;
	_untilGlance = _random.Float(3, 7);
	std::vector<Gaze*> all = Members();
	std::erase_if(all, [](const Gaze* gaze) { return gaze->Head() == nullptr || !gaze->IsFree(); });
	if (all.size() < 2)
		return;
	Gaze* first = all[static_cast<std::size_t>(_random.Range(0, static_cast<int>(all.size())))];
	std::erase(all, first);
	const auto distance = [first](
							  const Gaze* other) { return glm::distance(first->Head()->Position(), other->Head()->Position()); };
	Gaze* second = *std::ranges::min_element(all, {}, distance);
	first->Glance(*second->Head(), 2.2f);
	second->Glance(*first->Head(), 1.8f);
	for (const Gaze* gaze : { first, second })
		if (FaceController* face = gaze->Owner().Find<FaceController>())
			face->Smile();
}
