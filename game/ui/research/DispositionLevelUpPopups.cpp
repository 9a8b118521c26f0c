/*
 * Shows how far research has come for each disposition, and lets the player choose and raise
 * levels on the roads of one. The first popup opens the second, where _selDisposition, _selOptSlot
 * and _selLevel hold the selection and Renewal draws everything from them. Taps on tabs and roads
 * end in Select, which renews, plays the opening or closing of the detail and scrolls. The detail
 * unit reports an upgrade with its number of steps, which starts Celebrate in _effect; until that
 * ends, tabs, roads and closing are refused.
 */
#include "game/ui/research/DispositionLevelUpPopups.h"

#include "engine/widget/Panel.h"
#include "game/base/Utility.h"
#include "game/rules/Pictures.h"
#include "game/rules/ResearchPlans.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/PupilPictures.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/Taps.h"

static std::string ProgressText(const ResearchProgress& progress)
{
	return Text("Disposition_UpgradeCnt", progress.reached, progress.steps);
}

void UIDispositionLevelUpPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIDispositionLevelUpPopup::Renewal()
{
	for (size_t i = 0; i < kDispGaugeUnitArr.size(); i++)
	{
		// The enum values used here begin at 1, so gauge 0 belongs to value 1.
		const ResearchProgress progress = GetDispositionProgress(GameInfo::Instance(), static_cast<eUnitDispositionType>(i + 1));
		kDispGaugeUnitArr[i]->InitGaugeUnit(
			Division(static_cast<float>(progress.reached), static_cast<float>(progress.steps)), ProgressText(progress));
		kNoticeList.at(i)->SetActive(CanAdvance(GameInfo::Instance(), static_cast<eUnitDispositionType>(i + 1)));
	}
}

void UIDispositionLevelUpPopup::OnClick_DispositionSlot(int disposition)
{
	Manager().ShowUI<UIDispositionLevelUpDetailPopup>(
		[disposition](UIDispositionLevelUpDetailPopup& popup) { popup.SetData(static_cast<eUnitDispositionType>(disposition)); });
}

/// Whom the roads of that weekday make stronger: the player's own strongest, or else the first there is.
static const UnitRow* FindPupilOf(const GameInfo& info, eUnitDispositionType weekday)
{
	// Only a higher level replaces the best so far: of two units at level 50, the first in the
	// list stays.
	const UnitData* best = nullptr;
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableData->Disposition == weekday && (!best || unit->Level > best->Level))
			best = unit.get();
	return best ? best->TableData
				: info.GameTable->FindUnit([weekday](const UnitRow& row) { return row.Disposition == weekday; });
}

// The roads of one weekday --------------------------------------------------------------------------------------------

void UIDispositionLevelUpDetailPopup::OnAwake()
{
	OnTabTap(*kDispTab, [this](int index) { return OnCallBack_DispTabSelect(index); });
}

void UIDispositionLevelUpDetailPopup::InitComponent()
{
	_selOptSlot = eDispositionOptSlot::NONE;
	_selLevel = -1;
	_isRefreshScroll = true;
	// Tabs count from 0 and dispositions from 1; OnCallBack_DispTabSelect adds the 1 again.
	kDispTab->SetTab(static_cast<int>(_selDisposition) - 1, SelectEvent::Enable);
}

void UIDispositionLevelUpDetailPopup::CloseUI()
{
	// Celebrate still uses the roads and the selection after its await, so the popup has to stay
	// until it is through.
	if (!_effect.IsRunning())
		FComponent::CloseUI();
}

void UIDispositionLevelUpDetailPopup::Renewal()
{
	const UnitRow* pupil = FindPupilOf(GameInfo::Instance(), _selDisposition);
	ShowTexture(kPupilTex, pupil ? GetPupilPicture(pupil->Icon, ePupilPose::Think) : "");
	kDispSpr->SetSprite(GetIcoDispositionSprName(static_cast<int>(_selDisposition)));
	kDispNameLabel->SetText(Text(EnumText(_selDisposition)));
	kForWhomLabel->SetText(Text("Disposition_ForWhom", Text(EnumText(_selDisposition))));
	kDispCntLabel->SetText(ProgressText(GetDispositionProgress(GameInfo::Instance(), _selDisposition)));
	for (size_t i = 0; i < kRoadList.size(); i++)
	{
		const auto road = static_cast<eDispositionOptSlot>(i);
		kRoadList[i]->Init(
			_selDisposition, road, [this](eDispositionOptSlot tapped, int level) { OnCallBack_RoadBtn(tapped, level); });
		// A level of -1 means that nothing is selected, which clears the mark on the other roads.
		kRoadList[i]->Refresh(road == _selOptSlot ? _selLevel : -1);
		kTotalList.at(i)->SetUnit(_selDisposition, road);
	}
	// Scrolls once after opening or a change of tab, so that later renewals leave the player's
	// position alone. It comes after the loop because it reads places from the roads filled there.
	if (std::exchange(_isRefreshScroll, false))
		ScrollToNextSteps();
	kTotalObj->SetActive(!IsOpenDetail());
	kDetailUnit->SetActive(IsOpenDetail());
	if (IsOpenDetail())
		kDetailUnit->SetUnit(_selDisposition, _selOptSlot, _selLevel, [this](int steps) { _effect.Start(Celebrate(steps)); });
}

void UIDispositionLevelUpDetailPopup::Select(eDispositionOptSlot road, int level)
{
	// Taken before the selection changes. Going from one level straight to another keeps the
	// detail open and plays no animation.
	const bool wasOpen = IsOpenDetail();
	_selOptSlot = road;
	_selLevel = level;
	Renewal();
	if (wasOpen != IsOpenDetail())
		PlayAnimtion(wasOpen ? "DispositionLUpgradeClose" : "DispositionLUpgradeOpen");
	if (IsOpenDetail())
		ScrollTo(_selOptSlot, _selLevel);
}

void UIDispositionLevelUpDetailPopup::ScrollToNextSteps()
{
	const GameInfo& info = GameInfo::Instance();
	for (size_t i = 0; i < kRoadList.size(); i++)
	{
		const auto road = static_cast<eDispositionOptSlot>(i);
		kRoadScrollList.at(i)->ResetPosition();
		// Aims at the next level but not past the end: level 4 of 10 scrolls to 5, and 10 of 10
		// stays at 10.
		ScrollTo(road, std::min(info.GetDispLevel(_selDisposition, road) + 1, GetRoadLength(info, _selDisposition, road)));
	}
}

void UIDispositionLevelUpDetailPopup::ScrollTo(eDispositionOptSlot road, int level)
{
	constexpr float kFromLeft = 190;
	const auto index = static_cast<size_t>(road);
	ScrollView& scroll = *kRoadScrollList.at(index);
	const float view = scroll.GetPanel().ViewSize().x;
	const float hidden = scroll.ContentBounds().Size().x - view;
	const float place = kRoadList[index]->GetRoadBtnPosX(level);
	// Moves only for a place beyond the right edge, and the test for `hidden` also guards the
	// division. With a view of 600 and content of 2000, `hidden` is 1400; a place at 750 gives
	// (750 - 190) / 1400 = 0.4, which puts it 190 from the left edge. The min stops at the end of
	// the content.
	if (hidden > 0 && place > scroll.DragAmount().x * hidden + view)
		scroll.SetDragAmount(std::min((place - kFromLeft) / hidden, 1.0f), 0);
}

bool UIDispositionLevelUpDetailPopup::OnCallBack_DispTabSelect(int index)
{
	const auto type = static_cast<eUnitDispositionType>(index + 1);
	if (_effect.IsRunning() || type == _selDisposition)
		return false;
	_selDisposition = type;
	// Has to be set before Select, whose Renewal uses the flag up.
	_isRefreshScroll = true;
	Select(eDispositionOptSlot::NONE, -1);
	return true;
}

void UIDispositionLevelUpDetailPopup::OnCallBack_RoadBtn(eDispositionOptSlot road, int level)
{
	if (_effect.IsRunning())
		return;
	// A second tap on the selected level closes the detail.
	if (road == _selOptSlot && level == _selLevel)
		Select(eDispositionOptSlot::NONE, -1);
	else
		Select(road, level);
}

Task UIDispositionLevelUpDetailPopup::Celebrate(int steps)
{
	const GameInfo& info = GameInfo::Instance();
	// Held in a local, so it lasts across the await until the task ends.
	const auto block = CommonUIManager::Instance().HoldBlock();
	co_await kRoadList[static_cast<size_t>(_selOptSlot)]->PlayLVUpEffect(_selLevel);
	ShowToast(steps > 1 ? Text("OnAck_DispositionStatUpgrades", steps) : Text("OnAck_DispositionStatUpgrade"));
	// The selection is still the upgraded level, as taps were refused meanwhile. It moves on by
	// one, from 4 to 5, and stays put at the end of the road.
	Select(_selOptSlot, std::min(_selLevel + 1, GetRoadLength(info, _selDisposition, _selOptSlot)));
}
