/*
 * Keeps one list of chosen step numbers and draws the rows, emblems, slider, bonus and bars from
 * it. SetData has to come before InitComponent, which looks up the stage and its steps. Taps,
 * slider drags and the reset and all buttons go through OnCallBack_ChallengeListSlot, which
 * replaces the list and calls Renewal. OnClick_Save then notes the choice by stage and passes it
 * on.
 */
#include "game/ui/stages/UIDungeonChallengeDetailPopup.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageNames.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/team/UIBattleDetailPopup.h"

void UIChallengeListSlot::UpdateSlot(const ChallengeMissionRow& step, bool isSelected, std::function<void(int)> callback)
{
	_step = step.SlotIdx;
	_callBack = std::move(callback);
	kIconSpr->SetSprite(GetChallengeIcon(step.SlotIdx));
	kDescLabel->SetText(FLocalizeString::Instance().GetText_SkillDesc(step.Desc, kDescLabel->GetColor()));
	for (Object* mark : kSelectObjList)
		mark->SetActive(isSelected);
}

void UIDungeonChallengeDetailPopup::OnAwake()
{
	// The size and the rows are read whenever the list asks for them, so InitComponent can replace
	// _challengeList after this connection is made.
	kChallengeFList->Connect([this] { return _challengeList.size(); },
		[this](UIChallengeListSlot& row, int index) {
			const ChallengeMissionRow& step = *_challengeList[static_cast<size_t>(index)];
			row.UpdateSlot(step, IsChosen(step.SlotIdx), [this](int tapped) { OnCallBack_ChallengeListSlot(tapped); });
		});
	// The end of a bar's tween is what lets the warning appear: Renewal has run by then, so
	// ShowEffects must be called once more.
	for (TweenFill* effect : kEffectList)
		effect->finished.Add([this] { ShowEffects(); });
}

void UIDungeonChallengeDetailPopup::SetData(int stageId, std::vector<int> steps)
{
	_stageTableId = stageId;
	_selChallList = std::move(steps);
}

void UIDungeonChallengeDetailPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	_tableData = info.GameTable->FindStage(_stageTableId);
	// The other methods use _tableData without a null check, so the screen must not go on without
	// a stage.
	if (!_tableData)
		throw std::runtime_error("There is no stage " + std::to_string(_stageTableId) + ".");
	_challengeList = GetChallengeSteps(info, *_tableData);
	kCampaignObj->SetActive(IsStory());
	kDungeonObj->SetActive(!IsStory());
	const MainEnemy enemy = GetMainEnemy(info, _tableData);
	// A boss goes before an ordinary monster; with neither, the texture name is empty.
	ShowTexture(kBossTex,
		enemy.boss          ? GetUnitFullTexture(enemy.boss->Icon)
			: enemy.monster ? GetUnitFullTexture(enemy.monster->Icon)
							: "");
	FillRows(kEmblemList, _challengeList.size(), [this](UIChallengeEmblemUnit& emblem, size_t i) {
		const int step = _challengeList[i]->SlotIdx;
		emblem.UpdateUnit(step, IsChosen(step), [this](int tapped) { OnCallBack_ChallengeListSlot(tapped); });
	});
	// Hidden first, so that ShowEffects sees the warning as newly appearing and plays its tweens
	// even if all steps are chosen from the start.
	kAllSelectObj->SetActive(false);
	kChallengeFList->RefreshAllItem();
}

void UIDungeonChallengeDetailPopup::Renewal()
{
	const int chosen = static_cast<int>(_selChallList.size());
	if (IsStory())
	{
		// With 2 of 5 steps chosen the share is 0.4, which sets both the fill's alpha and the
		// slider.
		const float share = Division(static_cast<float>(chosen), static_cast<float>(StepCount()));
		kTitleLabel->SetText(Text("ChallengeModeDesc"));
		kFillSpr->SetAlpha(share);
		kSlider->SetValue(share, true);
		// The count doubles as the step number for the icon. Step 1 stands in when nothing is
		// chosen, as there is no step 0.
		kThumbSpr->SetSprite(GetChallengeIcon(std::max(chosen, 1)));
		kWarningLabel->SetActive(IsAllChosen());
	}
	else
		kTitleLabel->SetText(Text("Challenge_Select_Title", GetDungeonName(GameInfo::Instance(), *_tableData)));
	kCountLabel->SetText(Text("Challenge_SelectStep", chosen, GetStageStars(GameInfo::Instance(), *_tableData)));
	ShowBonus();
	ShowEffects();
	kChallengeFList->RefreshNotMoveAllItem();
}

void UIDungeonChallengeDetailPopup::ShowBonus()
{
	// The row must match the exact number of chosen steps, so a count without a row of its own
	// gives no bonus rather than the next lower one.
	const ChallengeRewardRow* bonus = GameInfo::Instance().GameTable->FindChallengeReward([this](const ChallengeRewardRow& row) {
		return row.Group == _tableData->StarGroupID && row.SelectCnt == std::ssize(_selChallList);
	});
	const auto show = [](UIItemListSlot& slot, eSpriteIcon icon, float share, eRarityType rarity) {
		slot.SetActive(share > 0);
		// The share is a fraction: 0.25 goes to ToPercent as 25. A share of zero hides the slot,
		// and Reposition below closes the gap.
		if (share > 0)
			slot.UpdateSlot_FixSprite(icon, ToPercent(share * 100, true), static_cast<int>(rarity));
	};
	const ChallengeRewardRow none{};
	const ChallengeRewardRow& row = bonus ? *bonus : none;
	show(*kExpSlot, eSpriteIcon::ChallBuff_Exp, row.AOValue1, row.ExpRarity);
	show(*kGoldSlot, eSpriteIcon::ChallBuff_Gold, row.AOValue2, row.GoodsRarity);
	kBonusGrid->Reposition();
}

/// Each chosen step has its bar. Once all are chosen and the last bar has filled, the bars give way to one warning.
void UIDungeonChallengeDetailPopup::ShowEffects()
{
	// A bar at factor 1 counts as filled even while it still reports that it is playing.
	const bool isFilling =
		std::ranges::any_of(kEffectList, [](const TweenFill* bar) { return bar->IsPlaying() && bar->Factor() < 1; });
	const bool isAll = IsAllChosen() && !isFilling;
	for (size_t i = 0; i < kEffectList.size(); i++)
		SetActive(kEffectList[i], !isAll && i < _challengeList.size() && IsChosen(_challengeList[i]->SlotIdx));
	// The tweens restart only on the change from hidden to shown. Otherwise a further Renewal with
	// all steps chosen would play them again.
	const bool appears = isAll && !kAllSelectObj->IsActiveSelf();
	kAllSelectObj->SetActive(isAll);
	if (appears)
		RestartTweens(*kAllSelectObj);
}

void UIDungeonChallengeDetailPopup::PlayEffect(int step)
{
	const auto index =
		static_cast<size_t>(IndexWhere(_challengeList, [step](const ChallengeMissionRow* row) { return row->SlotIdx == step; }));
	// The emblem and the bar of a step share one index, so it must fit both lists. A negative
	// index would turn into a huge size_t and stop here too.
	if (index >= std::min(kEmblemList.size(), kEffectList.size()))
		return;
	if (!IsChosen(step))
		return kEmblemList[index]->CloseSpr();
	kEmblemList[index]->StartTween();
	SetActive(kEffectList[index], true);
	RestartTweens(kEffectList[index]->Owner());
}

void UIDungeonChallengeDetailPopup::OnCallBack_ChallengeListSlot(int step)
{
	// The list is replaced first, because PlayEffect asks IsChosen to tell a step just taken from
	// one just dropped.
	_selChallList = TapChallengeStep(_tableData->Type, _selChallList, step);
	// This comes before Renewal so that ShowEffects can find the restarted bar still filling and
	// hold the warning back until it is done.
	if (!IsStory())
		PlayEffect(step);
	Renewal();
}

void UIDungeonChallengeDetailPopup::OnCallBack_CampaginSlider(float value)
{
	// Renewal sets the slider's value as well, so a change counts as a choice only while the
	// player drags.
	if (!kSlider->IsDragged())
		return;
	// Here the number of chosen steps is read as the step the slider stands on. With 3 chosen, a
	// drag that still rounds to step 3 must not tap it again.
	if (const int step = GetSliderStep(value, StepCount()); step != std::ssize(_selChallList))
		OnCallBack_ChallengeListSlot(step);
	else
		Renewal(); // which puts the thumb back
}

/// A story challenge keeps its first step.
void UIDungeonChallengeDetailPopup::OnClick_ResetStep()
{
	// IsChosen is asked afresh on each pass, since a tap replaces _selChallList. The walk relies
	// on step numbers that run from 1 without gaps.
	for (int step = 1; step <= StepCount(); step++)
		if (IsChosen(step))
			OnCallBack_ChallengeListSlot(step);
}

void UIDungeonChallengeDetailPopup::OnClick_AllStep()
{
	for (int step = 1; step <= StepCount(); step++)
		if (!IsChosen(step))
			OnCallBack_ChallengeListSlot(step);
}

/// A preparation further below is for the battle that has sent the player here to train.
void UIDungeonChallengeDetailPopup::OnClick_Save()
{
	// Looked up before CloseUI, while this screen still has its place to search from. The cast
	// gives null if another kind of screen lies there, and then a new preparation is opened.
	auto* preparation = dynamic_cast<UIBattleDetailPopup*>(Manager().GetLastActiveUI(this));
	CloseUI();
	GameInfo::Notes().LastChallengeMissionDic[_stageTableId] = _selChallList;
	if (preparation)
		preparation->UpdateChallenge(_selChallList);
	else
		PrepareStage(_stageTableId, _selChallList);
}
