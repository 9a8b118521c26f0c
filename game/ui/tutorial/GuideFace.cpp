/*
 * Derives the guide's face from the clip her body plays. Each frame reads the body's state, fades
 * a finished gesture back to rest, and plays a face when the clip's name has changed. Activation
 * clears the remembered name, so the next frame with a body state chooses a face afresh.
 */
#include "game/ui/tutorial/GuideFace.h"

#include "engine/animation/AnimationController.h"
#include "engine/animation/FigureView.h"
#include "game/ui/lobby/LobbyUIManager.h"

using enum eFaceAnimation;

static constexpr float kTalkSeconds = 1.4f;
static constexpr const char* kAtRest = "VN01"; // after a gesture

/// The bearings for talk leave the face to whoever speaks. Other clips have one of their own.
static constexpr std::pair<std::string_view, eFaceAnimation> kFaces[] = {
	{ "VN01", FaceIdle },
	{ "VN02", MouthSmile },
	{ "VN03", FaceSerious },
	{ "VN04", FacePanic },
	{ "VN05", FaceSmile },
};

void GuideFace::OnActivated()
{
	FaceController::OnActivated();
	_bearing.clear();
	Talk(kTalkSeconds);
}

void GuideFace::OnDeactivated()
{
	if (const LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && !GetWorld().IsQuitting())
		lobby->SetPresent(unitId, true);
	FaceController::OnDeactivated();
}

void GuideFace::OnFrame()
{
	FaceController::OnFrame();
	// Repeated each frame, so a lobby that appears later is covered too; OnDeactivated undoes it.
	if (const LobbyUIManager* lobby = LobbyUIManager::Instance())
		lobby->SetPresent(unitId, false);
	const FigureView* view = Owner().Find<FigureView>();
	AnimationController* body = view ? view->Controller() : nullptr;
	if (!body)
		return;
	const AnimationController::StateInfo now = body->Current();
	// Looping clips pass 1 as well, hence the test of `loops`. Without the test of Next() the fade
	// would start again while one is under way.
	if (now.clip && !now.clip->loops && now.normalizedTime >= 1 && !body->Next())
		body->CrossFadeInSeconds(kAtRest, 0.3f);
	if (now.name == _bearing)
		return;
	_bearing = now.name;
	const auto face = std::ranges::find(kFaces, _bearing, &std::pair<std::string_view, eFaceAnimation>::first);
	Play(face != std::end(kFaces) ? face->second : Idle01);
}
