/// Disposition research: the overview of the seven weekdays, and the three roads of one of them.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/research/DispositionUnits.h"

// Two popups make up weekday research: one lists gauges and notices and takes taps that carry a
// weekday number, the other works on a single weekday. The detail popup keeps the chosen weekday,
// road and level as its state, and its tab callback, road callback and scrolling share them.
// SetData only stores the weekday, and IsRevealing is true for as long as the task in _effect
// runs.
class UIDispositionLevelUpPopup : public FComponent
{
	FIELDS(UIDispositionLevelUpPopup, kDispGaugeUnitArr, kNoticeList)
	OPERATIONS(UIDispositionLevelUpPopup, OnClick_DispositionSlot)

public:
	void ReEnable() override;
	void Renewal() override;

private:
	void OnClick_DispositionSlot(int disposition);

	std::vector<UIGaugeUnit*> kDispGaugeUnitArr;
	std::vector<Object*> kNoticeList;
};

class UIDispositionLevelUpDetailPopup : public FComponent
{
	FIELDS(UIDispositionLevelUpDetailPopup, kDispTab, kPupilTex, kForWhomLabel, kDispSpr, kDispNameLabel, kDispCntLabel,
		kRoadScrollList, kRoadList, kDetailUnit, kTotalObj, kTotalList)

public:
	void SetData(eUnitDispositionType type) { _selDisposition = type; }
	void InitComponent() override;
	void Renewal() override;
	bool IsRevealing() const override { return _effect.IsRunning(); }
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	// The road alone tells whether a step is chosen, so clearing a selection means setting it back
	// to NONE.
	bool IsOpenDetail() const { return _selOptSlot != eDispositionOptSlot::NONE; }
	void Select(eDispositionOptSlot road, int level);
	void ScrollToNextSteps();
	/// A step that shows already stays where it is, or the next tap would hit its neighbour.
	void ScrollTo(eDispositionOptSlot road, int level);
	bool OnCallBack_DispTabSelect(int index);
	void OnCallBack_RoadBtn(eDispositionOptSlot road, int level);
	Task Celebrate(int steps);

	FTab* kDispTab = nullptr;
	Picture* kPupilTex = nullptr;
	Sprite* kDispSpr = nullptr;
	Label *kForWhomLabel = nullptr, *kDispNameLabel = nullptr, *kDispCntLabel = nullptr;
	std::vector<ScrollView*> kRoadScrollList; // one for each road
	std::vector<UIDispositionRoadUnit*> kRoadList;
	UIDispositionDetailUnit* kDetailUnit = nullptr;
	Object* kTotalObj = nullptr;
	std::vector<UIDispositionTotalUnit*> kTotalList;

	eUnitDispositionType _selDisposition = eUnitDispositionType::Mon;
	eDispositionOptSlot _selOptSlot = eDispositionOptSlot::NONE;
	// Steps are numbered from 1, so -1 matches none of them when it reaches
	// UIDispositionRoadUnit::Refresh.
	int _selLevel = -1;
	bool _isRefreshScroll = true;
	TaskSlot _effect;
};
