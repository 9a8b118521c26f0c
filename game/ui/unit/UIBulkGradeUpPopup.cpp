/*
 * Keeps two lists, the units to raise and the materials to spend, and draws the popup from them
 * and from a plan made of their sizes. Auto-fill replaces a list and a tap on an entry takes it
 * out; both end in Renewal, which drops stale entries, plans and then draws, in that order. The
 * grade, the rarity ceilings and the auto-select switch live in GameInfo's notes, not in the
 * popup. A raise sends the leading part of each list that the plan covers, and a successful reply
 * empties both lists.
 */
#include "game/ui/unit/UIBulkGradeUpPopup.h"

#include "game/base/Formats.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Precious.h"
#include "game/screens/Bars.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UIItemListSlot.h"

static BulkSettingData& Settings() { return GameInfo::Notes().BulkSettingData; }

void UIRarityCeilingUnit::Show(eRarityType& ceiling)
{
	// The address is kept so that OnClick_Step can edit the caller's own setting, which therefore
	// has to outlive its use here.
	_ceiling = &ceiling;
	ShowRarity(*kRareSpr, *kRareLabel, ceiling);
	kRareLabel->SetText(Text("GradeBatch_Below", Text(EnumText(ceiling))));
	kRarePrevBtn->SetEnabled(ceiling > eRarityType::Rarity_Common);
	kRareNextBtn->SetEnabled(ceiling < eRarityType::Rarity_Legend);
}

void UIRarityCeilingUnit::OnClick_Step(int step)
{
	// The sum may leave the range for a moment, and the clamp brings it back: a step of 1 from
	// Rarity_Legend stays at Rarity_Legend.
	const auto next = static_cast<eRarityType>(static_cast<int>(*_ceiling) + step);
	Show(*_ceiling = std::clamp(next, eRarityType::Rarity_Common, eRarityType::Rarity_Legend));
}

void UIBulkGradeUpPopup::OnAwake()
{
	// Tab indexes count from 0 and grades from 1, hence the + 1 here and the - 1 in InitComponent.
	kGradeTab->EventCallBack = [this](int index, SelectEvent cause) {
		return cause != SelectEvent::Click || OnCallBack_GradeTab(index + 1);
	};
	kAutoSelectItemToggle->EventCallBack = [](int index, SelectEvent cause) {
		if (cause != SelectEvent::Enable)
			Settings().IsAutoSelectItem = index == FToggle::ON;
		return true;
	};
	// Both functions read _selMaterialList at the time of the call, so the list has to be
	// refreshed after each change to it.
	kMaterialFList->Connect([this] { return _selMaterialList.size(); },
		[this](UIItemListSlot& row, int index) {
			const MaterialSlotData& material = _selMaterialList[static_cast<size_t>(index)];
			row.UpdateSlot_MaterialItem(index, material);
			if (!material.unitData)
				row.SetCounter(true, ToCount(material.SelCount));
			// The plan takes materials from the front. With 7 chosen and a materialCount of 6,
			// rows 0 to 5 are marked and row 6 is left over.
			row.SetSelect(static_cast<size_t>(index) < _plan.materialCount);
			row.SetCallBack([this](UIItemListSlot& tapped) {
				// Erasing moves the later entries up by one, so the indexes held by the rows are
				// out of date until Renewal has refreshed them.
				_selMaterialList.erase(_selMaterialList.begin() + tapped.Index);
				Renewal();
			});
		});
}

// Opens with the grade and the switch last used, but with nothing chosen.
void UIBulkGradeUpPopup::InitComponent()
{
	kGradeTab->SetTab(Settings().SelectGrade - 1);
	kAutoSelectItemToggle->SetToggle(Settings().IsAutoSelectItem);
	ClearChoice();
}

void UIBulkGradeUpPopup::ClearChoice()
{
	_selUnitList.clear();
	_selMaterialList.clear();
	kMaterialFList->RefreshAllItem();
}

void UIBulkGradeUpPopup::DropStaleEntries()
{
	const GameInfo& info = GameInfo::Instance();
	// A raised unit is still in the account but no longer has the selected grade, so both are
	// tested.
	const auto isGone = [&](const UnitRef& unit) {
		return !info.UnitList.Look(unit->UnitUID) || unit->Grade != Settings().SelectGrade;
	};
	std::erase_if(_selUnitList, isGone);
	std::map<int, int> pieces;
	std::erase_if(_selMaterialList, [&](const MaterialSlotData& material) {
		if (material.unitData)
			return isGone(material.unitData) || IsLockedMaterial(info, material);
		// Entries are counted per TID. If an item is listed three times and two are owned, the
		// third entry gives 3 > 2 and goes, while the first two stay. The map is captured by
		// reference because the algorithm may copy the predicate.
		return ++pieces[material.TID] > GetHaveCount(info, eREWARDTYPE::ITEM, material.TID);
	});
}

void UIBulkGradeUpPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const int grade = Settings().SelectGrade;
	if (TopBarUnit())
		TopBarUnit()->ChangeTab(grade, 0);
	// Has to come before the plan, which is worked out from the sizes of the lists.
	DropStaleEntries();
	_plan = PlanBulkGradeUp(info, grade, _selUnitList.size(), _selMaterialList.size());
	const auto countText = [&info](size_t count, size_t most) { return "(" + GetCurrentMaxString(info, count, most) + ")"; };

	kMaterialFList->RefreshNotMoveAllItem();
	kMaterialCountLabel->SetText(countText(_selMaterialList.size(), kMaxBulkMaterials));
	ShowText(kMaterialNoneLabel, _selMaterialList.empty() ? Text("UnitUpgrade_Empty", Text("UnitUpgrade_SelectMaterial")) : "");
	const ItemTbLRow* stamp = info.GameTable->FindItemTbL(
		[grade](const ItemTbLRow& item) { return item.Type == eITEMTYPE::Grade_Material && item.Grade == grade; });
	ShowTexture(kStampTex, stamp ? GetItemIconTexture(stamp->Icon) : "Icon/Char/MainSlot/201_pudding_4.png");
	// The places are shown while there is at least one material and all of them fit. With 5
	// places, 5 materials show them and a sixth hides them.
	kMaterialPlacesObj->SetActive(!_selMaterialList.empty() && _selMaterialList.size() <= kMaterialPlacesObj->Children().size());
	kMaterialCeiling->Show(Settings().AutoFillMaterialRarity);

	FillRows(kCharSlotList, _selUnitList.size(), [this](UICharListSlot& slot, size_t i) {
		slot.UpdateSlot_UnitData(static_cast<int>(i), _selUnitList[i]);
		// Marks the same leading units that OnClick_GradeUp sends.
		slot.SetSelect(i < _plan.unitCount);
		slot.SetCallBack([this](UICharListSlot& tapped) {
			std::erase(_selUnitList, tapped.Unit);
			Renewal();
		});
	});
	kUnitCountLabel->SetText(countText(_selUnitList.size(), kMaxBulkUnits));
	ShowText(kUnitNoneLabel, _selUnitList.empty() ? Text("UnitUpgrade_Empty", Text("LobbySubMenu_Vandrel")) : "");
	kUnitPlacesObj->SetActive(!_selUnitList.empty());
	kUnitCeiling->Show(Settings().AutoFillUnitRarity);

	kRuleLabel->SetText(Text("BulkGradeUp_Rule", GetUnitLevelCap(info, grade), _plan.materialsEach));
	kNeedGoldGoodsUnit->InitGoodsUnit(static_cast<int>(eGOODSTYPE::GOLD), _plan.gold, true);
	kGradeUpBtn->SetEnabled(_plan.unitCount > 0);
}

bool UIBulkGradeUpPopup::OnCallBack_GradeTab(int grade)
{
	// The exchange stores the new grade and returns the old one, so a tap on the tab that is
	// already open changes nothing and keeps the choice.
	if (std::exchange(Settings().SelectGrade, grade) == grade)
		return false;
	// DropStaleEntries would take out the units of the old grade but not its items, so both lists
	// are emptied.
	ClearChoice();
	Renewal();
	return true;
}

void UIBulkGradeUpPopup::OnClick_AutoFillUnit()
{
	const GameInfo& info = GameInfo::Instance();
	_selUnitList = AutoAddUnit(info, Settings());
	ShowToast(
		_selUnitList.empty() ? Text("OnAck_BatchUpgradeNoneCharacter") : Text("OnAck_BatchAllChar", Settings().SelectGrade));
	Renewal();
}

void UIBulkGradeUpPopup::OnClick_AutoFillMaterial()
{
	const GameInfo& info = GameInfo::Instance();
	_selMaterialList = AutoAddMaterial(info, Settings());
	std::string message = Text(_selMaterialList.empty() ? "OnAck_BatchUpgradeNoneMaterial" : "OnAck_BatchAllMatChar");
	// Searched from the back, so the message names the last item in the list. If units alone were
	// found, the text chosen above stays.
	const auto lastItem = std::find_if(
		_selMaterialList.rbegin(), _selMaterialList.rend(), [](const MaterialSlotData& material) { return !material.unitData; });
	if (lastItem != _selMaterialList.rend())
		message = Text("OnAck_BatchAllMatItemChar", GetRewardName(info, eREWARDTYPE::ITEM, lastItem->TID));
	ShowToast(message);
	Renewal();
}

void UIBulkGradeUpPopup::OnClick_GradeUp()
{
	// Renewal may drop entries that went stale since the last drawing. If 12 were shown and 11 are
	// left, nothing is sent, and the player sees the corrected choice before tapping again.
	const size_t shown = _selUnitList.size() + _selMaterialList.size();
	Renewal();
	if (_request.IsRunning() || _plan.unitCount == 0 || _selUnitList.size() + _selMaterialList.size() != shown ||
		!IsCheckGoods(GameInfo::Instance(), eGOODSTYPE::GOLD, _plan.gold, true))
		return;
	std::vector<int64_t> uids;
	for (size_t i = 0; i < _plan.unitCount; i++)
		uids.push_back(_selUnitList[i]->UnitUID);
	std::vector<MaterialSlotData> materials = _selMaterialList;
	// Cuts off the materials beyond the plan, which leaves the rows that were marked.
	materials.resize(_plan.materialCount);
	// The question may be answered much later, so the choice and the price are copied and the
	// popup is held by a Ref that is tested first. The second look at _request keeps two raises
	// from running at once.
	const auto gradeUp = [self = Ref<UIBulkGradeUpPopup>(this), uids, materials, gold = _plan.gold] {
		if (self && !self->_request.IsRunning())
			self->_request.Start(self->GradeUp(uids, materials, gold));
	};
	// Somebody may have joined a team since he was chosen.
	if (HasPrecious(GameInfo::Instance(), UnitsAmong(materials), eUnitUse::Grade))
		AskLoss(Text("NoticeTitle"), Text("Popup_UnitMaterialUse"), gradeUp);
	else
		gradeUp();
}

// The lists are taken by value because the coroutine goes on after its caller has returned. A
// failed reply leaves the choice as it was.
Task UIBulkGradeUpPopup::GradeUp(std::vector<int64_t> uids, std::vector<MaterialSlotData> materials, int gold)
{
	const Reply reply = co_await Send_ReqUnitGradeUp(uids, materials, gold);
	if (!reply)
		co_return;
	ClearChoice();
	Renewal();
	const GameInfo& info = GameInfo::Instance();
	std::vector<RewardData> raised;
	// The units are looked up again for the result, and one that the account no longer holds is
	// left out.
	for (const int64_t uid : uids)
		if (const UnitData* unit = info.UnitList.Look(uid))
			raised.emplace_back(uid, eREWARDTYPE::UNIT, unit->TableID, 1, false);
	Manager().ShowUI<UIRewardGetPopup>([raised](UIRewardGetPopup& popup) { popup.SetRewards(Text("ResultGradeUp"), raised); });
}
