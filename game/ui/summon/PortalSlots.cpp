/*
 * Works out a portal's pity gauge and price, and runs a summon from the tap to the request. The
 * button keeps the portal, count and cost of its last update, and the tap uses exactly these. A
 * tap passes the summon check, then the question of room, then the question of gems, and only then
 * starts the summoning task. Each question may be answered later, so the steps are chained as
 * callbacks.
 */
#include "game/ui/summon/PortalSlots.h"

#include "game/base/Formats.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/StorageRoom.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/summon/GachaPlays.h"

// Other summon types give null even if their table row names a pity item, and callers hide the
// gauge on null.
const ItemTbLRow* FindPityGauge(const GameInfo& info, const PortalData& portal)
{
	using enum ePortalSummonType;
	const ePortalSummonType type = portal.ClientTableData->SummonType;
	const bool hasPity = type == SPECIAL || type == PREMIUM || type == PICKUP;
	return hasPity ? info.GameTable->FindItemTbL(portal.TableData->PityItemID) : nullptr;
}

std::string DescribePity(const GameInfo& info, const PortalData& portal, const ItemTbLRow& gauge)
{
	using enum ePortalSummonType;
	const ePortalSummonType type = portal.ClientTableData->SummonType;
	// Only a PICKUP gauge promises one certain unit, whose ID is in Value2; the other two texts
	// name none.
	return type == PICKUP ? Text("Portal_PickupCommonDesc", GetRewardName(info, eREWARDTYPE::UNIT, gauge.Value2))
						  : Text(type == SPECIAL ? "Portal_SpecialCommonDesc" : "Portal_PremiumCommonDesc");
}

// The bar stops at full while the text goes on counting: 30 of 150 fills 0.2, and 180 of 150 fills
// 1 but reads "180/150". Testing count first also keeps a needed of 0 out of the division.
void ShowProgress(UIGaugeUnit& gauge, int64_t count, int needed)
{
	gauge.InitGaugeUnit(
		count >= needed ? 1 : static_cast<float>(count) / static_cast<float>(needed), Format("{0}/{1}", count, needed));
}

void UIPortalBtnUnit::UpdateSlot(std::shared_ptr<const PortalData> data, int count)
{
	const GameInfo& info = GameInfo::Instance();
	_portalData = std::move(data);
	_count = count;
	const bool isGift = count == SUMMON_MAX && IsTutorial(info) && info.UserData.TutorialStep <= eTutorialStep::Lobby_14003;
	_cost = GetSummonCost(info, *_portalData, _count);
	// Without a cost the button hides, and _cost stays empty, which OnClick_Slot also tests before
	// it reads the price.
	SetActive(_cost.has_value());
	if (!_cost)
		return Log::Error(Format("The portal {0} has no SelectCost row.", _portalData->PortalID));
	kGoodsUnit->InitUnit(static_cast<int>(_cost->price.Type), _cost->price.Index, _cost->price.Value, true, true);
	kGoodsUnit->SetActive(!isGift);
	kFreeObj->SetActive(isGift);
	kDescLb->SetText(Text("Portal_Summon_Btn", _count));
}

/// Asks first when more than half of the gems would go at one tap.
static void AskForGems(const GameInfo& info, const RewardData& price, std::function<void()> goOn)
{
	const bool areGems = price.Type == eREWARDTYPE::GOODS && price.Index == static_cast<int>(eGOODSTYPE::CASH);
	const int64_t owned = GetHaveCount(info, price.Type, price.Index);
	// Exactly half still passes: a price of 300 goes on with 600 gems and asks with 599.
	if (!areGems || price.Value * 2 <= owned)
		return goOn();
	AskConfirm(Text("NoticeTitle"), Text("Popup_LastGems", ToCount(price.Value), ToCount(owned)), std::move(goOn));
}

void UIPortalBtnUnit::OnClick_Slot()
{
	const GameInfo& info = GameInfo::Instance();
	if (!_cost || IsTutorial(info) || !IsCheckSummon(info, *_portalData, _count, _cost->price))
		return;
	// Weapons take no room among the units, so their portal asks for 0 places.
	const bool takesRoom = _portalData->TableData->RewardType != eREWARDTYPE::UNITWEAPON;
	// The button may be gone by the time a question is answered, so each callback tests the
	// reference again.
	AskForRoom(info, eREWARDTYPE::UNIT, takesRoom ? _count : 0, [self = Ref(this)] {
		if (self)
			AskForGems(GameInfo::Instance(), self->_cost->price, [self] {
				if (self)
					self->StartTask(self->Summon());
			});
	});
}

Task UIPortalBtnUnit::Summon()
{
	// Lives until the coroutine ends, so the block covers the whole summon, whichever way it
	// finishes.
	const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
	co_await PortalSummon(_portalData, _count, _cost->index);
}

void UIPortalRateUpSelectUnitSlot::SetSlot(const UnitRow* unit, float rate, std::function<void()> callback)
{
	// The callback serves both states: an empty place reaches it through OnClickSlot, and a filled
	// one through the item slot, whose own tap is forwarded below.
	_clickCallback = std::move(callback);
	kEmptyObj->SetActive(!unit);
	kItemSlot->SetActive(unit != nullptr);
	ShowText(kRateLabel, rate > 0 ? ToRateText(rate) : "");
	if (!unit)
		return;
	kItemSlot->UpdateSlot(0, eREWARDTYPE::UNIT, unit->ID, 1);
	kItemSlot->SetCallBack([this](UIItemListSlot&) { OnClickSlot(); });
}
