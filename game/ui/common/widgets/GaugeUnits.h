/// Gauges for templates to place: one with previews of gains and losses, a milestone on a score gauge, and a button that fills.
#pragma once

#include "engine/scene/Tween.h"
#include "game/ui/slots/UIItemListSlot.h"

/// A number as a bar, with previews of what is added and taken. Template: Widget/HPGauge.
///
/// In the accumulated mode the bar starts over every `accGaugeMax`, and the label counts the bars.
class UIHPGaugeUnit : public FUnit
{
	FIELDS(UIHPGaugeUnit, kGaugeRemainSpr, kGaugeSpr, kSubSpr, kAddSpr, kLabel, kMax, kUpSpeed, kDownSpeed, accGaugeMax)

public:
	int Now() const { return _nowValue; }
	int Max() const { return _maxValue; }
	void InitUIGaugeUnit(int now, int max) { Set(now, max, false); }
	/// Once accumulated, it stays so.
	void Set(int now, int max, bool isAcc);
	void Add(int addValue);
	void Sub(int subValue);

private:
	void OnFrame() override;
	bool IsAccumulated() const { return _isAccGauge && accGaugeMax > 0; }
	float Fill() const;
	void ShowLabel();

	ImageWidget *kGaugeRemainSpr = nullptr, *kGaugeSpr = nullptr; // the former is the full bar behind an accumulated one
	Optional<ImageWidget> kSubSpr, kAddSpr;
	Label* kLabel = nullptr;
	bool kMax = false;                  // "now / max"
	float kUpSpeed = 1, kDownSpeed = 1; // bars a second; 0 is at once
	int accGaugeMax = 0;

	int _nowValue = 0, _maxValue = 0;
	bool _isAccGauge = false;
};

/// One reward on a score gauge, with the stretch that leads to it. Template: Widget/ItemGauge.
class UIItemGaugeUnit : public FUnit
{
public:
	struct Marks
	{
		FIELDS(Marks, kDisableSpr, kEnableSpr, kRequireScoreLabel)

		Object *kDisableSpr = nullptr, *kEnableSpr = nullptr;
		Label* kRequireScoreLabel = nullptr;
	};
	FIELDS(UIItemGaugeUnit, kGaugeSpr, kItemSlot, kSides, kSparkleObject, kCompleteObj)

	void InitGaugeUnit(int index, const RewardData& reward, int prevScore, int requireScore, int currentScore, bool bGetReward);
	void UpdateScore(int currentScore);
	/// For a tap on a reward that is reached and not taken yet.
	void SetCallback(std::function<void(int index)> callback) { _callback = std::move(callback); }

private:
	ImageWidget* kGaugeSpr = nullptr;
	UIItemListSlot* kItemSlot = nullptr;
	std::vector<Marks> kSides; // left for even indices, right for odd ones
	Object *kSparkleObject = nullptr, *kCompleteObj = nullptr;

	int _index = 0, _prevRequireScore = 0, _requireScore = 0;
	bool _isEnable = false, _alreadyGet = false;
	std::function<void(int)> _callback;
};

/// The button of a disposition's skill, which fills from the bottom. Template: Widget/DispositionSkillBtn.
class UIDispositionSkillBtnUnit : public HoldableSlot
{
	FIELDS(UIDispositionSkillBtnUnit, kGaugeLineObjArr, kMaxGaugeEffObjArr, kGaugeBGSprArr, kGaugeIconSpr, kGaugeIconOffSpr,
		kGaugeLineRoot, kSelectTweenScale)
	OPERATIONS(UIDispositionSkillBtnUnit, OnClick_ActionBtn)

public:
	/// From 1 to 7. Empties it.
	void Setup(int disposition);
	/// Fills it up.
	void SetGauge();
	void SetSelect(bool isSelect);
	void SetPlayPanelCallback(std::function<void()> press, std::function<void()> longPress);

private:
	void OnClick_ActionBtn() { Notify(_pressCallback); }
	void ShowFill(float fill);

	std::vector<Object*> kGaugeLineObjArr, kMaxGaugeEffObjArr; // by disposition
	std::vector<Sprite*> kGaugeBGSprArr;
	Sprite *kGaugeIconSpr = nullptr, *kGaugeIconOffSpr = nullptr;
	Object* kGaugeLineRoot = nullptr;
	TweenScale* kSelectTweenScale = nullptr;

	size_t _current = 0;
	float _prevFillAmount = 0;
	Vec3 _originScale{ 1 };
	TaskHandle _filling;
	std::function<void()> _pressCallback;
};

/// Marks an object as an item.
class UIItemUnit : public Component
{
	COMPONENT(UIItemUnit)
};
