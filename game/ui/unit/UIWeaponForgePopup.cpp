/*
 * Lists the weapons that can still be made under the chosen day, attribute and filter, shows the
 * recipe of the selected one and has it made. Tabs, rows and the filter change the selection and
 * then call Renewal, which rebuilds the list, clamps the index and fills the details through
 * SetWeaponInfo. OnClick_CreateBtn checks the materials and asks for confirmation, after which
 * Create runs as a task through the request, the effect, the cut-scene, the reward and the offer
 * to equip. SetData has to come before InitComponent, which puts the tabs on the values chosen
 * there.
 */
#include "game/ui/unit/UIWeaponForgePopup.h"

#include "engine/render/ParticleSystem.h"
#include "game/base/UISounds.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Filters.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/ReadyButton.h"
#include "game/ui/shop/BuyPopups.h"
#include "game/ui/summon/GachaPlays.h"

static constexpr int kForgeSound = 20;
static constexpr int kDays = 7;
static constexpr float kEmptyAlpha = 0.4f;

static bool PassesWeaponFilter(const UnitWeaponRow& weapon, const FilterData& filter)
{
	const int options = static_cast<int>(filter.WeaponSubOption());
	// The skill slot is the last decimal digit of the skill's id, so an id ending in 3 is tested
	// as slot 3. For the sub-options 0 means no restriction; otherwise one shared bit is enough,
	// so options 6 accept a weapon whose bit is 2 but not one whose bit is 1.
	return PassesFilter(filter.Rarity(), static_cast<int>(weapon.Rarity)) &&
		PassesFilter(filter.WeaponSkillSlot(), weapon.SkillID % 10) &&
		(options == 0 || (options & static_cast<int>(GetSubOptionFilter(weapon.OptType, weapon.OptValue))) != 0);
}

// A weapon needs an enabled book entry and a recipe, and must not be in the book yet. Owning the
// materials plays no part here; that is tested for the button.
static bool IsCraftable(const GameInfo& info, const UnitWeaponRow& weapon)
{
	return info.IsEnableBookIndex(weapon.BookIdx) && weapon.ItemReqID > 0 && !info.CheckBook(eREWARDTYPE::UNITWEAPON, weapon.ID);
}

// Attribute NONE accepts all attributes, while the disposition has to match. The pointers lead
// into the game table, so they outlast the returned vector.
std::vector<const UnitWeaponRow*> GetForgeWeaponList(
	const GameInfo& info, eUnitDispositionType disposition, eUnitAttributeType attribute, const FilterData& filter)
{
	std::vector<const UnitWeaponRow*> weapons;
	for (const UnitWeaponRow& weapon : info.GameTable->UnitWeapons)
	{
		const UnitRow* owner = info.GameTable->FindUnit(weapon.UnitID);
		if (IsCraftable(info, weapon) && owner && owner->Disposition == disposition &&
			(attribute == eUnitAttributeType::NONE || owner->AttributeType == attribute) && PassesWeaponFilter(weapon, filter))
			weapons.push_back(&weapon);
	}
	// Higher rarity comes first, then the higher book index: (3, 10) stands before (3, 4), and
	// that before (2, 99).
	std::ranges::stable_sort(
		weapons, std::greater(), [](const UnitWeaponRow* row) { return std::pair(row->Rarity, row->BookIdx); });
	return weapons;
}

// The owner may be null, in which case the name and attribute are shown as empty. The index is
// kept so that a tap can report which row it was.
void UIWeaponForgeListSlot::UpdateSlot(int index, const UnitWeaponRow& weapon, bool isSelect, std::function<void(int)> callback)
{
	_index = index;
	_callback = std::move(callback);
	const UnitRow* owner = GameInfo::Instance().GameTable->FindUnit(weapon.UnitID);
	kWeaponNameLabel->SetText(Text(weapon.Name));
	ShowTexture(kWeaponTexture, GetWeaponTexture(weapon.LargeIcon));
	kWeaponFrameSpr->SetSprite(Format("Weaponfrm_{0}_m", static_cast<int>(weapon.Rarity)));
	ShowTexture(kUnitTexture, GetUnitIconTexture(owner));
	ShowText(kUnitNameLabel, owner ? Text("WeaponCreate_ExclusiveTag", Text(owner->Name)) : "");
	ShowSprite(kUnitAttriSpr, owner ? GetUnitAttributeTypeSprName_Slot(static_cast<int>(owner->AttributeType)) : "");
	kSelectObj->SetActive(isSelect);
}

void UIWeaponForgePopup::OnAwake()
{
	// Tab indices start at 0 and days at 1, hence the shift. The exchange stores the new day and
	// compares it with the old one, so tapping the current tab redraws nothing and returns false.
	// Causes other than a click are accepted without a redraw.
	kDispTab->EventCallBack = [this](int index, SelectEvent cause) {
		const auto day = static_cast<eUnitDispositionType>(index + 1);
		return cause != SelectEvent::Click ||
			ChangeTab(std::exchange(_selectDispType, day) != day, "TAP_WeaponForgePopup_DisPositionTab");
	};
	// Here the index is the enum value itself, without the shift of the day tabs.
	kAttriTab->EventCallBack = [this](int index, SelectEvent cause) {
		const auto type = static_cast<eUnitAttributeType>(index);
		return cause != SelectEvent::Click ||
			ChangeTab(std::exchange(_selectAttriType, type) != type, "TAP_WeaponForgePopup_TypeTab");
	};
	// A click returns false because the toggle does not follow the tap: Renewal sets it by whether
	// a filter is in force.
	kFilterToggle->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			OpenFilter();
		return cause != SelectEvent::Click;
	};
	kWeaponFList->Connect([this] { return _weaponDataList.size(); },
		[this](UIWeaponForgeListSlot& row, int index) {
			row.UpdateSlot(index, *_weaponDataList[static_cast<size_t>(index)], index == _selIndex,
				[this](int tapped) { OnCallBack_WeaponForgeListSlot(tapped); });
		});
}

/// The first for whose pupils there is a weapon to make.
static eUnitDispositionType FindDayToForge(const GameInfo& info)
{
	// Searches without an attribute, matching the NONE that SetData chooses in the same case. If
	// no day has a weapon, Monday is shown with its empty hint.
	for (int day = 1; day <= kDays; day++)
		if (const auto type = static_cast<eUnitDispositionType>(day);
			!GetForgeWeaponList(info, type, eUnitAttributeType::NONE, info.WeaponCreateFilter).empty())
			return type;
	return eUnitDispositionType::Mon;
}

void UIWeaponForgePopup::SetData(int weaponID)
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	const UnitWeaponRow* weapon = tables.FindUnitWeapon(weaponID);
	const UnitRow* owner = weapon ? tables.FindUnit(weapon->UnitID) : nullptr;
	// Used up by the first Renewal, which selects this weapon if it is in the list.
	_firstShowWeaponID = weaponID;
	_selectDispType = owner ? owner->Disposition : FindDayToForge(GameInfo::Instance());
	_selectAttriType = owner ? owner->AttributeType : eUnitAttributeType::NONE;
}

void UIWeaponForgePopup::InitComponent()
{
	HideEffect();
	// Undoes the shift of the tab callback: day 1 is tab 0.
	kDispTab->SetTab(static_cast<int>(_selectDispType) - 1);
	kAttriTab->SetTab(static_cast<int>(_selectAttriType));
	_selIndex = 0;
	_isRefreshScroll = true;
}

void UIWeaponForgePopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kFilterToggle->SetToggle(info.WeaponCreateFilter.IsFiltered());
	_weaponDataList = GetForgeWeaponList(info, _selectDispType, _selectAttriType, info.WeaponCreateFilter);
	// A day without weapons under the current attribute and filter is dimmed but can still be
	// chosen.
	for (int day = 0; day < kDays; day++)
	{
		const auto type = static_cast<eUnitDispositionType>(day + 1);
		const bool isEmpty = GetForgeWeaponList(info, type, _selectAttriType, info.WeaponCreateFilter).empty();
		kDispTab->SetTabLabelAlpha(day, isEmpty ? kEmptyAlpha : 1);
	}
	// The exchange clears the wish, so later redraws keep the player's own selection. A weapon
	// that is not listed, for example one already made, leaves the index as it was.
	const auto first = std::ranges::find(_weaponDataList, std::exchange(_firstShowWeaponID, 0), &UnitWeaponRow::ID);
	if (first != _weaponDataList.end())
		_selIndex = static_cast<int>(first - _weaponDataList.begin());
	// The list may have shrunk: if the last of 5 weapons has gone, index 4 becomes 3. An empty
	// list gives 0, and SetWeaponInfo then shows the hint.
	_selIndex = std::max(std::min(_selIndex, static_cast<int>(_weaponDataList.size()) - 1), 0);
	kWeaponFList->RefreshNotMoveAllItem();
	if (std::exchange(_isRefreshScroll, false))
		kWeaponFList->SpringSetFocus(_selIndex, 0.5f, true);
	SetWeaponInfo();
}

void UIWeaponForgePopup::SetWeaponInfo()
{
	const GameInfo& info = GameInfo::Instance();
	const UnitWeaponRow* weapon = ValueAt(_weaponDataList, _selIndex);
	const ItemReqListRow* recipe = weapon ? info.GameTable->FindItemReqList(weapon->ItemReqID) : nullptr;
	kNoWeaponObj->SetActive(recipe == nullptr);
	kWeaponRoot->SetActive(recipe != nullptr);
	if (!recipe)
	{
		// Looks through all weapons regardless of tabs and filter, to tell a selection that is
		// merely empty from having nothing left to make.
		const bool isAnyLeft =
			info.GameTable->FindUnitWeapon([&info](const UnitWeaponRow& row) { return IsCraftable(info, row); });
		kNoWeaponObj->FindBelow("Hint")->Find<Label>()->SetKey(isAnyLeft ? "WeaponForge_Empty_Hint" : "WeaponForge_AllMade");
		return;
	}

	const int64_t owned = GetHaveCount(info, eREWARDTYPE::UNITFRAGMENT, weapon->UnitID);
	// The button looks ready under the same two conditions that OnClick_CreateBtn tests again:
	// enough fragments of the owner and the recipe's requirements.
	ShowReady(*kWeaponRoot->FindBelow("CreateBtn")->Find<Button>(),
		owned >= weapon->NeedFrag && IsCheckReqItem(info, *recipe, 1, false));
	kFragmentSlot->SetActive(weapon->NeedFrag > 0);
	if (weapon->NeedFrag > 0)
	{
		kFragmentSlot->UpdateSlot(0, eREWARDTYPE::UNITFRAGMENT, weapon->UnitID, 0);
		kFragmentSlot->SetCounter(true, GetCurrentMaxString(info, owned, weapon->NeedFrag, owned < weapon->NeedFrag));
	}
	std::vector<std::pair<int, int>> items = { { recipe->ItemID1, recipe->Count1 }, { recipe->ItemID2, recipe->Count2 },
		{ recipe->ItemID3, recipe->Count3 }, { recipe->ItemID4, recipe->Count4 } };
	// Recipes may leave some of their four places unused. With item ids 101, 0, 205 and 0, two
	// rows remain, without a gap between them.
	std::erase_if(items, [](const auto& item) { return item.first <= 0; });
	GrowRows(kItemSlotList, items.size(),
		[&items](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_NeedCount(items[i].first, items[i].second); });
	kMaterialGrid->Reposition();
	kCostUnit->InitGoodsUnit(static_cast<int>(recipe->CostType), recipe->CostValue, true);
	ShowRarity(*kRareSpr, *kRareLabel, weapon->Rarity);
	kWeaponInfoUnit->UpdateSlot(weapon);
}

// The result goes back to the tab as its answer to the click. The index is reset before Renewal
// because it belonged to the previous list.
bool UIWeaponForgePopup::ChangeTab(bool isOther, std::string_view clip)
{
	if (!isOther)
		return false;
	_selIndex = 0;
	_isRefreshScroll = true;
	Renewal();
	PlayAnimtion(clip);
	return true;
}

void UIWeaponForgePopup::OnCallBack_WeaponForgeListSlot(int index)
{
	if (std::exchange(_selIndex, index) == index)
		return;
	Renewal();
	PlayAnimtion("TAP_WeaponForgePopup");
}

void UIWeaponForgePopup::OpenFilter()
{
	// The filter is stored before the screen is tested, so the choice is kept even if this screen
	// has gone by then; only the redraw needs it.
	const auto apply = [self = Ref(*this)](const FilterData& edited) {
		GameInfo::Notes().WeaponCreateFilter.Copy(edited);
		if (!self)
			return;
		self->_isRefreshScroll = true;
		self->Renewal();
	};
	Manager().ShowUI<UISortFilterPopup>([apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::Create_Weapon, GameInfo::Instance().WeaponCreateFilter, apply);
	});
}

// Creating -----------------------------------------------------------------------------------------------------------

void UIWeaponForgePopup::OnClick_CreateBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const UnitWeaponRow* weapon = ValueAt(_weaponDataList, _selIndex);
	// A weapon already in the book is refused here as well, as the list may be older than the
	// book.
	if (_creation.IsRunning() || !weapon || info.CheckBook(eREWARDTYPE::UNITWEAPON, weapon->ID))
		return;
	if (GetHaveCount(info, eREWARDTYPE::UNITFRAGMENT, weapon->UnitID) < weapon->NeedFrag)
		return ShowToast(Text("PortalPiece_Error_NeedPiece"));
	// SetWeaponInfo hides the root that holds this button when there is no recipe, so the row is
	// expected to exist.
	const ItemReqListRow& recipe = *info.GameTable->FindItemReqList(weapon->ItemReqID);
	if (!IsCheckReqItem(info, recipe, 1, true))
		return;
	const RewardData price(eREWARDTYPE::GOODS, static_cast<int>(recipe.CostType), recipe.CostValue);
	// Runs when the player confirms, so the screen and the running task are tested again. The
	// weapon pointer leads into the game table and does not depend on the list being unchanged.
	const auto create = [self = Ref(*this), weapon] {
		if (self && !self->_creation.IsRunning())
			self->_creation.Start(self->Create(weapon));
	};
	Manager().ShowUI<UIBuyConfirmPopup>(
		[=](UIBuyConfirmPopup& popup) { popup.SetData(Text("WeaponForge_Ask", Text(weapon->Name)), price, create); });
}

/// To the strongest of the pupils for whom it was made.
static Task OfferToEquip(const UnitWeaponRow& weapon)
{
	const GameInfo& info = GameInfo::Instance();
	UnitRef owner;
	// With a strict comparison the first of equals wins: powers 900, 1200 and 1200 give the second
	// unit. A player who owns none of them is not asked.
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableID == weapon.UnitID && (!owner || owner->GetUnitPower(info) < unit->GetUnitPower(info)))
			owner = unit;
	if (!owner)
		co_return;
	// Both callbacks set the same answer, so the task resumes whichever way the player decides.
	const Answer<bool> answer;
	AskConfirm(
		Text(weapon.Name), Text("WeaponForge_Equip", Text(owner->TableData->Name)), [answer] { answer.Set(true); },
		[answer] { answer.Set(false); });
	const bool isWanted = co_await answer;
	if (isWanted)
		co_await Send_ReqUnitWeaponEquip(owner->UnitUID, weapon.ID);
}

Task UIWeaponForgePopup::Create(const UnitWeaponRow* weapon)
{
	const Reply reply = co_await Send_ReqUnitWeaponCreate(weapon->ID);
	// Without a successful reply there is no effect, no reward and no redraw.
	if (!reply)
		co_return;
	co_await ShowCreateEffect(weapon->Rarity);
	const TaskHandle intro = PlayUnitWeaponIntro({ RewardData(eREWARDTYPE::UNITWEAPON, weapon->ID, 0, true) }, false);
	co_await intro;
	// The list is rebuilt before the reward popup opens, because a weapon in the book no longer
	// counts as craftable. The weapon pointer stays valid for the offer below, since only the list
	// of pointers is replaced.
	_isRefreshScroll = true;
	Renewal();
	co_await ShowUntilClosed<UIRewardGetPopup>();
	co_await OfferToEquip(*weapon);
}

Task UIWeaponForgePopup::ShowCreateEffect(eRarityType rarity)
{
	// Held until the task leaves this function, so it spans the whole wait.
	const auto block = CommonUIManager::Instance().HoldBlock();
	// Rarities count from 1 and the list from 0: rarity 3 takes entry 2.
	Object& effect = *ClampedValueAt(kCreateEffectList, static_cast<int>(rarity) - 1);
	UISounds::Instance().PlayUISnd(kForgeSound);
	TweenerPlay(effect);
	// The wait lasts as long as the particle system found in the effect, so an effect object has
	// to contain one.
	co_await Seconds(effect.FindInTree<ParticleSystem>()->duration);
	HideEffect(); // it would start again when the screens come back after the cut-scene
}

void UIWeaponForgePopup::HideEffect()
{
	for (Object* effect : kCreateEffectList)
		effect->SetActive(false);
}
