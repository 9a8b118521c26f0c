/*
 * Fills the book's hub with the progress of its four collections, and the two tables that list
 * bonuses by progress. The hub works out everything from the game state at each renewal and keeps
 * nothing itself. Both tables use the same row, which turns a band number into a range of percent
 * and marks the current band. Their Renewal must set _band, and for the class table _statList,
 * before the refresh, because the row callbacks read them.
 */
#include "game/ui/book/UIBookPopup.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/BookLists.h"
#include "game/rules/Names.h"
#include "game/rules/StageProgress.h"
#include "game/rules/SummonRules.h"
#include "game/state/BookData.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/common/widgets/OptionRows.h"
#include "game/ui/common/widgets/Taps.h"

// Bands count from 0, so ten rows reach from 0% to 100%.
static constexpr int kLastBand = 9;

static void ShowCount(UIGaugeUnit& gauge, int count, int max)
{
	// The gauge takes a share and a text: 30 of 120 gives 0.25.
	gauge.InitGaugeUnit(
		Division(static_cast<float>(count), static_cast<float>(max)), GetCurrentMaxString(GameInfo::Instance(), count, max));
}

// Counts and notices can change in the screens opened from here, so they are worked out again on
// return.
void UIBookPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIBookPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	ShowCount(*kCharacter_Gauge, info.GetBookCount(eREWARDTYPE::UNIT), info.GetBookMaxCount(eREWARDTYPE::UNIT));
	ShowCount(*kWeapon_Gauge, info.GetBookCount(eREWARDTYPE::UNITWEAPON), info.GetBookMaxCount(eREWARDTYPE::UNITWEAPON));
	ShowCount(*kRelation_Gauge, info.GetRelationCount(), info.GetRelationMaxCount());
	int seen = 0, stories = 0;
	for (const ChapterStories& chapter : GetChapterStories(info))
		for (const StageStory& story : chapter.stories)
		{
			// A story counts as seen once its stage is cleared; the bool adds 0 or 1.
			seen += IsStageClear(info, story.stage);
			stories++;
		}
	ShowCount(*kRecord_Gauge, seen, stories);

	const float share = Division(info.GetBookScore(), info.GetBookMaxScore());
	const BookBonus bonus = GetBookBonus(info);
	kBookLevel->SetText(std::to_string(info.GetBookLevel()));
	// The gauge wants a share and the text a percentage, so 0.25 is written as 25.
	kTotalProgress->InitGaugeUnit(share, ToPercent(share * 100));
	// The bonus is kept in tenths of a percent: 25 is shown as 2.5.
	kHPLabel->SetText(ToPercent(bonus.hp * 0.1));
	kATKLabel->SetText(ToPercent(bonus.atk * 0.1));

	const std::vector<RelationRef> relations = GetBookRelations(info);
	const auto isDue = [&info](const auto& reward) { return reward->State(info) == UnitMaxLvData::CanGetReward; };
	// A unit ready for recruiting calls for a notice only if the player has no copy of it.
	const auto isMissing = [&info](const RecruitUnitData& ready) {
		return !FindBestCopy(info.UnitList.Items(), ready.UnitTableData->ID);
	};
	kCharacter_Notice->SetActive(HasNews(info.NewBookUnitList) || std::ranges::any_of(info.UnitMaxLvList.Items(), isDue) ||
		std::ranges::any_of(GetRecruitUnits(info, true), isMissing));
	kWeapon_Notice->SetActive(HasNews(info.NewBookWeaponList));
	// Only the first relation is asked, which relies on GetBookRelations putting those with a
	// waiting reward in front. The check for empty must come first, as front needs an element.
	kRelation_Notice->SetActive(!relations.empty() && relations.front()->IsCanGetReward());
}

// The tables ----------------------------------------------------------------------------------------------------------

void UIBookBonusListSlot::UpdateSlot(int band, bool isLast, std::span<const ArtifactOptData> options, int currentBand)
{
	// Band 3 covers 30 to 39, and band 9 as the last covers 90 to 100. A last band of 10 starts
	// and ends at 100, so the label below shows one number instead of a range.
	const int first = band * 10, last = isLast ? 100 : first + 9;
	kProgressLabel->SetText(first < last ? ToPercent0(first) + " ~ " + ToPercent0(last) : ToPercent0(first));
	ShowOptions(kStatLabelList, options);
	kNowObj->SetActive(band == currentBand);
}

// The row count is the number of entries less one: 11 entries give 10 rows. Taking at least 1
// before subtracting keeps an empty table at 0 rows, where the unsigned size would wrap round.
void UIBookBonusPopup::OnAwake()
{
	// The last entry, for a complete book, has no row of its own.
	kBonusSlotList->Connect([] { return std::max<size_t>(GameInfo::Instance().GameConfig.BookProgressStat.size(), 1) - 1; },
		[this](UIBookBonusListSlot& row, int band) {
			// One configured value serves both HP and attack.
			const int value = GameInfo::Instance().GameConfig.BookProgressStat[static_cast<size_t>(band)] * 10;
			const ArtifactOptData options[] = { { value, eArtifactsOptType::HP_RATE }, { value, eArtifactsOptType::ATK_RATE } };
			row.UpdateSlot(band, band == kLastBand, options, _band);
		});
}

void UIBookBonusPopup::Renewal()
{
	// A progress index beyond the last band is held at 9, so a complete book marks the last row.
	_band = std::min(GameInfo::Instance().GetBookProgressIndex(), kLastBand);
	Refresh(*kBonusSlotList);
	// Scrolls to the current band when the table starts afresh, and leaves the player's position
	// alone at other renewals.
	if (IsFromStart())
		kBonusSlotList->SpringSetFocus(_band, 0.5f, true);
}

void UIBookMaxBonusPopup::Open(eClassType type)
{
	FManager::Instance().ShowUI<UIBookMaxBonusPopup>([type](UIBookMaxBonusPopup& popup) { popup.SetData(type); });
}

void UIBookMaxBonusPopup::OnAwake()
{
	kBonusSlotList->Connect([this] { return _statList.size(); },
		[this](UIBookBonusListSlot& row, int index) {
			const UnitClassStatRow& stat = *_statList[static_cast<size_t>(index)];
			// The row is the last if it is the very object that _statList ends with, so the
			// comparison is by address. Progress is the band number.
			row.UpdateSlot(stat.Progress, &stat == _statList.back(), ReadOptions(stat.OptType, stat.OptValue), _band);
		});
	OnTabTap(*kMainTab, [this](int index) {
		// Tabs count from 0 and classes from 1, so tab 0 is class 1. InitComponent and the labels
		// in Renewal subtract 1 to go back.
		const auto type = static_cast<eClassType>(index + 1);
		if (std::exchange(_tabType, type) == type)
			return false;
		RenewalFromStart();
		return true;
	});
}

void UIBookMaxBonusPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	for (const eClassType type : { eClassType::Class_ATK, eClassType::Class_DEF, eClassType::Class_SPT })
	{
		// All three tabs get their counts, but the band comes from the open class alone. Integer
		// division rounds down: 7 of 20 gives 70 / 20 = 3, the row from 30%, and 20 of 20 gives
		// 10. A class without rewards stays at 0 and avoids dividing by zero.
		const auto [taken, total] = info.GetUnitMaxLvCount(static_cast<int>(type));
		kMainTab->SetTabLabel(static_cast<int>(type) - 1, Text(EnumText(type)) + " " + GetCurrentMaxString(info, taken, total));
		if (type == _tabType)
			_band = total > 0 ? taken * 10 / total : 0;
	}
	_statList = info.GameTable->FindAllUnitClassStat([this](const UnitClassStatRow& row) { return row.ClassType == _tabType; });
	Refresh(*kBonusSlotList);
	// The list scrolls to row number _band, while the row is marked by its Progress. The two agree
	// as long as a class's rows begin at 0 and rise by one.
	if (IsFromStart())
		kBonusSlotList->SpringSetFocus(_band, 0.5f, true);
}
