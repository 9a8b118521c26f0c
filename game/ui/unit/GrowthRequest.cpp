// The request that makes a unit grow, and its celebration.
#include "game/ui/unit/UIUnitGrowthUnit.h"

#include "game/base/UISounds.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Goods.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/Messages.h"
#include "game/ui/unit/GrowthResults.h"

static constexpr int kEffectSound = 74;
static constexpr float kLevelUpEffectSeconds = 0.5f;
static constexpr float kStarEffectSeconds = 1;

// Leads from the chosen materials to a running Grow. A stale choice, an unready preview, an
// uncovered cost or an unconfirmed warning ends it on the way, before anything is sent.
void UIUnitGrowthUnit::Increase()
{
	// One step at a time: a second tap during the request or the celebration must not send
	// another.
	if (_operation.IsRunning() || !Owner().IsActive())
		return;
	const GameInfo& info = GameInfo::Instance();
	// A unit may have been locked or sold since it was chosen. The player then sees the new choice before paying for it.
	const int pieces = GetMaterialCount(_choice.Chosen());
	if (_isListOpen)
		RefreshMaterialSelectPopup(false);
	// Only the number of pieces is compared. If five were chosen and the refresh leaves four, the
	// player sees the new figures and has to tap again.
	if (GetMaterialCount(_choice.Chosen()) != pieces)
		return RefreshIncreaseInfo();

	// Made after the refresh, from what is still chosen. The same preview is checked, warned about
	// and sent.
	GrowthPreview preview = PreviewGrowth(info, _step, _choice.Chosen());
	if (!preview.isReady)
		return;
	// A step with a recipe is checked against that recipe for one go, the others against their
	// gold alone.
	if (preview.recipe ? !IsCheckReqItem(info, *preview.recipe, 1, true)
					   : !IsCheckGoods(info, eGOODSTYPE::GOLD, preview.gold, true))
		return;
	const std::string_view warning = GetGrowthWarning(info, _step, preview.materials);
	// The player may answer the warning much later. The lambda therefore owns copies of the step
	// and the preview, and tests again that this object still exists and that no other operation
	// has begun.
	const auto grow = [self = Ref(*this), step = _step, preview = std::move(preview)] {
		if (!self || self->_operation.IsRunning())
			return;
		self->_isCelebrating = false;
		self->_operation.Start(self->Grow(step, preview));
	};
	if (warning.empty())
		grow();
	else
		AskLoss(Text("NoticeTitle"), Text(warning), grow);
}

static Request Send(const GrowthStep& step, const GrowthPreview& preview)
{
	const int64_t uid = step.unit->UnitUID;
	switch (step.kind)
	{
	case eGrowth::Level:
		return Send_ReqUnitGrowExpLv(uid, preview.materials, preview.gold);
	case eGrowth::Grade:
		return Send_ReqUnitGradeUp({ uid }, preview.materials, preview.gold);
	case eGrowth::Evolution:
		return Send_ReqUnitEvoUp(uid, preview.materials, preview.gold);
	// Leaves the switch for the return below, so every path returns a request without a default
	// case that would hide a forgotten kind.
	case eGrowth::Skill:
		break;
	}
	return Send_ReqUnitSkillUp(uid, step.skillIndex, preview.materials, preview.gold);
}

static Task ShowSkillResult(const GrowthStep& step, const UnitData& before)
{
	const GameInfo& info = GameInfo::Instance();
	return ShowUntilClosed<UIUnitSkillResultPopup>(
		[level = GetOwnSkill(info, before, step.skillIndex).Level, skill = GetOwnSkill(info, *step.unit, step.skillIndex),
			row = before.TableData](UIUnitSkillResultPopup& popup) { popup.SetData(level, skill, row); });
}

// The parameters are taken by value, because the coroutine goes on after its caller's variables
// are gone.
Task UIUnitGrowthUnit::Grow(GrowthStep step, GrowthPreview preview)
{
	const GameInfo& info = GameInfo::Instance();
	// A copy, since `step.unit` shows the grown unit once the reply is in. The power is taken now
	// for the same reason.
	const UnitData before = *step.unit;
	const int beforePower = before.GetUnitPower(info);
	const Reply reply = co_await Send(step, preview);
	// Without a good reply it ends here: no celebration, no hooks, and the material list stays as
	// it is.
	if (!reply)
		co_return;

	_isCelebrating = true;
	if (step.kind == eGrowth::Level)
		co_await CelebrateLevelUp(before, step.unit);
	else if (step.kind != eGrowth::Skill)
		co_await CelebrateStar(step);
	// Level and star steps finish after their popups, a skill step before its popup.
	Finish(step);
	if (step.kind == eGrowth::Skill)
		co_await ShowSkillResult(step, before);
	// A level step that only added experience, say from early to late in level 12, reports no
	// change of power.
	if (step.kind != eGrowth::Level || step.unit->Level > before.Level)
		_hooks.powerChanged(beforePower, step.unit->GetUnitPower(info));
}

/// The figure behind it celebrates, too.
static Task PlayEffect(Object* effect, float seconds, eAnimation joy)
{
	LobbyUnitManager::Instance().ChangeUnitAnimation(joy, GameInfo::Instance().BattleConfig.LobbyInitIdleAni);
	const auto block = CommonUIManager::Instance().HoldBlock();
	UISounds::Instance().PlayUISnd(kEffectSound);
	TweenerPlay(*effect);
	co_await Seconds(seconds);
}

Task UIUnitGrowthUnit::CelebrateLevelUp(UnitData before, UnitRef unit)
{
	{
		// The inner braces drop this block as soon as the slide ends. PlayEffect holds its own,
		// and neither is held while the popup waits to be closed.
		const auto block = CommonUIManager::Instance().HoldBlock();
		const TaskHandle slide = kLevelUpRoot->Gauge().PlayLevelUp(before, *unit);
		co_await slide;
	}
	if (unit->Level <= before.Level)
		co_return;
	HideMaterialSelectPopup(true); // it would cover the figure that is celebrated
	co_await PlayEffect(kLvUpEffectObj, kLevelUpEffectSeconds, eAnimation::BuffResponse);
	Task result =
		ShowUntilClosed<UIUnitLevelUpResultPopup>([unit, level = before.Level](auto& popup) { popup.SetData(unit, level); });
	co_await result;
}

Task UIUnitGrowthUnit::CelebrateStar(GrowthStep step)
{
	// Grow sends only grade-ups and evolutions here, so whatever is not a grade-up is an
	// evolution.
	const bool isGrade = step.kind == eGrowth::Grade;
	HideMaterialSelectPopup(true);
	co_await PlayEffect(isGrade ? kGradeUpEffectObj : kEvoUpEffectObj, kStarEffectSeconds, eAnimation::Win);
	const auto setData = [unit = step.unit](auto& popup) { popup.SetData(unit); };
	Task result =
		isGrade ? ShowUntilClosed<UIUnitGradeUpResultPopup>(setData) : ShowUntilClosed<UIUnitEvolutionResultPopup>(setData);
	co_await result;
}

void UIUnitGrowthUnit::Finish(const GrowthStep& step)
{
	_isCelebrating = false;
	HideMaterialSelectPopup(false);
	_hooks.grown(step);
	// A preview without materials tells whether the unit can still be levelled. Only then does the
	// list come back.
	if (step.kind == eGrowth::Level && PreviewGrowth(GameInfo::Instance(), step, {}).isOpen)
		ShowMaterialSelectPopup(false);
}
