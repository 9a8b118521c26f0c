/*
 * Turns numbers into fill amounts for three widgets. The bar derives its target from _nowValue
 * with Fill(); Set, Add and Sub change the value, and OnFrame moves the sprites towards that
 * target. The milestone stores its limits in InitGaugeUnit, so that UpdateScore can redraw it from
 * a new score alone. The skill button needs Setup first, which picks the sprites that ShowFill and
 * SetGauge then work on.
 */
#include "game/ui/common/widgets/GaugeUnits.h"

#include "game/base/Formats.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"

// A number as a bar --------------------------------------------------------------------------------------------------

float UIHPGaugeUnit::Fill() const
{
	if (_nowValue <= 0)
		return 0;
	// Taking 1 off before the remainder and adding it back keeps an exact multiple full: with
	// accGaugeMax at 100, 100 gives 1, 101 gives 0.01 and 250 gives 0.5.
	if (IsAccumulated())
		return static_cast<float>((_nowValue - 1) % accGaugeMax + 1) / static_cast<float>(accGaugeMax);
	return _maxValue > 0 ? Clamp01(static_cast<float>(_nowValue) / static_cast<float>(_maxValue)) : 0;
}

void UIHPGaugeUnit::ShowLabel()
{
	const int bars = IsAccumulated() ? _nowValue / accGaugeMax : 0;
	::SetActive(kGaugeRemainSpr, IsAccumulated() && _nowValue > accGaugeMax);
	if (_isAccGauge)
		ShowText(kLabel, bars > 1 ? Format("x {0}", bars) : "");
	else
		ShowText(kLabel, kMax ? Format("{0} / {1}", _nowValue, _maxValue) : std::to_string(_nowValue));
}

void UIHPGaugeUnit::Set(int now, int max, bool isAcc)
{
	_nowValue = now;
	_maxValue = max;
	_isAccGauge |= isAcc;
	Hide(kSubSpr.Get(), kAddSpr.Get());
	kGaugeSpr->SetFillAmount(Fill());
	ShowLabel();
}

void UIHPGaugeUnit::Add(int addValue)
{
	_nowValue = std::min(_maxValue, _nowValue + addValue);
	::SetActive(kSubSpr.Get(), false);
	::SetActive(kAddSpr.Get(), true);
	if (kAddSpr)
		kAddSpr->SetFillAmount(Fill());
	// At speed 0 OnFrame would never raise the bar, so it takes its new fill here.
	if (kUpSpeed == 0)
		kGaugeSpr->SetFillAmount(Fill());
	ShowLabel();
	RestartTweens(kLabel->Owner());
}

void UIHPGaugeUnit::Sub(int subValue)
{
	if (subValue == 0)
		return;
	// Read before the change, as the preview starts at the old fill. With bars of 100 and a
	// kDownSpeed above 0, 120 less 30 goes from 0.2 to 0.9, so the preview starts at 1.
	const float before = kGaugeSpr->FillAmount();
	_nowValue -= subValue;
	kGaugeSpr->SetFillAmount(Fill());
	::SetActive(kAddSpr.Get(), false);
	::SetActive(kSubSpr.Get(), true);
	if (kSubSpr) // a loss that reaches into the next bar is shown from that one's end
		kSubSpr->SetFillAmount(kDownSpeed == 0 ? Fill() : before < Fill() ? 1 : before);
	ShowLabel();
	RestartTweens(kLabel->Owner());
}

/// The bar catches up with a gain, and the preview of a loss with the bar.
void UIHPGaugeUnit::OnFrame()
{
	const float seconds = GetWorld().FrameTime();
	kGaugeSpr->SetFillAmount(std::min(Fill(), kGaugeSpr->FillAmount() + kUpSpeed * seconds));
	if (kSubSpr)
		kSubSpr->SetFillAmount(std::max(Fill(), kSubSpr->FillAmount() - kDownSpeed * seconds));
}

// A milestone --------------------------------------------------------------------------------------------------------

void UIItemGaugeUnit::InitGaugeUnit(
	int index, const RewardData& reward, int prevScore, int requireScore, int currentScore, bool bGetReward)
{
	_index = index;
	_prevRequireScore = prevScore;
	_requireScore = requireScore;
	_alreadyGet = bGetReward;
	kCompleteObj->SetActive(bGetReward);
	kItemSlot->UpdateSlot_RewardData(index, reward);
	kItemSlot->SetCallBack([this](UIItemListSlot&) {
		// Checked at the tap, so the one callback stays right after each UpdateScore.
		if (_isEnable)
			Notify(_callback, _index);
	});
	UpdateScore(currentScore);
}

void UIItemGaugeUnit::UpdateScore(int currentScore)
{
	const bool isReached = currentScore >= _requireScore;
	// From 100 to 300, a score of 150 fills 50 / 200 = 0.25. The two outer cases also keep the
	// divisor above zero when both limits are equal.
	kGaugeSpr->SetFillAmount(isReached ? 1
			: currentScore <= _prevRequireScore
			? 0
			: static_cast<float>(currentScore - _prevRequireScore) / static_cast<float>(_requireScore - _prevRequireScore));
	_isEnable = isReached && !_alreadyGet;
	kSparkleObject->SetActive(_isEnable);
	for (size_t side = 0; side < kSides.size(); side++)
	{
		const bool isUsed = static_cast<int>(side) == _index % 2;
		kSides[side].kEnableSpr->SetActive(isUsed && _isEnable);
		kSides[side].kDisableSpr->SetActive(isUsed && !_isEnable);
		ShowText(kSides[side].kRequireScoreLabel, isUsed ? ToCount(_requireScore) : "");
	}
}

// A button that fills ------------------------------------------------------------------------------------------------

void UIDispositionSkillBtnUnit::Setup(int disposition)
{
	_filling.Stop();
	// Disposition 3 uses index 2; one past the last background uses the last.
	_current = std::min(static_cast<size_t>(disposition - 1), kGaugeBGSprArr.size() - 1);
	// While selected the button is enlarged, and saving that scale would leave it at 1.3 after
	// deselecting.
	if (!kSelectTweenScale->Owner().IsActiveSelf())
		_originScale = Owner().LocalScale();
	kGaugeIconSpr->SetSprite(GetIcoDispositionSprName(disposition));
	kGaugeIconOffSpr->SetSprite(GetUnitDispositionSprName(disposition));
	ShowFill(_prevFillAmount = 0);
}

void UIDispositionSkillBtnUnit::ShowFill(float fill)
{
	for (size_t i = 0; i < kGaugeBGSprArr.size(); i++)
	{
		::SetActive(kGaugeBGSprArr[i], i == _current);
		kGaugeLineObjArr.at(i)->SetActive(i == _current && fill < 1);
		kMaxGaugeEffObjArr.at(i)->SetActive(i == _current && fill >= 1);
	}
	kGaugeBGSprArr[_current]->SetFillAmount(fill);
	kGaugeIconSpr->SetFillAmount(fill);
	// The line rides on the fill's edge: at a height of 100 it stands at -50 when empty, 0 at half
	// and 50 when full.
	kGaugeLineRoot->SetLocalPosition({ 0, (fill - 0.5f) * kGaugeBGSprArr[_current]->Size().y, 0 });
}

void UIDispositionSkillBtnUnit::SetGauge()
{
	static constexpr float kSeconds = 0.5f;
	_filling.Stop();
	// _prevFillAmount becomes 1 as soon as the run starts, so another call before Setup runs from
	// 1 to 1.
	_filling = GetWorld().Get<Tweens>().Run(Owner(), kSeconds, eEasing::Linear,
		[this, from = std::exchange(_prevFillAmount, 1.0f)](float share) { ShowFill(std::lerp(from, 1.0f, share)); });
}

void UIDispositionSkillBtnUnit::SetSelect(bool isSelect)
{
	if (!Owner().IsActive())
		return;
	::SetActive(kSelectTweenScale, isSelect);
	Owner().SetLocalScale(isSelect ? Vec3(1.3f) : _originScale);
	if (isSelect)
		kSelectTweenScale->Restart();
}

void UIDispositionSkillBtnUnit::SetPlayPanelCallback(std::function<void()> press, std::function<void()> longPress)
{
	_pressCallback = std::move(press);
	_onHeld = std::move(longPress);
}
