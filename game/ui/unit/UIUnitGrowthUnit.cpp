#include "game/ui/unit/UIUnitGrowthUnit.h"

#include "game/base/Formats.h"
#include "game/requests/LobbyChecks.h"
#include "game/rules/Goods.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnitValues.h"
#include "game/state/ItemData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/ReadyButton.h"
#include "game/ui/common/widgets/Taps.h"

static constexpr int kSurpriseGrade = 5; // a unit that is ready for its last star may bring an offer
static constexpr size_t kLargeSlots = 5; // more materials than that share the row's width

void UIUnitGrowthUnit::Connect(Hooks hooks)
{
	_hooks = std::move(hooks);
	kMaterialSelectFList->Connect([this] { return _choice.ListedCount(); },
		[this](UIUnitMaterialSlot& row, int index) {
			const MaterialSlotData listed = _choice.Listed(static_cast<size_t>(index));
			row.UpdateSlot(eMaterialSlotType::SelectList, index, listed);
			row.SetWarning(std::ranges::count(_missed, listed.unitData) > 0); // a friend, not mere material
			row.SetCallBack([this](const MaterialSlotData& material) { OnCallBack_AddMaterial(material); },
				[this](const MaterialSlotData& material) { OnCallBack_RemoveMaterial(material); });
		});
	kMaterialFilterToggle->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			OpenMaterialFilter();
		return cause != SelectEvent::Click;
	};
	OnToggleTap(*kAutoSelectItemToggle, [this](bool isOn) {
		GameInfo::Notes().IsAutoSelectMaterialItem = isOn;
		if (!isOn)
			_choice.RemoveItems();
		_filledAt = {};
		RefreshIncreaseInfo();
		return true;
	});
}

// Preview ------------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::Show(GrowthStep step)
{
	if (IsCelebrating())
		return;
	const bool isOther = step.kind != _step.kind || !_step.unit || step.unit->UnitUID != _step.unit->UnitUID;
	if (isOther)
		_choice.Clear(); // a twin for a skill is no food for a level
	_step = std::move(step);
	Hide(kLvUpEffectObj, kGradeUpEffectObj, kEvoUpEffectObj);
	if (_isListOpen)
		RefreshMaterialSelectPopup(isOther);
	RefreshIncreaseInfo();
	if (_step.kind == eGrowth::Grade && _step.unit->Grade == kSurpriseGrade && !_surpriseCheck.IsRunning() &&
		PreviewGrowth(GameInfo::Instance(), _step, {}).isOpen)
		_surpriseCheck.Start([]() -> Task { co_await SurprisePackageCheck(); }());
}

void UIUnitGrowthUnit::RefreshIncreaseInfo()
{
	static constexpr const char* kCaptions[] = { "Level_Up_Button", "Grade_Up_Button", "Evo_Up_Tab", "Skill_Up_Tab" };
	const GameInfo& info = GameInfo::Instance();
	const GrowthPreview preview = PreviewGrowth(info, _step, _choice.Chosen());
	const bool isEvolution = _step.kind == eGrowth::Evolution;
	const bool isGrade = _step.kind == eGrowth::Grade;
	if (_isListOpen)
	{
		ShowShortage(); // pupils of a team count once they are chosen
		_missed = _choice.ListMissed(info);
		ExplainHearts();
		kMaterialSelectFList->RefreshNotMoveAllItem();
	}
	ShowPanel(preview);
	for (Label* label : kExpLabelList)
		::SetActive(label, false);
	if (isEvolution)
		ShowRecipe(preview);
	else
		ShowMaterialSlots(preview);
	const float size = kMaterialGrid->ShownChildren().size() > kLargeSlots ? 0.5f : 1;
	kMaterialGrid->Owner().SetLocalScale(Vec3(size, size, 1));
	kMaterialGrid->Reposition();

	kIncreaseLabel->SetText(Text(kCaptions[static_cast<int>(_step.kind)]));
	kNeedGoldGoodsUnit->InitGoodsUnit(static_cast<int>(eGOODSTYPE::GOLD), preview.gold, true);
	kIncreaseBtn->SetEnabled(isGrade ? preview.isReady : preview.isOpen);
	ShowReady(*kIncreaseBtn, CanPay(info, preview));
	kAutoFillBtn->SetEnabled(preview.isOpen && !(isGrade && preview.isReady));
	::SetActive(kAutoFillBtn, !isEvolution);
	const bool goesOn = _step.kind == eGrowth::Level && !_choice.Chosen().empty() &&
		preview.after.Level < GetUnitLevelCap(info, preview.after.Grade);
	kAutoFillBtn->Owner().FindBelow("Label")->Find<Label>()->SetKey(goesOn ? "Growth_FillUp" : "UI_AutoFill");
	kAutoSelectItemToggle->SetActive(!isEvolution);
	kAutoSelectItemToggle->SetToggle(info.IsAutoSelectMaterialItem);
}

void UIUnitGrowthUnit::ShowPanel(const GrowthPreview& preview)
{
	kLevelUpRoot->SetActive(_step.kind == eGrowth::Level);
	kGradeUpRoot->SetActive(_step.kind == eGrowth::Grade);
	kEvoUpRoot->SetActive(_step.kind == eGrowth::Evolution);
	kSkillUpRoot->SetActive(_step.kind == eGrowth::Skill);
	switch (_step.kind)
	{
	case eGrowth::Level:
		return kLevelUpRoot->SetLVUpInfo(*_step.unit, preview);
	case eGrowth::Grade:
		return kGradeUpRoot->SetInfo(*_step.unit, preview);
	case eGrowth::Evolution:
		return kEvoUpRoot->SetInfo(*_step.unit, preview);
	case eGrowth::Skill:
		return kSkillUpRoot->SetSkillInfo(_step, preview, _hooks.skillTapped);
	}
}

static bool IsAmong(std::span<const MissedThing> missed, const MaterialSlotData& material)
{
	const int64_t uid = material.unitData ? material.unitData->UnitUID : 0;
	return std::ranges::any_of(missed, [&](const MissedThing& one) {
		return one.thing.Type == material.Type && one.thing.Index == material.TID && one.thing.UID == uid;
	});
}

void UIUnitGrowthUnit::ShowMaterialSlots(const GrowthPreview& preview)
{
	using enum eMaterialSlotType;
	const std::vector<MaterialSlotData>& chosen = preview.materials;
	const std::vector<MissedThing> missed = FindMissedMaterials(GameInfo::Instance(), _step, chosen);
	const bool isLevel = _step.kind == eGrowth::Level;
	size_t openSlots = preview.isOpen ? kMatSlotList.size() : 0;
	if (!isLevel) // one slot for each piece that is still wanted
		openSlots = chosen.size() + static_cast<size_t>(std::max(preview.pieceLimit - GetMaterialCount(chosen), 0));
	openSlots = std::min(openSlots, std::max(chosen.size() + 1, kLargeSlots));

	FillRows(kMatSlotList, std::max(openSlots, chosen.size()), [&](UIUnitMaterialSlot& slot, size_t i) {
		if (i >= chosen.size())
		{
			slot.UpdateSlot(Add, static_cast<int>(i));
			return slot.SetCallBack([this](const MaterialSlotData&) { ShowMaterialSelectPopup(true); });
		}
		slot.UpdateSlot(isLevel ? LevelMat : _step.kind == eGrowth::Grade ? GradeMat : SkillMat, static_cast<int>(i), chosen[i]);
		slot.SetWarning(IsAmong(missed, chosen[i]));
		slot.SetCallBack([this](const MaterialSlotData& material) { OnCallBack_RemoveMaterial(material); });
		const int attribute = static_cast<int>(_step.unit->TableData->AttributeType);
		if (isLevel)
			ShowText(kExpLabelList[i],
				openSlots > kLargeSlots ? "" : ToCount(GetUnitMaterialExp(GameInfo::Instance(), chosen[i], attribute), true));
	});
}

void UIUnitGrowthUnit::ShowRecipe(const GrowthPreview& preview)
{
	constexpr size_t kKinds = 2;
	FillRows(kMatSlotList, preview.isOpen ? kKinds : 0, [&](UIUnitMaterialSlot& slot, size_t i) { // or they would hide the reason
		if (i >= preview.materials.size() || preview.materials[i].TID <= 0)
			return slot.UpdateSlot(eMaterialSlotType::MaxLevel, static_cast<int>(i));
		slot.UpdateSlot(eMaterialSlotType::EvoMat, static_cast<int>(i), preview.materials[i]);
		slot.SetCallBack([](const MaterialSlotData& item) {
			const RewardData reward(item.UID, item.Type, item.TID, item.HaveCount, false);
			ShowRewardInfo(reward);
		});
	});
}

// Material list ------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::ShowMaterialSelectPopup(bool isAnim)
{
	if (std::exchange(_isListOpen, true))
		return;
	_listClosing.Cancel();
	::SetActive(kMaterialSelectRoot, true);
	kMaterialSelectRoot->Play("UnitLevelUpPopupUnitListOpen");
	if (!isAnim)
		kMaterialSelectRoot->SetNormalizedTime(1);
	RefreshMaterialSelectPopup(true);
	_hooks.listToggled();
}

static Task CloseList(Ref<ClipPlayer> root)
{
	root->Play("UnitLevelUpPopupUnitListClose");
	co_await Until([&root] { return !root || !root->IsPlaying(); });
	SetActive(root.Get(), false);
}

void UIUnitGrowthUnit::HideMaterialSelectPopup(bool isAnim)
{
	_choice.Clear();
	kLevelUpRoot->Gauge().Forget();
	const bool wasOpen = std::exchange(_isListOpen, false);
	if (isAnim && wasOpen)
		_listClosing.Start(CloseList(kMaterialSelectRoot));
	else
		::SetActive(kMaterialSelectRoot, false);
	if (wasOpen)
		_hooks.listToggled();
}

/// A toast keeps clear of what it finds, so the list has to stand in its place by then.
void UIUnitGrowthUnit::ToastBesideMaterials(const std::string& text)
{
	kMaterialSelectRoot->SetNormalizedTime(1);
	ShowToast(text);
}

/// Whom a grade-up's count of materials takes in, so that none of them is given away for something else.
static std::string NameCounted(const std::vector<UnitRef>& pupils)
{
	std::vector<std::string> names;
	for (const UnitRef& pupil : pupils)
		if (std::string name = Text(pupil->TableData->Name); std::ranges::count(names, name) == 0)
			names.push_back(std::move(name));
	return names.empty() ? Text("Growth_WithoutValuable") : Text("Growth_WithPupils", ListNames(GameInfo::Instance(), names));
}

/// What to do about a lack of materials.
static std::string HintFor(const GrowthStep& step, const ItemTbLRow* wanted, int shortage, const std::vector<UnitRef>& counted)
{
	if (shortage > 0)
		return Text("Growth_GradeMaterials_Hint", shortage, step.unit->Grade, NameCounted(counted));
	if (wanted && step.kind == eGrowth::Skill)
		return Text("Growth_SkillMaterials_Hint", Text(step.unit->TableData->Name), Text(wanted->Name));
	return Text("Growth_NoMaterials_Hint");
}

void UIUnitGrowthUnit::RefreshMaterialSelectPopup(bool fromStart)
{
	const GameInfo& info = GameInfo::Instance();
	_choice.Rebuild(info, _step, info.UnitUpgradeMaterialFilter, kMatSlotList.size());
	ShowShortage();
	_missed = _choice.ListMissed(info);
	if (fromStart)
		kMaterialSelectFList->RefreshAllItem();
	kMaterialFilterToggle->SetActive(_step.kind != eGrowth::Skill);
	kMaterialFilterToggle->SetToggle(info.UnitUpgradeMaterialFilter.IsFiltered());
	kMaterialEmptyLabel->SetActive(_choice.ListedCount() == 0);
	ExplainHearts();
}

/// What the hearts on some of them mean.
void UIUnitGrowthUnit::ExplainHearts()
{
	bool hasHearts = false;
	for (size_t i = 0; i < _choice.ListedCount(); i++)
		if (const MaterialSlotData listed = _choice.Listed(i); listed.unitData)
			hasHearts |= std::ranges::count(_missed, listed.unitData) > 0;
	kValuableObj->SetActive(hasHearts);
}

void UIUnitGrowthUnit::ShowShortage()
{
	const GameInfo& info = GameInfo::Instance();
	const ItemTbLRow* wanted = FindMaterialItem(info, _step);
	const int shortage = wanted ? _choice.CountShortage(info) : 0;
	kShortageObj->SetActive(shortage > 0 && _choice.ListedCount() > 0);
	FitMaterialSheet();
	kWantedItemSlot->SetActive(wanted != nullptr);
	std::vector<UnitRef> counted = shortage > 0 ? _choice.ListGradePupils(info) : std::vector<UnitRef>();
	std::erase_if(counted, [chosen = UnitsAmong(_choice.Chosen())](const UnitRef& unit) { // those he sees
		return std::ranges::count(chosen, unit) > 0;
	});
	const std::string hint = HintFor(_step, wanted, shortage, counted);
	kMaterialEmptyLabel->FindBelow("Hint")->Find<Label>()->SetText(hint);
	kShortageLabel->SetText(hint);
	if (!wanted)
		return;
	const int owned = static_cast<int>(GetHaveCount(info, eREWARDTYPE::ITEM, wanted->ID));
	for (UIItemListSlot* slot : { kWantedItemSlot, kShortageSlot })
		slot->UpdateSlot_NeedCount(wanted->ID, shortage > 0 ? owned + shortage : 1);
}

/// Only as high as its lines, since it lies across the pupil.
void UIUnitGrowthUnit::FitMaterialSheet()
{
	constexpr int kPerLine = 4, kLine = 116, kListWidth = 480, kListHeight = 288, kSheetWidth = 504, kSheetHeight = 368;
	const int count = static_cast<int>(_choice.ListedCount());
	const int below = kShortageObj->IsActiveSelf() ? kLine : 0;
	const int lines = (count + kPerLine - 1) / kPerLine + below / kLine;
	const int spared = lines == 0 ? 0 : std::max(kListHeight - lines * kLine, 0);
	const auto shift = static_cast<float>(spared);
	const MaterialSlotData only = count == 1 && below == 0 ? _choice.Listed(0) : MaterialSlotData();
	const int headHeight = only.itemData ? 52 : 0; // a single item stands beside its name and use, which are title enough
	kMaterialNameLabel->SetText(only.itemData ? Text(only.itemData->TableData->Name) : "");
	kMaterialDescLabel->SetText(only.itemData ? GetItemDesc(GameInfo::Instance(), *only.itemData->TableData) : "");
	::SetActive(kMaterialTitleLabel, !only.itemData);
	kMaterialSheet->SetSize(kSheetWidth, kSheetHeight - spared - headHeight);
	kMaterialHead->SetLocalPosition(Vec3(0, only.itemData ? -shift - 90 : -shift, 0));
	kMaterialSelectFList->View().GetPanel().SetBaseClipRegion(
		{ 0, (static_cast<float>(below) - shift) / 2, kListWidth, kListHeight - shift - static_cast<float>(below) });
}

void UIUnitGrowthUnit::OpenMaterialFilter()
{
	const auto apply = [self = Ref(*this)](const FilterData& edited) {
		GameInfo::Notes().UnitUpgradeMaterialFilter.Copy(edited);
		if (self && self->_isListOpen)
			self->RefreshMaterialSelectPopup(true);
	};
	FManager::Instance().ShowUI<UISortFilterPopup>([apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::UpgradeMaterial_Unit, GameInfo::Instance().UnitUpgradeMaterialFilter, apply);
	});
}

/// What the heart on one of the chosen means. Empty without a heart.
static std::string WhyValuable(const std::vector<MissedThing>& missed, const UnitData& unit)
{
	const auto own = std::ranges::find(missed, unit.UnitUID, [](const MissedThing& one) { return one.thing.UID; });
	return own == missed.end() ? "" : Format("{0}: {1}", Text(unit.TableData->Name), Text("Missed_" + EnumText(own->reason)));
}

void UIUnitGrowthUnit::OnCallBack_AddMaterial(const MaterialSlotData& material)
{
	if (material.SelCount > 0 && (material.unitData || material.HaveCount == 1)) // there is no second one
		return OnCallBack_RemoveMaterial(material);
	const GameInfo& info = GameInfo::Instance();
	if (material.unitData && !IsCheckUnitLockState(info, material.unitData->LockState(info), "Select_Unavailable_Msg"))
		return;
	if (const std::optional<size_t> place = _choice.AddMaterial(info, material))
	{
		RefreshIncreaseInfo();
		kMatSlotList[*place]->PlayTween();
		const std::string reason =
			material.unitData ? WhyValuable(FindMissedMaterials(info, _step, _choice.Chosen()), *material.unitData) : "";
		if (!reason.empty())
			ToastBesideMaterials(reason);
	}
}

void UIUnitGrowthUnit::OnCallBack_RemoveMaterial(const MaterialSlotData& material)
{
	_choice.RemoveMaterial(material);
	_filledAt = {};
	RefreshIncreaseInfo();
}

/// What keeps those who were not chosen, all of them. None if one could be picked by hand.
static eUnitLockFlag FindHold(const GameInfo& info, const MaterialChoice& choice)
{
	int holds = 0;
	for (size_t i = 0; i < choice.ListedCount(); i++)
	{
		const MaterialSlotData material = choice.Listed(i);
		const eUnitLockFlag hold = material.unitData ? material.unitData->LockState(info) : eUnitLockFlag::None;
		if (material.SelCount == 0 && hold == eUnitLockFlag::None)
			return hold;
		holds |= static_cast<int>(hold);
	}
	return static_cast<eUnitLockFlag>(holds);
}

/// With one piece more, if the player can still add one by hand.
static std::optional<GrowthPreview> PreviewNextPiece(const GameInfo& info, const GrowthStep& step, MaterialChoice choice)
{
	for (size_t i = 0; i < choice.ListedCount(); i++)
		if (choice.AddMaterial(info, choice.Listed(i)))
			return PreviewGrowth(info, step, choice.Chosen());
	return {};
}

/// Why the rest has to be picked by hand.
static std::string_view WhyNotTaken(const GameInfo& info, const MaterialChoice& choice, eGrowth kind)
{
	std::vector<UnitRef> left;
	for (size_t i = 0; i < choice.ListedCount(); i++)
		if (const MaterialSlotData one = choice.Listed(i); one.unitData && one.SelCount == 0)
			left.push_back(one.unitData);
	const std::vector<MissedThing> missed = FindMissedUnits(info, left, UseFor(kind));
	return std::ranges::count(missed, eMissed::RaisesSkills, &MissedThing::reason) > 0 ? "Missed_ForSkills" : "Missed_Everything";
}

void UIUnitGrowthUnit::OnClick_AutoFillBtn()
{
	const GameInfo& info = GameInfo::Instance();
	constexpr double kDoubt = 1.5; // whoever was not sure of his first tap does not mean to spend all that he has
	const double now = World::Current().RealTime();
	if (_filledAt && !_choice.Chosen().empty() && now < *_filledAt + kDoubt)
		return;
	_filledAt = now;
	ShowMaterialSelectPopup(true);
	// Once there are no more items, doubles go that no team needs.
	const bool hasTaken =
		_choice.AutoFill(info, info.IsAutoSelectMaterialItem) || (_step.kind == eGrowth::Level && _choice.AutoFill(info, false));
	if (hasTaken)
		RefreshIncreaseInfo();
	const GrowthPreview preview = PreviewGrowth(info, _step, _choice.Chosen());
	const bool isEnough = _step.kind == eGrowth::Grade && preview.isOpen ? preview.isReady : !_choice.Chosen().empty();
	if (!isEnough && _choice.ListedCount() > _choice.Chosen().size() &&
		IsCheckUnitLockState(info, FindHold(info, _choice), "Growth_OthersHeld"))
		ToastBesideMaterials(Text(WhyNotTaken(info, _choice, _step.kind)));
	else if (const auto next = PreviewNextPiece(info, _step, _choice);
			 isEnough && !hasTaken && next && IsCheckGoods(info, eGOODSTYPE::GOLD, next->gold, true))
		ToastBesideMaterials(Text("Missed_Everything"));
}

void UIUnitGrowthUnit::OnClick_HideMaterialPopup()
{
	HideMaterialSelectPopup(true);
	RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::ClickFirstListedMaterial()
{
	for (int index = 0; index < kMaterialSelectFList->TotalItemCount(); index++)
		if (const Object* row = kMaterialSelectFList->FindRow(index))
			return row->Find<UIUnitMaterialSlot>()->OnClick_Center();
}
