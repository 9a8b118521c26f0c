/*
 * Draws what the growth panels and popups share: the material slot, the rows that compare a unit
 * before and after, and the experience gauge. The slot keeps a copy of its data and hands taps on
 * through callbacks, while the comparing widgets only read the two units they are given.
 * Coroutines move the gauge frame by frame: a preview starts from the experience shown last, a
 * level-up from the unit's state before the step. Both count in total experience and work out the
 * level and the fill from it.
 */
#include "game/ui/unit/GrowthWidgets.h"

#include "game/base/Formats.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/Names.h"
#include "game/rules/UnitStats.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr float kSlideSeconds = 0.8f;

// Material slot ------------------------------------------------------------------------------------------------------

void UIUnitMaterialSlot::UpdateSlot(eMaterialSlotType type, int index, const MaterialSlotData& data)
{
	_selMatData = data;
	// Rows are used again for other materials, so the old callbacks are dropped first. The owner
	// has to set its own after this call, not before.
	SetCallBack({});
	const bool isFilled = type != eMaterialSlotType::MaxLevel && type != eMaterialSlotType::Add;
	const bool isPicked = type == eMaterialSlotType::SelectList && data.SelCount > 0;
	kNoneObj->SetActive(type == eMaterialSlotType::MaxLevel);
	kAddObj->SetActive(type == eMaterialSlotType::Add);
	kButton->SetEnabled(type != eMaterialSlotType::MaxLevel);
	kMinusObj->SetActive(isPicked);
	kCheckSpr->SetActive(isPicked);
	::SetActive(kButton, !isFilled);
	kItemListSlot->SetActive(isFilled);
	if (!isFilled)
		return;
	ShowMaterial(type, index);
	kItemListSlot->SetSelect(isPicked);
	kItemListSlot->SetCallBack([this](UIItemListSlot&) { OnClick_Center(); });
}

void UIUnitMaterialSlot::ShowMaterial(eMaterialSlotType type, int index)
{
	const GameInfo& info = GameInfo::Instance();
	const MaterialSlotData& data = _selMatData;
	kItemListSlot->UpdateSlot_MaterialItem(index, data);
	// A unit is a single piece and gets no counter, but is greyed out if locked. For EvoMat,
	// SelCount is the number needed, so having 3 of 5 sets the shortage flag. In the selection
	// list 2 picked of 7 reads "2/7". Elsewhere only the picked number is shown.
	if (data.unitData)
		kItemListSlot->SetDisable(IsLockedMaterial(info, data));
	else if (type == eMaterialSlotType::EvoMat)
		kItemListSlot->SetCounter(true, GetCurrentMaxString(info, data.HaveCount, data.SelCount, data.HaveCount < data.SelCount));
	else if (type == eMaterialSlotType::SelectList)
		kItemListSlot->SetCounter(true, ToCount(data.SelCount) + "/" + ToCount(data.HaveCount));
	else
		kItemListSlot->SetCounter(true, ToCount(data.SelCount));
}

void UIUnitMaterialSlot::SetCallBack(Callback center, Callback minus)
{
	_centerCallBack = std::move(center);
	_minusCallBack = std::move(minus);
}

void UIUnitMaterialSlot::SetWarning(bool isOn) { kItemListSlot->SetWarning(isOn); }

void UIUnitMaterialSlot::PlayTween() { TweenerThisPlay<TweenScale>(*kItemListSlot->Owner().Parent()); }

// Before and after ---------------------------------------------------------------------------------------------------

void UIStatChangesUnit::Show(const UnitData& before, const UnitData& after)
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<StatChange> changes = GetStatChanges(info, before, after);
	// The level row comes first and is left out for an evolution.
	const size_t levelRows = showsLevel && after.Evolution == before.Evolution ? 1 : 0;
	const bool isGradeUp = after.Grade > before.Grade;
	const auto levelOf = [&](const UnitData& unit) {
		// A grade-up raises the cap rather than the level, so the cap is shown with it, for
		// example "40/40" before and "40/50" after.
		return isGradeUp ? Format("{0}/{1}", unit.Level, GetUnitLevelCap(info, unit.Grade)) : std::to_string(unit.Level);
	};
	SetActive(true);
	FillRows(kStatUnitList, levelRows + changes.size(), [&](UIStatsUnit& row, size_t i) {
		if (i < levelRows)
		{
			row.UpdateLevel(levelOf(before));
			// A grade-up passes 1 although the level itself may be the same, so that the row still
			// counts as a rise.
			return kStatUpDownList[i]->SetData(isGradeUp ? 1 : after.Level - before.Level, levelOf(after));
		}
		// The stat rows follow the level row: with one, row 1 shows changes[0]. The up-down list
		// shares the row index and must be as long as the rows.
		const StatChange& change = changes[i - levelRows];
		row.UpdateStatsUnit(change.stat, change.before, 0);
		kStatUpDownList[i]->SetData(change.after - change.before, GetStatString(change.stat, change.after, false));
	});
}

void UIStarChangeUnit::Show(const UnitData& before, const UnitData& after)
{
	kBeforeRareUnit->UpdateSlot(before.Grade, before.Evolution, true);
	kAfterRareUnit->UpdateSlot(after.Grade, after.Evolution, true);
	kAfterRareUnit->Owner().FindInTree<Grid>(true)->Reposition(); // the highlight needs the stars' places now
	kEffectSpr->SetActive(after.Grade > before.Grade || after.Evolution > before.Evolution);
	// If both have risen, the highlight goes to the grade's star.
	if (kEffectSpr->IsActiveSelf())
		kEffectSpr->SetPosition(after.Grade > before.Grade ? kAfterRareUnit->GetLastRarePos() : kAfterRareUnit->GetLastEvoPos());
}

// Experience gauge ---------------------------------------------------------------------------------------------------

/// The experience that the unit's level spans. 0 at its level cap.
static int GetLevelSpan(const GameInfo& info, const UnitData& unit, int level)
{
	const LevelUpTbLRow* row = GetLevelUpTblParam(info, GetUnitLevelGroup(info, unit), level);
	// A level without a table row also gives 0. Callers take 0 as "no next level" and must not
	// divide by it. The level is passed separately, so that a slide can ask about levels the unit
	// does not have yet.
	return row && level < GetUnitLevelCap(info, unit.Grade) ? std::max(row->ReqExp, 0) : 0;
}

static std::string GaugeText(float exp, float span, bool isGain)
{
	const eTextColor color = isGain ? eTextColor::Text_Green : eTextColor::Text_White;
	return Text(
		"XP_Gauge", FLocalizeString::Instance().GetColoredText(color, ToCount(std::lround(exp))), ToCount(std::lround(span)));
}

void ShowUnitExp(UIGaugeUnit& gauge, const UnitData& unit)
{
	const GameInfo& info = GameInfo::Instance();
	const auto span = static_cast<float>(GetLevelSpan(info, unit, unit.Level));
	const auto exp = static_cast<float>(GetCurrentUnitEXP(info, unit));
	// 30 experience in a level of 120 fills a quarter. Without a span the bar is full and the
	// limit text replaces the numbers.
	if (span > 0)
		gauge.InitGaugeUnit(exp / span, GaugeText(exp, span, false));
	else
		gauge.InitGaugeUnit(1, Text("XP_Limit"));
}

Task UIExpSlideUnit::SlidePreview(UnitData unit, int targetExp)
{
	const GameInfo& info = GameInfo::Instance();
	const int group = GetUnitLevelGroup(info, unit);
	const auto own = static_cast<float>(unit.Exp);
	const auto target = static_cast<float>(targetExp);
	// A reference to the member, so each frame stores what is shown. If the choice changes in the
	// middle of a slide, the next one goes on from there without a jump.
	float& exp = _cashedGaugeExpValue;
	// exchange stores the new unit's ID and returns the old one. For another unit the gauge starts
	// from that unit's own experience.
	if (std::exchange(_shownUID, unit.UnitUID) != unit.UnitUID)
		exp = own;
	const float start = exp;
	// At the cap there is nothing to slide to, so the full gauge is drawn once.
	if (GetLevelSpan(info, unit, unit.Level) == 0)
	{
		ShowUnitExp(Gauge(), unit);
		co_return;
	}

	// If there is no distance to cover, the time starts as used up: the loop draws once and ends.
	for (float elapsed = start == target ? kSlideSeconds : 0;; elapsed += GetWorld().FrameTime())
	{
		const float share = Clamp01(elapsed / kSlideSeconds);
		// Blends on from the last frame's value, not from `start`. The last pass takes the target
		// itself, so no remainder is left.
		exp = share < 1 ? Blend(exp, target, share) : target;
		const int whole = static_cast<int>(exp), level = GetCurrentLevel(info, group, whole);
		const int span = GetLevelSpan(info, unit, level);
		// The text counts within the level: with 250 in total and a level that begins at 200, it
		// shows 50.
		const auto shown = static_cast<float>(whole - GetExpFromLevel(info, group, level));
		Gauge().InitGaugeUnit(GetExpGauge(info, group, level, whole),
			span > 0 ? GaugeText(shown, static_cast<float>(span), exp > own) : Text("XP_Limit"));
		if (share >= 1)
			co_return;
		co_await NextFrame();
	}
}

Task UIExpSlideUnit::SlideLevelUp(UnitData before, UnitData after)
{
	const GameInfo& info = GameInfo::Instance();
	const int group = GetUnitLevelGroup(info, after);
	const bool isMax = after.Level >= GetUnitLevelCap(info, after.Grade);
	const auto startSpan = static_cast<float>(GetLevelSpan(info, before, before.Level));
	// The cap itself has no span, so a unit that reaches it borrows the span of the level before.
	// endShown is then that whole span, and the numbers run up to a full bar instead of to zero.
	const auto endSpan = static_cast<float>(GetLevelSpan(info, after, isMax ? after.Level - 1 : after.Level));
	const auto startShown = static_cast<float>(GetCurrentUnitEXP(info, before));
	const float endShown = isMax ? endSpan : static_cast<float>(GetCurrentUnitEXP(info, after));
	Forget();

	int level = before.Level;
	auto exp = static_cast<float>(before.Exp);
	for (float elapsed = 0; elapsed < kSlideSeconds; elapsed += GetWorld().FrameTime())
	{
		const float share = elapsed / kSlideSeconds;
		exp = Blend(exp, static_cast<float>(after.Exp), share);
		const int whole = static_cast<int>(exp);
		// One level a frame at most, so that a large gain is seen to run through the bar.
		level = std::min(level + 1, GetCurrentLevel(info, group, whole));
		// The bar follows the levels passed, while the numbers blend straight from the first
		// level's figures to the last one's.
		Gauge().InitGaugeUnit(GetExpGauge(info, group, level, whole),
			GaugeText(Blend(startShown, endShown, share), Blend(startSpan, endSpan, share), true));
		co_await NextFrame();
	}
	// The loop ends before the share reaches 1, so the exact final state is drawn here, with the
	// limit text at the cap.
	ShowUnitExp(Gauge(), after);
}
