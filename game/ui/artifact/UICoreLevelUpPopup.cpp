/*
 * Raises a core step by step, either once per tap or on and on until a chosen level. Everything
 * drawn comes from the selected core, the chosen target and the two toggles, so a change to these
 * is followed by a redraw. Both ways go through Start and Run, which allow one run at a time,
 * raise the blocking panel and lower it again. The automatic way passes over one or more cores,
 * making each in turn the selected one, and watches the gold between steps.
 */
#include "game/ui/artifact/UICoreLevelUpPopup.h"

#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/requests/ArtifactRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/UnitStats.h"
#include "game/ui/common/DoubleTap.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/Taps.h"

static constexpr int kFailSound = 19, kSuccessSound = 20, kSuccessTextSound = 28, kFailTextSound = 29;

static int MaxLevel() { return GetArtifactMaxLevel(GameInfo::Instance().GameConfig); }
static std::string LevelText(int level) { return Format("+{0}", level); }

TaskHandle UICoreLevelUpPopup::Open(ArtifactRef artifact)
{
	// Drawing reads the core and its table row without a test, so a core that lacks either opens
	// nothing.
	if (!artifact || !artifact->TableData)
		return {};
	return FManager::Instance().ShowUI<UICoreLevelUpPopup>([artifact](UICoreLevelUpPopup& popup) { popup.SetData(artifact); });
}

void UICoreLevelUpPopup::OnAwake()
{
	// The toggles change the price, the rate or the list of cores, and so nearly every number
	// shown; hence the full redraw.
	OnToggleTap(*kFixToggle, [this](bool isOn) {
		_isFixLevelUp = isOn;
		Renewal();
		return true;
	});
	OnToggleTap(*kOthersToggle, [this](bool isOn) {
		_withOthers = isOn;
		Renewal();
		return true;
	});
}

// A back press also asks an automatic run to stop. While a run is on, the answer is false; when
// none is on, the flag does no harm, since Start clears it.
bool UICoreLevelUpPopup::IsBackButton()
{
	_isAutoCancel = true;
	return !_run.IsRunning();
}

void UICoreLevelUpPopup::InitComponent()
{
	_isAuto = _isAutoCancel = _isFixLevelUp = _withOthers = false;
	// Lies at or below the next level of any core, so the first drawing lifts it to that level.
	_autoTargetLevel = 1;
	kFixToggle->SetToggle(false);
	kOthersToggle->SetToggle(false);
	Hide(kBlockBGPanel, kSuccessEffect, kFailEffect, kSuccessText, kFailText);
}

void UICoreLevelUpPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactData& core = *_selArtifact;
	// With a top level of 15, a core at 9 shows 10 and one at 15 stays at 15. One already above
	// it, say at 17, keeps 17 and is not shown as falling.
	const int nextLevel = std::min(core.Level + 1, std::max(core.Level, MaxLevel()));
	kTitleLabel->SetText(GetArtifactName(info, *core.TableData));
	kItemSlot->UpdateSlot_Artifact(0, core.TableData->Parts, _selArtifact);
	kItemSlot->SetEquipCharacterIcon(core);
	kItemSlot->SetButtonEnable(false);
	kHaveGoldUnit->InitGoodsUnit(
		static_cast<int>(eGOODSTYPE::GOLD), GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD)));
	kBeforeLevelLabel->SetText(LevelText(core.Level));
	kAfterLevelLabel->SetText(LevelText(nextLevel));

	const ArtifactOptData main = core.MainOpt.value_or(ArtifactOptData());
	kMainOpt->SetLabel(core.MainOpt ? GetArtifactOptName(info, main) : "", GetArtifactOptValueStr(&main));
	kAfterValueLabel->SetText(GetStatString(main.OptType, GetArtifactLevelMainOptValue(info, core, nextLevel), false));
	// There is one row for each level that adds an option. Rows without an option yet get null.
	FillRows(kSubOpt, info.GameConfig.ArtifactsSubOptAddLevel.size(), [&core](UICoreSubOptionSlot& row, size_t i) {
		row.UpdateSlot(static_cast<int>(i), i < core.SubOptList.size() ? &core.SubOptList[i] : nullptr);
	});

	// A core at the top level has no next step to look up a rate or price for.
	if (core.Level < MaxLevel())
	{
		kRateLabel->SetText(
			Text("Artifact_LevelUp_Rate", _isFixLevelUp ? 100 : ValueAt(info.GameConfig.ArtifactsLvUpRateByLevel, core.Level)));
		kPriceUnit->UpdateSlot(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), Cost());
	}
	SetButtons();
	// Passing the old target back in lifts it when the core has caught up with it.
	SetSelectLevel(_autoTargetLevel);
	kCampaignUnit->SetUnit(static_cast<int>(eAccountOptionType::AODn_Equip_LvUpCost), 0);
}

static int64_t GetGold() { return GetHaveCount(GameInfo::Instance(), eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD)); }

int UICoreLevelUpPopup::Cost() const
{
	return GetArtifactLevelUpCost(GameInfo::Instance(), *_selArtifact, _selArtifact->Level, _isFixLevelUp);
}

/// What the way will bring its pupil, or the core that nobody wears, and the gold that it takes.
std::string UICoreLevelUpPopup::DescribeTarget() const
{
	const GameInfo& info = GameInfo::Instance();
	const std::string cost = Text("CoreLevelUp_Average", ToCount(AverageCost()));
	if (const UnitRef unit = info.GetUnitData(_selArtifact->EquipUnitUID))
	{
		int power = 0;
		// Cores at or above the target add nothing. With a target of 9 and cores at 6, 9 and 3,
		// the first and third count.
		for (const ArtifactRef& core : ListForRun())
			power += core->Level < _autoTargetLevel ? ComparePowerAtLevel(info, *unit, *core, _autoTargetLevel) : 0;
		return Format("{0} +{1} · {2}", Text("Common_Word_BattlePower"), ToCount(power), cost);
	}
	if (!_selArtifact->MainOpt)
		return cost;
	const int value = GetArtifactLevelMainOptValue(info, *_selArtifact, _autoTargetLevel);
	return Format("{0} {1} · {2}", GetArtifactOptName(info, *_selArtifact->MainOpt),
		GetStatString(_selArtifact->MainOpt->OptType, value, false), cost);
}

std::vector<ArtifactRef> UICoreLevelUpPopup::ListForRun() const
{
	// The selected core comes first, and the automatic run relies on that to return to it at the
	// end.
	std::vector<ArtifactRef> cores(1, _selArtifact);
	if (_withOthers)
		for (const ArtifactRef& other : GameInfo::Instance().ArtifactList)
			if (other != _selArtifact && other->EquipUnitUID == _selArtifact->EquipUnitUID && other->TableData)
				cores.push_back(other);
	return cores;
}

int64_t UICoreLevelUpPopup::AverageCost() const
{
	int64_t cost = 0;
	for (const ArtifactRef& core : ListForRun())
		if (core->Level < _autoTargetLevel)
			cost += GetAverageLevelUpCost(GameInfo::Instance(), *core, _autoTargetLevel, _isFixLevelUp);
	return cost;
}

// Tests the price of the next step only, not that of the whole way.
bool UICoreLevelUpPopup::CanPay() const { return IsCheckGoods(GameInfo::Instance(), eGOODSTYPE::GOLD, Cost(), true); }

void UICoreLevelUpPopup::SetButtons()
{
	const bool canGrow = _selArtifact->Level < MaxLevel();
	kControlsObj->SetActive(canGrow);
	kMaxObj->SetActive(!canGrow);
	kMaxLevelLabel->SetText(LevelText(_selArtifact->Level));
	SetActive(kBeforeLevelLabel, canGrow);
	kNextLevelObj->SetActive(canGrow);
	kNextValueObj->SetActive(canGrow);
	constexpr int kBesideNext = 420, kAlone = 588;
	kMainOpt->Owner().Find<Widget>()->SetWidth(canGrow ? kBesideNext : kAlone);
	SetActive(kRateLabel, canGrow);
	SetActive(kOthersToggle, _selArtifact->EquipUnitUID != 0);
	kLevelUpBtn->SetActive(!_isAuto);
	kAutoBtn->SetActive(!_isAuto);
	// The stop button belongs to the automatic run alone; a single step cannot be stopped.
	kStopBtn->SetActive(_isAuto && canGrow);
}

void UICoreLevelUpPopup::SetSelectLevel(int level)
{
	const std::vector<int>& steps = GameInfo::Instance().GameConfig.ArtifactsSubOptAddLevel;
	FillRows(kStepBtn, steps.size(), [&](Button& button, size_t i) {
		SetButtonText(button, LevelText(steps[i]));
		// A step that the core has already reached cannot be chosen.
		button.SetEnabled(_selArtifact->Level < steps[i]);
	});
	// Held at the top level, so that the bounds of the clamp stay in order. With a top of 15, a
	// core at 4 and a wish for 1 the target becomes 5; a core at 15 gets 15.
	const int lowest = std::min(_selArtifact->Level + 1, MaxLevel());
	_autoTargetLevel = std::clamp(level, lowest, MaxLevel());
	kSelectLevelLabel->SetText(LevelText(_autoTargetLevel));
	kAverageLabel->SetText(DescribeTarget());
	kMinusBtn->SetEnabled(_autoTargetLevel > lowest);
	kPlusBtn->SetEnabled(_autoTargetLevel < MaxLevel());
}

void UICoreLevelUpPopup::OnClick_Step(int index)
{
	SetSelectLevel(ValueAt(GameInfo::Instance().GameConfig.ArtifactsSubOptAddLevel, index));
}

static constexpr int kShareToAsk = 5; // more than a fifth of the player's gold

/// Nobody wants to spend so much on plain cores and find better ones in the workshop afterwards.
static std::string GetWorkshopHint(const GameInfo& info, std::span<const ArtifactRef> cores, int level)
{
	constexpr int kPlain = 3;
	const int count = CountForgeableCores(info);
	// Only plain cores that this run would raise matter; those already at the target cost nothing
	// more.
	const bool hasPlain =
		std::ranges::any_of(cores, [level](const ArtifactRef& core) { return core->Grade <= kPlain && core->Level < level; });
	return count > 0 && hasPlain ? "\n" + Text("CoreLevelUp_Workshop", count) : "";
}

/// Step after step it may take far more than the price of the next one, which is all that the level-up button shows.
void UICoreLevelUpPopup::OnClick_AutoLevelUp()
{
	const int64_t gold = GetGold();
	const int64_t average = AverageCost();
	if (_run.IsRunning() || !CanPay())
		return;
	// With 1000 gold an average of 200 starts at once, since five times that is 1000. At 201 the
	// player is asked, and above 1000 the question says that it may take everything.
	if (average * kShareToAsk <= gold)
		return Start(true);
	const char* question = average > gold ? "CoreLevelUp_AskAll" : "CoreLevelUp_AskAverage";
	const std::string text = Text(question, _autoTargetLevel, ToCount(average), ToCount(gold));
	AskConfirm(
		Text("NoticeTitle"), text + GetWorkshopHint(GameInfo::Instance(), ListForRun(), _autoTargetLevel), [self = Ref(*this)] {
			if (self)
				self->Start(true);
		});
	StartTask(IgnoreSecondTap()); // its yes lies under the finger
}

void UICoreLevelUpPopup::Start(bool isAuto)
{
	// Tested again, because gold may have been spent while the question was open.
	if (_run.IsRunning() || !CanPay())
		return;
	// Must be set before the task begins, since Run chooses its way and its text by it.
	_isAuto = isAuto;
	_isAutoCancel = false;
	_run.Start(Run());
}

/// The blocking panel is the popup's own, so that the stop button can lie above it. A showing begins without it.
Task UICoreLevelUpPopup::Run()
{
	kBlockBGPanel->SetActive(true);
	kProgressLabel->SetText(Text(_isAuto ? "Artifact_LevelUp_Auto_InProgress" : "Artifact_LevelUp_InProgress"));
	SetButtons();
	if (_isAuto)
		co_await AutoLevelUp();
	else
		co_await LevelUp();
	// Cleared before the redraw, which otherwise would leave the stop button showing and the
	// others hidden. The ways out of both level-up tasks lead back here, so the panel does not
	// stay up.
	_isAuto = false;
	kBlockBGPanel->SetActive(false);
	Renewal();
}

Task UICoreLevelUpPopup::AutoLevelUp()
{
	const int target = _autoTargetLevel; // redrawing raises the member with the level
	// Listed once before the loop, since the list is built around the selected core, which the
	// loop changes.
	const std::vector<ArtifactRef> cores = ListForRun();
	// Gold and average are taken before the first step, as the measure for all that follows, over
	// all cores together.
	_goldBefore = GetGold();
	_goldExpected = AverageCost();
	for (const ArtifactRef& core : cores)
	{
		_selArtifact = core;
		const bool goesOn = co_await LevelUpTo(target);
		// Here the run failed, lacked gold or became too dear. The core it stopped at stays
		// selected, and no finishing toast is shown.
		if (!goesOn)
			co_return;
	}
	// A stop by the player also arrives here: the remaining cores pass without a step, and the
	// toast tells the two cases apart.
	_selArtifact = cores.front();
	ShowToast(Text(_isAutoCancel ? "Artifact_LevelUp_AutoStop_Msg" : "Artifact_LevelUp_Auto_Finish_Msg"));
}

/// Chance may take much more than the sum that the player has agreed to.
bool UICoreLevelUpPopup::IsDearerThanAsked() const
{
	constexpr int64_t kMost = 120; // of a hundred
	const bool wasAsked = _goldExpected * kShareToAsk > _goldBefore;
	// Counts the next step as already paid. With 1000 gold before and 500 expected, the limit is
	// 600: after 550 spent, a step of 60 would make 610 and ends the run. A sum too small to be
	// asked about has no limit.
	return wasAsked && (_goldBefore - GetGold() + Cost()) * 100 > _goldExpected * kMost;
}

TaskOf<bool> UICoreLevelUpPopup::LevelUpTo(int target)
{
	// The wish to stop is looked at between steps, so a request already sent is still answered and
	// shown.
	while (!_isAutoCancel && _selArtifact->Level < target)
	{
		kProgressLabel->SetText(Text("CoreLevelUp_Spent", ToCount(_goldBefore - GetGold()), ToCount(_goldExpected)));
		if (!CanPay())
			co_return false;
		if (IsDearerThanAsked())
		{
			ShowMessage(Text("NoticeTitle"), Text("CoreLevelUp_Dearer")); // until the player looks at the game again
			co_return false;
		}
		const bool isAnswered = co_await LevelUp();
		if (!isAnswered)
			co_return false;
	}
	co_return true;
}

TaskOf<bool> UICoreLevelUpPopup::LevelUp()
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	const int level = _selArtifact->Level;
	// Looked up before the request, so that a change afterwards tells which row has just opened.
	const int closedSlot = FindSubNoneOption(config, *_selArtifact);
	const Reply reply = co_await Send_ReqArtifactLvUp(_selArtifact->ArtifactUID, _isFixLevelUp);
	if (!reply)
		co_return false;

	// A lost attempt is answered too, so success is read from the level and not from the reply.
	const bool isSuccess = _selArtifact->Level != level;
	// The automatic run leaves out this sound and effect, and with them the wait.
	if (!_isAuto)
	{
		UISounds::Instance().PlayUISnd(isSuccess ? kSuccessSound : kFailSound);
		co_await Seconds((isSuccess ? kSuccessEffect : kFailEffect)->Play());
	}
	Renewal();
	// A negative slot turns into a huge number when cast, so the one comparison with the size
	// rejects it as well.
	if (closedSlot != FindSubNoneOption(config, *_selArtifact) && static_cast<size_t>(closedSlot) < kSubOpt.size())
		kSubOpt[static_cast<size_t>(closedSlot)]->ShowOpenEffect();
	Hide(kSuccessText, kFailText); // on Auto the last word is still there
	UISounds::Instance().PlayUISnd(isSuccess ? kSuccessTextSound : kFailTextSound);
	const float told = (isSuccess ? kSuccessText : kFailText)->Play();
	// The automatic run waits a third of the time: a text of 1.5 seconds holds it up for 0.5.
	co_await Seconds(_isAuto ? told / 3 : told);
	co_return true;
}
