#include "game/battle/scene/flow/Bystanders.h"

#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "game/battle/scene/units/BattleUnit.h"

static constexpr float kFadeSeconds = 0.15f;
static constexpr float kFastestMove = 0.7f; // metres a frame
static constexpr float kMargin = 60;        // so that whoever is in a new shot stays there for a while

bool Bystanders::IsCut()
{
	const Vec3 position = Camera::FindMain(GetWorld())->Owner().Position();
	return glm::distance(std::exchange(_lastPosition, position), position) > kFastestMove;
}

void Bystanders::Fade(BattleUnit& pupil, bool visible, float step)
{
	const auto found = _alpha.find(pupil.BattleUnitID);
	const float before = found != _alpha.end() ? found->second : 1;
	const float alpha = Clamp01(before + (visible ? step : -step));
	if (alpha == before)
		return;
	pupil.SetUnitMaterialsAlpha(alpha);
	pupil.VisibleEffectBone(alpha == 1);
	EffectManager::Instance().VisibleBuffEffect(pupil, alpha == 1);
	if (alpha == 1)
		_alpha.erase(found);
	else
		_alpha[pupil.BattleUnitID] = alpha;
}

/// Whoever is seen from the front and close by, while she gathers strength, has the picture to herself.
static bool IsPortrait(const Object& eye, const BattleUnit* actor)
{
	constexpr float kClose = 4, kFromFront = -0.6f;
	return actor != nullptr && actor->IsPlayer() && glm::distance(eye.Position(), actor->Position()) < kClose &&
		dot(eye.Forward(), actor->Owner().Forward()) < kFromFront;
}

void Bystanders::OnLateFrame()
{
	BattleManager* battle = BattleManager::Find();
	const Camera* camera = Camera::FindMain(GetWorld());
	if (battle == nullptr || !battle->HasModel() || camera == nullptr)
		return;
	const eBattleState state = battle->GetQuestState();
	if (state != eBattleState::Action && state != eBattleState::TurnEnd)
		_isAttack = false;
	else if (const BattleUnit* target = battle->Playback().GetMainTargetUnit()) // null between two actions
		_isAttack = !target->IsPlayer();
	const bool isCut = IsCut();
	const float step = isCut || !_isAttack ? 1 : GetWorld().FrameTime() / kFadeSeconds;
	const bool isPortrait = IsPortrait(camera->Owner(), battle->CurrentUnit());
	const Lens lens{ camera->Owner().Position(), camera->Owner().Rotation(), camera->fieldOfView, camera->Aspect() };
	for (BattleUnit* pupil : battle->Units().AllyUnitList())
		if (!pupil->IsDead() && !pupil->IsOnLayer(eLayer::HideUnit))
		{
			const bool mayStay = !isPortrait && (isCut || !_alpha.contains(pupil->BattleUnitID));
			Fade(*pupil, !_isAttack || pupil->IsActing() || (mayStay && IsWhole(lens, *pupil, isCut ? kMargin : 0)), step);
		}
}
