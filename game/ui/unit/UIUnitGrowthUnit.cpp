/*
 * Shows what a growth step would do to a unit and lets the player choose the materials for it.
 * Show stores the step, and RefreshIncreaseInfo asks PreviewGrowth for the outcome and draws the
 * panel, slots, price and buttons from it. The material list works on the same MaterialChoice:
 * adding, removing and auto-filling change it and then refresh the preview, while closing the list
 * empties it. Opening and closing are reported through a hook, so that the screen around it can
 * make room.
 */
#include "game/ui/unit/UIUnitGrowthUnit.h"

#include "game/base/Formats.h"
#include "game/requests/LobbyChecks.h"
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
	// listToggled is called later without a test, so it must be set here; an empty std::function
	// would throw.
	_hooks = std::move(hooks);
	kMaterialSelectFList->Connect([this] { return _choice.ListedCount(); },
		[this](UIUnitMaterialSlot& row, int index) {
			const MaterialSlotData listed = _choice.Listed(static_cast<size_t>(index));
			row.UpdateSlot(eMaterialSlotType::SelectList, index, listed);
			// UpdateSlot clears the callbacks, so they are set after it each time a row is filled.
			// The same order holds for the material slots.
			row.SetCallBack([this](const MaterialSlotData& material) { OnCallBack_AddMaterial(material); },
				[this](const MaterialSlotData& material) { OnCallBack_RemoveMaterial(material); });
		});
	// Returns false for a click, since the toggle shows whether a filter is in force and not what
	// was tapped; RefreshMaterialSelectPopup sets it.
	kMaterialFilterToggle->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			OpenMaterialFilter();
		return cause != SelectEvent::Click;
	};
	OnToggleTap(*kAutoSelectItemToggle, [this](bool isOn) {
		GameInfo::Notes().IsAutoSelectMaterialItem = isOn;
		return true;
	});
}

// Preview ------------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::Show(GrowthStep step)
{
	if (IsCelebrating())
		return;
	// Compared before _step is overwritten. Another kind or another unit empties the choice, while
	// another skill of the same unit keeps it. The new step must have a unit.
	const bool isOther = step.kind != _step.kind || !_step.unit || step.unit->UnitUID != _step.unit->UnitUID;
	if (isOther)
		_choice.Clear(); // a twin for a skill is no food for a level
	_step = std::move(step);
	Hide(kLvUpEffectObj, kGradeUpEffectObj, kEvoUpEffectObj);
	if (_isListOpen)
		RefreshMaterialSelectPopup(isOther);
	RefreshIncreaseInfo();
	// Previewed with no materials, so the question is whether the step is open at all, whatever
	// has been chosen. The coroutine lambda captures nothing, because the closure itself is gone
	// after this statement.
	if (_step.kind == eGrowth::Grade && _step.unit->Grade == kSurpriseGrade && !_surpriseCheck.IsRunning() &&
		PreviewGrowth(GameInfo::Instance(), _step, {}).isOpen)
		_surpriseCheck.Start([]() -> Task { co_await SurprisePackageCheck(); }());
}

void UIUnitGrowthUnit::RefreshIncreaseInfo()
{
	// Indexed by eGrowth, so the order must follow that enum.
	static constexpr const char* kCaptions[] = { "Level_Up_Button", "Grade_Up_Button", "Evo_Up_Tab", "Skill_Up_Tab" };
	const GameInfo& info = GameInfo::Instance();
	const GrowthPreview preview = PreviewGrowth(info, _step, _choice.Chosen());
	const bool isEvolution = _step.kind == eGrowth::Evolution;
	const bool isGrade = _step.kind == eGrowth::Grade;
	if (_isListOpen)
		kMaterialSelectFList->RefreshNotMoveAllItem();
	ShowPanel(preview);
	// A label may be left over from a level step or from a slot that is now empty.
	// ShowMaterialSlots sets those of the filled level slots again.
	for (Label* label : kExpLabelList)
		::SetActive(label, false);
	if (isEvolution)
		ShowRecipe(preview);
	else
		ShowMaterialSlots(preview);
	// Has to be measured after the slots are filled: five of them keep the full size, and a sixth
	// halves the whole row.
	const float size = kMaterialGrid->ShownChildren().size() > kLargeSlots ? 0.5f : 1;
	kMaterialGrid->Owner().SetLocalScale(Vec3(size, size, 1));
	kMaterialGrid->Reposition();

	kIncreaseLabel->SetText(Text(kCaptions[static_cast<int>(_step.kind)]));
	kNeedGoldGoodsUnit->InitGoodsUnit(static_cast<int>(eGOODSTYPE::GOLD), preview.gold, true);
	// A grade step needs preview.isReady here, the other kinds just isOpen. Whether the price can
	// be paid is handed to ShowReady separately.
	kIncreaseBtn->SetEnabled(isGrade ? preview.isReady : preview.isOpen);
	ShowReady(*kIncreaseBtn, CanPay(info, preview));
	kAutoFillBtn->SetEnabled(preview.isOpen && !(isGrade && preview.isReady));
	::SetActive(kAutoFillBtn, !isEvolution);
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

void UIUnitGrowthUnit::ShowMaterialSlots(const GrowthPreview& preview)
{
	using enum eMaterialSlotType;
	const std::vector<MaterialSlotData>& chosen = preview.materials;
	const bool isLevel = _step.kind == eGrowth::Level;
	size_t openSlots = preview.isOpen ? kMatSlotList.size() : 0;
	// With a pieceLimit of 5, one chosen entry and a GetMaterialCount of 3, this gives 1 + 2 = 3
	// slots. The max keeps a surplus from turning into a huge unsigned number.
	if (!isLevel) // one slot for each piece that is still wanted
		openSlots = chosen.size() + static_cast<size_t>(std::max(preview.pieceLimit - GetMaterialCount(chosen), 0));
	// Offers five places, or one more than are filled. For a level step with 10 slots, 2 chosen
	// materials give 5, 5 give 6, and 10 give 10.
	openSlots = std::min(openSlots, std::max(chosen.size() + 1, kLargeSlots));

	// A step that is not open has no free slots, but materials already in the preview are still
	// drawn and can be taken out.
	FillRows(kMatSlotList, std::max(openSlots, chosen.size()), [&](UIUnitMaterialSlot& slot, size_t i) {
		if (i >= chosen.size())
		{
			slot.UpdateSlot(Add, static_cast<int>(i));
			return slot.SetCallBack([this](const MaterialSlotData&) { ShowMaterialSelectPopup(true); });
		}
		slot.UpdateSlot(isLevel ? LevelMat : _step.kind == eGrowth::Grade ? GradeMat : SkillMat, static_cast<int>(i), chosen[i]);
		slot.SetWarning(isLevel && chosen[i].unitData && IsCheckValuableUnit(*chosen[i].unitData));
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
		// A place without a material is still drawn, so an open step shows two slots.
		if (i >= preview.materials.size() || preview.materials[i].TID <= 0)
			return slot.UpdateSlot(eMaterialSlotType::MaxLevel, static_cast<int>(i));
		slot.UpdateSlot(eMaterialSlotType::EvoMat, static_cast<int>(i), preview.materials[i]);
		// A tap explains the item instead of removing it, since the recipe is not the player's
		// choice.
		slot.SetCallBack([](const MaterialSlotData& item) {
			const RewardData reward(item.UID, item.Type, item.TID, item.HaveCount, false);
			ShowRewardInfo(reward);
		});
	});
}

// Material list ------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::ShowMaterialSelectPopup(bool isAnim)
{
	// Sets the flag and leaves if it was already set, so tapping another empty slot neither
	// replays the clip nor rebuilds the list.
	if (std::exchange(_isListOpen, true))
		return;
	// A closing that is still under way would switch the root off at its end, underneath the
	// reopened list.
	_listClosing.Cancel();
	::SetActive(kMaterialSelectRoot, true);
	kMaterialSelectRoot->Play("UnitLevelUpPopupUnitListOpen");
	if (!isAnim)
		kMaterialSelectRoot->SetNormalizedTime(1);
	RefreshMaterialSelectPopup(true);
	// Comes last because the screen reads the sheet's height, which FitMaterialSheet has just set.
	_hooks.listToggled();
}

static Task CloseList(Ref<ClipPlayer> root)
{
	root->Play("UnitLevelUpPopupUnitListClose");
	// The root may be destroyed during the wait, so the Ref is tested at each look.
	co_await Until([&root] { return !root || !root->IsPlaying(); });
	SetActive(root.Get(), false);
}

void UIUnitGrowthUnit::HideMaterialSelectPopup(bool isAnim)
{
	// Done even if the list was closed already, so a caller can use this as a plain reset. The
	// slots are not redrawn here; where they stay in sight the caller does it, as
	// OnClick_HideMaterialPopup does.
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

void UIUnitGrowthUnit::RefreshMaterialSelectPopup(bool fromStart)
{
	const GameInfo& info = GameInfo::Instance();
	// Comes first, since the sheet's height, the rows and the empty label all depend on what is
	// listed.
	_choice.Rebuild(info, _step, info.UnitUpgradeMaterialFilter, kMatSlotList.size());
	FitMaterialSheet();
	// Otherwise the rows wait for RefreshIncreaseInfo, which Show calls next and which redraws
	// them.
	if (fromStart)
		kMaterialSelectFList->RefreshAllItem();
	kMaterialFilterToggle->SetActive(_step.kind != eGrowth::Skill);
	kMaterialFilterToggle->SetToggle(info.UnitUpgradeMaterialFilter.IsFiltered());
	kMaterialEmptyLabel->SetActive(_choice.ListedCount() == 0);
}

/// Only as high as its lines, since it lies across the pupil.
void UIUnitGrowthUnit::FitMaterialSheet()
{
	constexpr int kPerLine = 4, kLine = 116, kListWidth = 480, kListHeight = 288, kSheetWidth = 504, kSheetHeight = 368;
	const int count = static_cast<int>(_choice.ListedCount());
	// Rounds up: 5 materials give (5 + 3) / 4 = 2 lines.
	const int lines = (count + kPerLine - 1) / kPerLine;
	// Two lines take 232 of 288 and spare 56; three would take 348 and spare nothing. An empty
	// list keeps the full height, for its label.
	const int spared = lines == 0 ? 0 : std::max(kListHeight - lines * kLine, 0);
	const auto shift = static_cast<float>(spared);
	const MaterialSlotData only = count == 1 ? _choice.Listed(0) : MaterialSlotData();
	const int headHeight = only.itemData ? 52 : 0; // a single item stands beside its name and use, which are title enough
	kMaterialNameLabel->SetText(only.itemData ? Text(only.itemData->TableData->Name) : "");
	kMaterialDescLabel->SetText(only.itemData ? GetItemDesc(GameInfo::Instance(), *only.itemData->TableData) : "");
	::SetActive(kMaterialTitleLabel, !only.itemData);
	// A single unit gives 368 - 172 = 196, a single item 52 less, which is 144.
	kMaterialSheet->SetSize(kSheetWidth, kSheetHeight - spared - headHeight);
	kMaterialHead->SetLocalPosition(Vec3(0, only.itemData ? -shift - 90 : -shift, 0));
	// The centre sinks by half of what the height loses, so the lower edge stays at -144. With a
	// shift of 172 the upper edge comes down from 144 to -28.
	kMaterialSelectFList->View().GetPanel().SetBaseClipRegion({ 0, -shift / 2, kListWidth, kListHeight - shift });
}

void UIUnitGrowthUnit::OpenMaterialFilter()
{
	// The filter is stored even if this unit is gone by then; the list is rebuilt just if it still
	// exists and is open.
	const auto apply = [self = Ref(*this)](const FilterData& edited) {
		GameInfo::Notes().UnitUpgradeMaterialFilter.Copy(edited);
		if (self && self->_isListOpen)
			self->RefreshMaterialSelectPopup(true);
	};
	FManager::Instance().ShowUI<UISortFilterPopup>([apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::UpgradeMaterial_Unit, GameInfo::Instance().UnitUpgradeMaterialFilter, apply);
	});
}

void UIUnitGrowthUnit::OnCallBack_AddMaterial(const MaterialSlotData& material)
{
	const GameInfo& info = GameInfo::Instance();
	if (material.unitData && !IsCheckUnitLockState(info, material.unitData->LockState(info), "Select_Unavailable_Msg"))
		return;
	if (const std::optional<size_t> place = _choice.AddMaterial(info, material))
	{
		// Fills and shows the slot before its tween plays.
		RefreshIncreaseInfo();
		kMatSlotList[*place]->PlayTween();
	}
}

void UIUnitGrowthUnit::OnCallBack_RemoveMaterial(const MaterialSlotData& material)
{
	_choice.RemoveMaterial(material);
	RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::OnClick_AutoFillBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// Opening rebuilds the choice for the current step, so it has to come before AutoFill.
	ShowMaterialSelectPopup(true);
	if (_choice.AutoFill(info, info.IsAutoSelectMaterialItem))
		RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::OnClick_HideMaterialPopup()
{
	HideMaterialSelectPopup(true);
	RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::ClickFirstListedMaterial()
{
	// A row may have no object at the moment, so the first one that has is tapped.
	for (int index = 0; index < kMaterialSelectFList->TotalItemCount(); index++)
		if (const Object* row = kMaterialSelectFList->FindRow(index))
			return row->Find<UIUnitMaterialSlot>()->OnClick_Center();
}
