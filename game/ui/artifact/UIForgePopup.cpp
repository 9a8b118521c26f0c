/*
 * Forges artifacts from materials: the player picks a part and an option, which is a set for cores
 * and a disposition for modules, and the two together name a recipe. Renewal looks up recipe,
 * materials and product through SetItemData and then draws them, while a change of count redraws
 * just the amounts through SetUINeedMultiple. The recipe, materials and product can be relied on
 * only after SetItemData has returned true; otherwise the details are hidden. Create sends the
 * request, waits for the effect and then shows the reward.
 */
#include "game/ui/artifact/UIForgePopup.h"

#include "engine/core/Text.h"
#include "game/requests/ItemRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Locks.h"
#include "game/rules/Pictures.h"
#include "game/rules/StorageRoom.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/ReadyButton.h"
#include "game/ui/common/widgets/Taps.h"

using enum eArtifactType;

// The rows of the part list from top to bottom. The two ALL values are headings for the rows after
// them and can't be chosen.
static constexpr eArtifactType kPartList[] = { ArtifactALL, Weapon, Helmet, Shield, Gloves, Chest, Boots, AccessoryALL, Ring,
	Pendant };

// Rows ----------------------------------------------------------------------------------------------------------------

void UIForgeItemListSlot::UpdateSlot(eArtifactType type, eArtifactType nowType, std::function<void(eArtifactType)> callback)
{
	const bool isHeader = type == ArtifactALL || type == AccessoryALL;
	// Must be set before GetTitleName is called below, since that reads _type.
	_type = type;
	// A heading gets no callback, so it can't become the selected part.
	_callback = isHeader ? nullptr : std::move(callback);
	kHeadObj->SetActive(isHeader);
	kHeadLabel->SetText(isHeader ? GetTitleName() : "");
	kSelectSpr->SetActive(!isHeader && type == nowType);
	kUnSelObj->SetActive(!isHeader && type != nowType);
	kSelObjectNameLabel->SetText(GetTitleName());
	kUnSelObjectNameLabel->SetText(GetTitleName());
	ShowSprite(kPartSpr, isHeader ? "" : GetCorePartsSprName(type));
}

std::string UIForgeItemListSlot::GetTitleName() const
{
	if (IsModule(_type))
		return Text(_type == Ring ? "Artifacts_module_1" : "Artifacts_module_2");
	if (_type == ArtifactALL || _type == AccessoryALL)
		return Text(_type == ArtifactALL ? "ArtifactsCreate_TabBtnCore" : "ArtifactsCreate_TabBtnModule");
	// The text key is built from the enum's number, so renumbering the parts would give them each
	// other's names.
	return Text(Format("Artifacts_Core_{0}", static_cast<int>(_type)));
}

void UIForgeOptionSlot::UpdateSlot(const ForgeCreateRow& option, bool isSelect, std::function<void()> callback)
{
	const int64_t owned = GetHaveCount(GameInfo::Instance(), eREWARDTYPE::ITEM, option.ItemTbLID);
	kMaterialSlot->UpdateSlot(0, eREWARDTYPE::ITEM, option.ItemTbLID, static_cast<int>(owned));
	kMaterialSlot->SetSelect(isSelect);
	kMaterialSlot->SetCallBack([callback = std::move(callback)](UIItemListSlot&) { callback(); });
	// SlotID means two things: for a module option it is the disposition, for a core option the
	// set.
	const std::string emblem = option.TapType == eForgeType::MODULE
		? GetUnitDispositionSprName_Slot(option.SlotID)
		: GetArtifactSetTypeSprName(static_cast<eArtifactSetType>(option.SlotID));
	// One of the two sprites shows the emblem and the other stays empty: a small mark beside the
	// picture of the item if the option has one, else the emblem in its place.
	ShowSprite(kMarkSpr, option.ItemTbLID > 0 ? emblem : "");
	ShowSprite(kEmblemSpr, option.ItemTbLID > 0 ? "" : emblem);
}

// The screen ----------------------------------------------------------------------------------------------------------

void UIForgePopup::OnAwake()
{
	_charm = GameInfo::Instance().GameTable->FindItemTbL(eITEMTYPE::Charm);
	kForgeFList->Connect([] { return std::size(kPartList); },
		[this](UIForgeItemListSlot& row, int index) {
			row.UpdateSlot(kPartList[index], _selectArtifactType, [this](eArtifactType part) { SelectPart(part); });
		});
	kOptionFList->Connect([this] { return _currentDataList.size(); },
		[this](UIForgeOptionSlot& row, int index) {
			row.UpdateSlot(*_currentDataList[static_cast<size_t>(index)], index == _selectOptionIndex,
				[this, index] { SelectOption(index); });
		});
	OnToggleTap(*kCharmToggle, [this](bool isOn) { return SwitchCharm(isOn); });
}

void UIForgePopup::InitComponent()
{
	_multipleCount = 1;
	// Taken once and put back to Weapon, so a preset doesn't carry over to the next opening.
	const int preset = std::exchange(_preset, static_cast<int>(Weapon));
	// The preset packs two numbers: 2 * kWeekdayStep + Weapon opens weapons with the option at
	// index 2. An index past the end is cut down in SetItemData, once the list is known.
	const auto part = static_cast<eArtifactType>(preset % kWeekdayStep);
	_selectArtifactType = part == eArtifactType::NONE || part >= ArtifactALL ? Weapon : part; // of all parts none is the first
	_selectOptionIndex = preset / kWeekdayStep;
	_isCharmCheck = false;
	_isRefreshScroll = true;
}

void UIForgePopup::Renewal()
{
	const bool hasRecipe = SetItemData();
	kDetailObj->SetActive(hasRecipe);
	// Both methods dereference the recipe, materials and product without checks, so they may run
	// only after a successful lookup.
	if (hasRecipe)
	{
		SetItemUI();
		SetUINeedMultiple();
	}
	// The lists come last because the option rows read _currentDataList and the index that
	// SetItemData has just corrected. They are drawn even without a recipe, so that the player can
	// choose something else.
	kForgeFList->RefreshNotMoveAllItem();
	if (std::exchange(_isRefreshScroll, false))
		kOptionFList->RefreshAllItem();
	else
		kOptionFList->RefreshNotMoveAllItem();
}

// For a single product; callers multiply by the count. It needs a recipe, but copes with a missing
// charm by giving the id 0.
ItemNeed UIForgePopup::CharmNeed() const { return { _charm ? _charm->ID : 0, _recipe->ReqCharmCnt }; }

bool UIForgePopup::SetItemData()
{
	const GameInfo& info = GameInfo::Instance();
	const eForgeType kind = IsModule(_selectArtifactType) ? eForgeType::MODULE : eForgeType::CORE;
	_currentDataList =
		info.GameClientTable->FindAllForgeCreate([kind](const ForgeCreateRow& row) { return row.TapType == kind; });
	if (_currentDataList.empty())
		return false;
	// The option stays chosen when the part changes, but cores and modules have lists of their
	// own. Index 6 in a list of five becomes 4.
	_selectOptionIndex = std::min(_selectOptionIndex, static_cast<int>(_currentDataList.size()) - 1);
	const int slot = _currentDataList[static_cast<size_t>(_selectOptionIndex)]->SlotID;
	_recipe = info.GameTable->FindForge(
		[&](const ForgeRow& row) { return row.PartsBtn == _selectArtifactType && row.SetList == slot; });
	_materials = _recipe ? info.GameTable->FindItemReqList(_recipe->ItemReqID) : nullptr;
	if (!_materials)
		return false;

	// The charm is switched off by itself when too few are left for even one product, as may
	// happen after forging.
	_isCharmCheck = _isCharmCheck && _charm && IsCheckItem(info, _charm->ID, _recipe->ReqCharmCnt, false);
	// With the charm off an empty need takes its place, so that the charms in stock don't hold
	// down the count. With it on, materials for 7 and charms for 3 give at most 3.
	const ItemNeed charms[] = { _isCharmCheck ? CharmNeed() : ItemNeed{} };
	_maxCount = std::min(GetMaxForgeCount(info, GetItemNeeds(*_materials)), GetMaxForgeCount(info, charms));
	_multipleCount = std::min(_multipleCount, _maxCount);
	// The charm leads to another product, not just better odds shown for the same one. That is why
	// switching it takes a whole Renewal.
	_product = info.GameTable->FindArtifactsCreate(_isCharmCheck ? _recipe->UseCharmPTID : _recipe->NormalPTID);
	return _product != nullptr;
}

/// For modules of a weekday: a line about the awakening that they need, if none of its pupils has got so far.
std::string UIForgePopup::WhenWorn(int disposition) const
{
	const GameInfo& info = GameInfo::Instance();
	// One pupil of this disposition with the slot open is enough to drop the hint.
	const bool canAnyWear = std::ranges::any_of(info.UnitList, [&](const UnitRef& unit) {
		return static_cast<int>(unit->TableData->Disposition) == disposition &&
			IsCheckArtifactSlotLock(info, unit->Evolution, _selectArtifactType) < 0;
	});
	// Asking for evolution 0 gives the awakening that a new pupil would need. A negative answer
	// means that the slot is open from the start, and there is nothing to tell.
	const int awakening = IsCheckArtifactSlotLock(info, 0, _selectArtifactType);
	return canAnyWear || awakening < 0
		? ""
		: "\n" + info.Texts.GetColoredText(eTextColor::Text_Yellow, Text("Artifact_Equip_NeedEvo_Msg", awakening));
}

void UIForgePopup::SetItemUI()
{
	const GameInfo& info = GameInfo::Instance();
	const ForgeCreateRow& option = *_currentDataList[static_cast<size_t>(_selectOptionIndex)];
	const bool isModule = IsModule(_selectArtifactType);
	kProductSlot->UpdateSlot(0, eREWARDTYPE::ARTIFACTCREATE, _product->PTID, 0);
	kProductNameLabel->SetText(Text(_product->Name));
	kBasicStatLabel->SetText(GetMainStatText(info, _selectArtifactType));

	// Module colours go by the option's place in the list, core colours by the set number, which
	// starts at 1: set 1 takes the colour at index 0. A number past the last colour gets the
	// nearest one.
	const Color color = isModule ? ClampedValueAt(kSetModuleOpTextColor, _selectOptionIndex)
								 : ClampedValueAt(kSetCoreOpTextColor, _recipe->SetList - 1);
	for (Widget* light : kSelectEffectSpr)
		light->SetColor(color);
	kCreateEffect->SetColor(color);
	kOptionNameLabel->SetColor(color);
	kOptionNameLabel->SetText(Text(option.Name));

	const auto green = [&info](const std::string& text) { return info.Texts.GetColoredText(eTextColor::Text_Green, text); };
	// Modules have no set, so they show the option's own description with the hint from WhenWorn.
	// A core whose set isn't in the table falls back to the same text.
	const ArtifactsSetRow* set = isModule ? nullptr : info.GameTable->FindArtifactsSet(option.SlotID);
	kOptionDescLabel->SetText(set
			? Text("ArtifactsCreate_SetEffectInfo", set->SetReqCnt) + "\n" + green(info.Texts.GetText_ArtifactsSetDesc(*set))
			: green(Text(option.Desc)) + WhenWorn(option.SlotID));

	// The grades come as one string with slashes, of which the first and last make the range:
	// "3/4/5" reads as 3 to 5. A single grade appears at both ends.
	const std::vector<std::string_view> grades = Split(_product->Grade, '/');
	const std::string range = grades.empty() ? "" : Text("ArtifactsCreateInfo", grades.front(), grades.back());
	kGradeLabel->SetText(_isCharmCheck ? info.Texts.GetColoredText(eTextColor::Text_Yellow, range) : range);
}

void UIForgePopup::SetUINeedMultiple()
{
	const std::array<ItemNeed, 4> needs = GetItemNeeds(*_materials);
	FillRows(kMaterialSlotList, needs.size(), [&](UIItemListSlot& slot, size_t i) {
		// Needs are a fixed array of four, and an id of 0 marks a place that the recipe doesn't
		// use.
		slot.SetActive(needs[i].id > 0);
		slot.UpdateSlot_NeedCount(needs[i].id, needs[i].count * _multipleCount);
	});
	kCharmSlot->UpdateSlot_NeedCount(CharmNeed().id, CharmNeed().count * _multipleCount);
	// A tap on the slot does the same as the toggle, which leaves the long press for the item's
	// details.
	kCharmSlot->SetCallBack([this](UIItemListSlot&) { SwitchCharm(!_isCharmCheck); });
	kCharmSlot->SetPressCallBack([](UIItemListSlot& slot) { slot.OpenItemInfoPopup(); });
	kCharmToggle->SetToggle(_isCharmCheck);
	kCharmEffectObj->SetActive(_isCharmCheck);
	// The count is widened before multiplying, as the price of many products may not fit an int:
	// 1000 times 3,000,000 is already past 2,147,483,647.
	kPriceUnit->UpdateSlot(
		eREWARDTYPE::GOODS, static_cast<int>(_materials->CostType), int64_t{ _multipleCount } * _materials->CostValue);

	ShowReady(*Owner().FindBelow("CreateBtn")->Find<Button>(),
		IsCheckReqItem(GameInfo::Instance(), *_materials, _multipleCount, false));

	kCountLabel->SetText(Text("ArtifactsCreate_CreateCnt", _multipleCount));
	// The slider works in shares of the maximum and can't go below one product: with a maximum of
	// 8 the least is 0.125, and a count of 2 stands at 0.25.
	kCountSlider->SetLeast(1 / static_cast<float>(_maxCount));
	kCountSlider->SetValue(static_cast<float>(_multipleCount) / static_cast<float>(_maxCount), true);
	for (Button* fewer : { kMinBtn, kMinusBtn })
		fewer->SetEnabled(_multipleCount > 1);
	for (Button* more : { kPlusBtn, kMaxBtn })
		more->SetEnabled(_multipleCount < _maxCount);
}

void UIForgePopup::SelectPart(eArtifactType part)
{
	if (std::exchange(_selectArtifactType, part) == part)
		return;
	_multipleCount = 1; // nobody wants as many of the next kind unasked
	_isRefreshScroll = true;
	Renewal();
	PlayAnimtion("TAP_ForgePopup");
}

void UIForgePopup::SelectOption(int index)
{
	if (std::exchange(_selectOptionIndex, index) == index)
		return;
	TweenerThisPlay<TweenScale>(kProductSlot->Owner());
	// Unlike a new part, a new option keeps the count, and SetItemData lowers it if the new
	// materials don't reach that far. The list isn't scrolled either.
	Renewal();
}

bool UIForgePopup::SwitchCharm(bool isOn)
{
	// Switching on needs enough charms for one product; switching off is not checked. On a refusal
	// the state stays as it was, and false goes back to the toggle's handler.
	if (isOn && (!_charm || !IsCheckItem(GameInfo::Instance(), _charm->ID, _recipe->ReqCharmCnt, true)))
		return false;
	_isCharmCheck = isOn;
	Renewal();
	return true;
}

void UIForgePopup::OnClick_Count(int step)
{
	// A step past either end lands on it: 3 of 8 plus 10 gives 8. _maxCount must be at least 1,
	// since std::clamp needs an upper bound no lower than the lower one.
	_multipleCount = std::clamp(_multipleCount + step, 1, _maxCount);
	SetUINeedMultiple();
}

void UIForgePopup::OnCallBack_Slide(float share)
{
	// The slider may report a value while no recipe is chosen, and then there is nothing to count.
	if (!_materials)
		return;
	_multipleCount = GetSliderCount(share, _maxCount);
	SetUINeedMultiple();
}

void UIForgePopup::OnClick_Create()
{
	const GameInfo& info = GameInfo::Instance();
	const ItemNeed charm = CharmNeed();
	// The checks stop at the first that fails. The charm is counted for the whole batch here,
	// while SwitchCharm asks for a single product.
	if (!IsCheckLimit(info, eREWARDTYPE::ARTIFACT, 0, _multipleCount, true) ||
		!IsCheckReqItem(info, *_materials, _multipleCount, true) ||
		(_isCharmCheck && !IsCheckItem(info, charm.id, charm.count * _multipleCount, true)))
		return;
	// The answer may come after this popup has closed, hence the Ref and the check before the task
	// starts.
	AskForRoom(info, eREWARDTYPE::ARTIFACT, _multipleCount, [self = Ref(this)] {
		if (self)
			self->StartTask(self->Create());
	});
}

Task UIForgePopup::Create()
{
	// Held until the coroutine ends, also on the early return, so no second request can be tapped
	// while the first is under way or its effect is playing.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_ReqProductForge(*_recipe, CharmNeed().id, _multipleCount, _isCharmCheck);
	if (!reply)
		co_return;
	// Play returns how long the effect lasts, and the reward waits for that time. A failed request
	// gets neither.
	co_await Seconds(kCreateEffect->Play());
	Manager().ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("ForgeCreate_PopupDesc"); });
}
