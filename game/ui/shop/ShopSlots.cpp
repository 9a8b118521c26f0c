/*
 * Draws products as slots, from small shelf entries and market stalls to full carousel pages. A
 * product slot's UpdateSlot runs ShowProduct, which keeps the row and callback and fills the
 * common widgets, and then adds or overrides what its own layout needs. A click passes the kept
 * index and row to the callback unless the slot refuses it. Carousel pages go on to choose one of
 * three layouts by the banner's type.
 */
#include "game/ui/shop/ShopSlots.h"

#include "game/base/Formats.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/common/widgets/Fill.h"

void ShowRewards(const std::vector<UIItemListSlot*>& rows, std::span<const RewardData> rewards)
{
	FillRows(rows, rewards.size(),
		[rewards](UIItemListSlot& row, size_t i) { row.UpdateSlot_RewardData(static_cast<int>(i), rewards[i]); });
}

void ProductSlot::ShowProduct(int index, const StoreRow& row, Callback callBack)
{
	const GameInfo& info = GameInfo::Instance();
	_index = index;
	// Only a pointer is kept and the click reads it later, so the row must outlive its display
	// here. Table rows do; a temporary would not.
	_tableData = &row;
	_callBack = std::move(callBack);
	ShowText(kNameLabel.Get(), GetProductName(info, row));
	ShowPrice(*kPriceUnit, row);
	ShowChip(kBuyLimitedLabel.Get(), GetLimitText(info, row));
	ShowChip(kResetTimeLabel.Get(), GetResetText(info, row));
	ShowChip(kSaleLabel.Get(), row.BeforePrice >= 1 ? Text("Store_BeforePrice", ToCount(row.BeforePrice)) : "");
	// Widgets tested from here on are optional in a slot's template, while the price unit above is
	// dereferenced outright and must be present.
	if (kLockObj)
		kLockObj->SetActive(IsSoldOut(info, row));
	if (kLockLabel)
		kLockLabel->SetKey(GetSoldOutKey(row));
	if (kTimeLimitObj)
		kTimeLimitObj->SetActive(
			row.StoreSubType == eStoreSubType::Shop_Special && !GetRemainTime_TableID(info, row.CkTimeID).empty());
	if (kFreeObj)
		kFreeObj->SetActive(IsFree(row) && !IsSoldOut(info, row));
}

void ProductSlot::OnClick_Slot()
{
	// A sold-out row with a UiType still answers the click; only a plain one, of type None, is
	// refused.
	if (_tableData->UiType != eStoreUIType::None || !IsSoldOut(GameInfo::Instance(), *_tableData))
		Notify(_callBack, _index, *_tableData);
}

void UIShopLargeListSlot::UpdateSlot(int index, const StoreRow& row, Callback callBack)
{
	ShowProduct(index, row, std::move(callBack));
	ShowTexture(kIconTex, GetStoreTexture(row.Icon));
	const std::vector<RewardData> contents = GetContents(GameInfo::Instance(), row);
	ShowRewards(kRewardList, contents);
	for (UIItemListSlot* reward : kRewardList)
		reward->SetCounter(false);
	// Appends to the name that ShowProduct has just set, so it must come after it. A single reward
	// of 5 adds " x5"; several rewards, or a single one of 1, leave the name alone.
	if (contents.size() == 1 && contents.front().Value > 1) // it may have no popup that tells the amount
		kNameLabel->SetText(kNameLabel->Text() + " x" + ToCount(contents.front().Value));
	kRewardGrid->Reposition();
}

void UIShopSmallListSlot::UpdateSlot(int index, const StoreRow& row, Callback callBack)
{
	ShowProduct(index, row, std::move(callBack));
	const RewardData reward = GetOffer(GameInfo::Instance(), row).reward;
	kItemListSlot->UpdateSlot_RewardBox(reward.Type, reward.Index, reward.Value, 0, row.Icon);
}

void UIShopMonthlyListSlot::UpdateSlot(int index, const StoreRow& row, Callback callBack)
{
	const GameInfo& info = GameInfo::Instance();
	ShowProduct(index, row, std::move(callBack));
	ShowTexture(kIconTex, GetStoreTexture(row.Icon));
	SetLabel_IsNullOrEmpty(kDescLabel, row.ProductDesc);
	const std::vector<RewardData> contents = GetContents(info, row);
	// Looks for a monthly card among the contents and then for the player's own record of it.
	// Without either, or once the record's end has passed, the chip is hidden.
	const auto card = std::ranges::find(contents, eREWARDTYPE::MONTHLY, &RewardData::Type);
	const MonthlyFeeData* fee = card == contents.end() ? nullptr : info.MonthlyFeeList.Look(card->Index);
	ShowChip(kPurchasedLabel, fee && fee->EndTime > GetCurrentServerTime(info) ? GetTimeLeft(fee->EndTime) : "");
}

static std::string StageToClear(const GameInfo& info, int stageId)
{
	const StageRow* stage = info.GameTable->FindStage(stageId);
	return stage ? Text("Market_Lock_Stage", stage->Chapter, stage->Section) : "";
}

void UIMarketListSlot::UpdateSlot(int index, const StoreRow& row, Callback callBack)
{
	const GameInfo& info = GameInfo::Instance();
	UIShopSmallListSlot::UpdateSlot(index, row, std::move(callBack));
	// Must follow the base update, which has just filled this chip with the row's own reset text.
	if (row.StoreSubType == eStoreSubType::Market_Gold) // the stall has one timer for all
		ShowChip(kResetTimeLabel.Get(), "");
	_lockType = GetStoreLockType(info, row);
	// Overrides the sold-out state that ShowProduct set. For lock types other than the two below,
	// the label keeps its sold-out text.
	kLockObj->SetActive(_lockType != eStoreLockType::None);
	if (_lockType == eStoreLockType::StageClear)
		kLockLabel->SetText(StageToClear(info, row.SlotOpenValue));
	else if (_lockType == eStoreLockType::SchoolLevel)
		kLockLabel->SetText(Text("School_RankRequirement_Purchase", row.SlotOpenValue));
}

// A school-level lock explains itself in a toast, and a stage lock ignores the click because its
// label already names the stage. Any other state goes to the base, which still refuses plain
// sold-out rows.
void UIMarketListSlot::OnClick_Slot()
{
	if (_lockType == eStoreLockType::SchoolLevel)
		ShowToast(Text("School_RankRequirement_Purchase", _tableData->SlotOpenValue));
	else if (_lockType != eStoreLockType::StageClear)
		ProductSlot::OnClick_Slot();
}

// The carousel -------------------------------------------------------------------------------------------------------

void UIShopStepUpListSlot::UpdateSlot(int step, int nowStep, const StoreRow& freeStoreTable, const StoreRow& payStoreTable)
{
	const GameInfo& info = GameInfo::Instance();
	// Each step is a paid row followed by a free one. On the current step the mark sits on the
	// paid part until it is bought, then on the free part until that is taken; after that only the
	// two stamps remain.
	const bool isPaid = IsHaveStoreData(info, payStoreTable.ID), isFreeTaken = IsHaveStoreData(info, freeStoreTable.ID);
	const bool isNow = step == nowStep;
	kNumSpr->SetSprite(Format(isNow ? "icoStepUpPackNumNow{0}" : "icoStepUpPackNumBase{0}", step));
	kLockObj->SetActive(step > nowStep);
	kPriceUnit->SetActive(!isPaid);
	ShowPrice(*kPriceUnit, payStoreTable);
	ShowRewards(kRewardList, GetContents(info, payStoreTable));
	kFreeSlot->UpdateSlot_RewardData(0, GetOffer(info, freeStoreTable).reward);
	kPayMarkObj->SetActive(isNow && !isPaid);
	kPayStampObj->SetActive(isPaid);
	kFreeMarkObj->SetActive(isNow && isPaid && !isFreeTaken);
	kFreeStampObj->SetActive(isFreeTaken);
}

void UIShopFullListSlot::UpdateSlot(int index, const StoreRow& row, Callback callBack)
{
	using enum eBannerType;
	const GameInfo& info = GameInfo::Instance();
	ShowProduct(index, row, std::move(callBack));
	ShowChip(kRemainTimeLabel, GetRemainTime_TableID(info, row.CkTimeID));

	// A product that lacks its banner is still sold, by its own name.
	const BannerRow plain{ .Type = Store_Normal, .StoreID = row.ID, .Desc1 = row.ProductName, .Desc3 = row.ProductDesc };
	const BannerRow* own = GetShopBannerTable(info, row);
	// Both sources are read through one reference, so the code below need not care which it got.
	// The stand-by banner carries no Desc2, which leaves the second title empty.
	const BannerRow& banner = own ? *own : plain;
	// The picture is drawn while the arguments are evaluated, and its result tells ShowWords
	// whether the words are already in the picture.
	ShowWords(banner, ShowBannerPicture(*kBannerTex, banner, eBannerResType::Store_L));

	// A slot may have shown another kind of banner before, so all three layouts are hidden and the
	// chosen branch shows its own.
	Hide(kPackageObj, kStepUpRoot, kLoginRoot);
	if (banner.Type == Store_StepUp)
		ShowSteps();
	else if (banner.Type == Store_Login)
		ShowLoginDays();
	else
		ShowPackage(banner.Type == Store_Select);
}

void UIShopFullListSlot::ShowWords(const BannerRow& banner, bool isInPicture)
{
	const bool isRankUp = banner.Type == eBannerType::Store_RankUp;
	const std::string_view none;
	// A rank-up banner uses Desc1 to Desc3 as titles and Desc4 as its description, while others
	// use two titles and Desc3. The third title is then set empty rather than skipped, which
	// clears text left by an earlier banner.
	const std::string_view titles[] = { banner.Desc1, banner.Desc2, isRankUp ? banner.Desc3.View() : none };
	for (size_t i = 0; i < std::min(kTitleList.size(), std::size(titles)); i++)
		SetLabel_IsNullOrEmpty(kTitleList[i], isInPicture ? none : titles[i]);
	const bool hasDesc = !isInPicture && banner.Type != eBannerType::Store_StepUp && banner.Type != eBannerType::Store_Login;
	SetLabel_IsNullOrEmpty(kDescLabel, !hasDesc ? none : isRankUp ? banner.Desc4.View() : banner.Desc3.View());
}

void UIShopFullListSlot::ShowPackage(bool isSelect)
{
	const GameInfo& info = GameInfo::Instance();
	kPackageObj->SetActive(true);
	// The product type alone changes only the heading. Just a Store_Select banner goes on to the
	// numbered list of choices; otherwise the contents are listed as they are.
	const bool isChoice = isSelect || _tableData->ProductType == eREWARDTYPE::SELECT;
	kPackageTitleLabel->SetKey(isChoice ? "Store_SelectProduct_List" : "Store_MainProduct_List");
	if (!isSelect)
		return ShowRewards(kPackageList, GetContents(info, *_tableData));

	RandomRows firsts; // of each choice, which a row names in its Prob
	// Keeps the first row for each Prob: the values 1, 1, 2, 2, 3 leave three rows, numbered 1 to
	// 3 by their position in the list.
	for (const RandomRow* row : info.GameTable->FindAllRandom(_tableData->ProductIndex))
		if (std::ranges::count(firsts, row->Prob, &RandomRow::Prob) == 0)
			firsts.push_back(row);
	FillRows(kPackageList, firsts.size(), [&firsts](UIItemListSlot& slot, size_t i) {
		slot.UpdateSlot_RandomTable(static_cast<int>(i), *firsts[i]);
		slot.SetNumber(true, static_cast<int>(i) + 1);
		slot.Owner().FindChild("kNumberObj")->SetLocalPosition({ -32, 32, 0 }); // clear of the icon
	});
}

void UIShopFullListSlot::ShowSteps()
{
	const StoreRows group =
		GameInfo::Instance().GameTable->FindAllStore([this](const StoreRow& row) { return row.UiGroup == _tableData->UiGroup; });
	StoreRows free, paid;
	for (const StoreRow* row : group)
		(IsFree(*row) ? free : paid).push_back(row);
	// Each step takes two neighbouring rows of the group, so positions 0 and 1 give step 1, and 2
	// and 3 give step 2. The table must keep each pair together and the steps in order.
	const int nowStep = static_cast<int>(std::ranges::find(group, _tableData) - group.begin()) / 2 + 1;
	kStepUpRoot->SetActive(true);
	kStepSpr->SetSprite(Format("icoStepUpPackNumNow{0}", nowStep));
	// Free and paid rows are paired by their order within each list. The smaller count limits the
	// steps, so a row without a partner is left out instead of read past the end.
	FillRows(kStepList, std::min(free.size(), paid.size()),
		[&](UIShopStepUpListSlot& slot, size_t i) { slot.UpdateSlot(static_cast<int>(i) + 1, nowStep, *free[i], *paid[i]); });
}

void UIShopFullListSlot::ShowLoginDays()
{
	const GameInfo& info = GameInfo::Instance();
	const GuerrillaLoginRow* bonus = info.GameTable->FindGuerrillaLogin(_tableData->ProductIndex);
	// A product whose calendar is not found simply shows no days.
	const RandomRows days = bonus ? info.GameTable->FindAllRandom(bonus->RewardGroup) : RandomRows();
	::SetActive(kLoginRoot, true);
	constexpr size_t kMostDays = 8; // that fit
	GrowRows(kLoginList, std::min(days.size(), kMostDays), [&days](UIGuerrillaLoginSlot& slot, size_t i) {
		// Counts down from the full number of days, not from the eight that may be shown: of 7
		// days, Value 1 gives 7 and Value 7 gives 1.
		slot.UpdateSlot(false, *days[i], static_cast<int>(days.size()) - days[i]->Value + 1, 0);
	});
	kLoginRoot->Reposition();
}
